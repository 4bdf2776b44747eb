// Runs the back-end that was built, with what V8 had made of its code in an earlier start: that saves a tenth of a second.
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { fileURLToPath } from 'node:url'
import { Script } from 'node:vm'

const file = fileURLToPath(new URL('../dist/backend.cjs', import.meta.url))
const kept = `${file}.compiled`
const code = readFileSync(file)
/** V8 itself would take what was made of another code of the same length. */
const mark = createHash('sha256').update(code).digest()

function fromEarlierStart() {
  const bytes = existsSync(kept) ? readFileSync(kept) : Buffer.of()
  return bytes.subarray(0, mark.length).equals(mark) ? bytes.subarray(mark.length) : undefined
}

const cachedData = fromEarlierStart()
const script = new Script(`(function (require, exports) {${code}\n})`, { filename: file, cachedData })
script.runInThisContext()(createRequire(file), {})

/** Some seconds later it holds what a start needs, and not only what is read first. */
function keep() {
  const part = `${kept}.${process.pid}`
  try {
    writeFileSync(part, Buffer.concat([mark, script.createCachedData()]))
    renameSync(part, kept)
  } catch {
    // Whoever may not write there starts a little slower.
  }
}
if (!cachedData || script.cachedDataRejected) setTimeout(keep, 5_000).unref()
