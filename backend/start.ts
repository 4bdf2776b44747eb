import { existsSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { channels } from './channels'
import { foundDemoCompany } from './demo/company'
import { finishPictures } from './files/pictures'
import { finishUploads } from './files/uploads'
import { startHttp } from './http'
import { startJobs } from './jobs'
import { stopWatching, watchMailboxes } from './messaging/email/watching'
import { finishOutgoing, resumeOutgoing } from './outgoing/outgoing'
import { Backend } from './platform/backend'
import { resumeCalls } from './platform/portions'
import { privateFolder } from './platform/privateFolder'
import type { Settings } from './platform/settings'
import { pauseImports, resumeImports } from './record/imports'
import { prepareLists } from './record/preparedLists'
import { rules } from './rules'
import { startExchanges } from './telephony/exchanges'

interface Running {
  backend: Backend
  url: string
  /** The demo company was founded by this start. */
  isFirst: boolean
  /** The demo people's password, when this start made them. */
  demoPassword?: string
  stop(): Promise<void>
}

const placesOf = ({ folder }: Backend) => {
  const files = join(folder, 'files')
  return { files, founding: join(files, 'founding') }
}

/** The records of a data folder, with nobody at work on them. */
export function openBackend(settings: Settings): Backend {
  const backend = new Backend(settings, rules)
  const isNew = backend.store.isEmpty
  const { files, founding } = placesOf(backend)
  // Somebody stopped it before the company's records were stored: nobody has worked there yet.
  if (isNew && existsSync(founding)) rmSync(files, { recursive: true })
  privateFolder(files)
  if (isNew && readdirSync(files).length > 0)
    throw Object.assign(new Error('Files without records'), { code: 'NO_RECORDS' })
  return backend
}

/** Where people reach it as long as no setting says so. */
export const ownUrl = ({ host }: Settings, port: number) => `http://${host === '0.0.0.0' ? 'localhost' : host}:${port}`

export async function startBackend(settings: Settings): Promise<Running> {
  const backend = openBackend(settings)
  const isFirst = backend.store.isEmpty
  const { files, founding } = placesOf(backend)
  await finishUploads(backend)
  finishPictures(backend)
  const http = await startHttp(backend)
  // Not before the port is ours: a start that fails would count against an import, and take the password with it.
  resumeImports(backend)
  resumeCalls(backend)
  resumeOutgoing(backend, channels)
  startExchanges(backend)
  if (isFirst) writeFileSync(founding, '')
  const demoPassword = isFirst
    ? await foundDemoCompany(backend).catch(error => {
        // The next start would take them for those of a company that has lost its records.
        rmSync(files, { recursive: true, force: true })
        throw error
      })
    : undefined
  rmSync(founding, { force: true })
  const endJobs = startJobs(backend)
  watchMailboxes(backend)
  prepareLists(backend).catch(console.error)
  const { port } = http.server.address() as AddressInfo
  const url = ownUrl(settings, port)
  backend.publicUrl = settings.publicUrl ?? url
  return {
    backend,
    url,
    isFirst,
    demoPassword,
    async stop() {
      endJobs()
      stopWatching(backend)
      await http.close()
      pauseImports(backend)
      await finishOutgoing(backend)
      backend.store.close()
    },
  }
}
