import { existsSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { newId } from 'model/platform/ids'
import { demoTenant } from './demo/people'
import { FoundingRefused, foundCompany, NewCompany } from './founding/foundCompany'
import type { Backend } from './platform/backend'
import { Tenants } from './platform/kinds'
import { isInUse } from './platform/storage'

/** What the command that founds a company tells whoever runs it. */
interface Founded {
  publicUrl: string
  /** What the person had better know. */
  hints: string[]
}
type Answer = Founded | { refusal: string }

/** Each command has a file of its own, since two may run at once. */
const wanted = '.new-company'
const answered = '.founded'
const patience = 10_000
const silent = 'Tolvan runs, but did not answer, and nothing was founded. Please try again'

export function found(backend: Backend, wish: NewCompany): Founded {
  foundCompany(backend, wish)
  const { settings, store, publicUrl } = backend
  const hints: string[] = []
  if (!settings.smtpUrl) hints.push(`Mails stay in ${join(backend.folder, 'outbox')} until you set SMTP_URL.`)
  if (!settings.publicUrl)
    hints.push('Links, also those of web forms, lead to this machine alone until you set PUBLIC_URL.')
  if (store.table(Tenants, '').get(demoTenant))
    hints.push('The demo people can still sign in. To begin without them, choose an empty folder with DATA_DIR.')
  return { publicUrl, hints }
}

/** For the back-end that runs: it alone may write its records. */
export function foundWhenWanted(backend: Backend) {
  const { dataDir } = backend.settings
  if (!dataDir) return
  for (const file of readdirSync(dataDir).filter(name => name.endsWith(wanted))) {
    const place = join(dataDir, file)
    const wish = readFileSync(place, 'utf8')
    rmSync(place)
    writeWhole(place.replace(wanted, answered), answerTo(backend, wish))
  }
}

function answerTo(backend: Backend, wish: string): Answer {
  try {
    return found(backend, NewCompany.parse(JSON.parse(wish)))
  } catch (error) {
    if (error instanceof FoundingRefused) return { refusal: error.message }
    console.error(error)
    return { refusal: 'The company could not be founded. Tolvan has said why where it was started' }
  }
}

/** Has the back-end found it that has the records. Nothing is given back when nobody has them any more. */
export async function askToFound(dataDir: string, wish: NewCompany): Promise<Answer | undefined> {
  const place = join(dataDir, newId())
  const end = Date.now() + patience
  // Whoever ends the command does not want the company at the next start either.
  const leave = () => {
    isTakenBack(place + wanted)
    process.exit(1)
  }
  process.once('SIGINT', leave)
  writeWhole(place + wanted, wish)
  try {
    while (true) {
      // Asked first: whoever has ended by now has answered before, or never will.
      const isAlone = !isInUse(dataDir)
      if (existsSync(place + answered)) break
      const isLate = isAlone || Date.now() > end
      if (isLate && (isTakenBack(place + wanted) || isAlone)) return isAlone ? undefined : { refusal: silent }
      await setTimeout(100)
    }
  } finally {
    process.off('SIGINT', leave)
  }
  const answer = JSON.parse(readFileSync(place + answered, 'utf8'))
  rmSync(place + answered)
  return answer
}

/** The other side may have it already, and then its answer comes. */
function isTakenBack(file: string): boolean {
  try {
    rmSync(file)
    return true
  } catch {
    return false
  }
}

/** Nobody reads the half of it. */
function writeWhole(file: string, content: object) {
  writeFileSync(`${file}.part`, JSON.stringify(content), { mode: 0o600 })
  renameSync(`${file}.part`, file)
}
