// No TypeScript: a thread begins without the loader that the process was started with.
import { parentPort, workerData } from 'node:worker_threads'
import { tsImport } from 'tsx/esm/api'

const { contentsOf } = await tsImport('./contents.ts', import.meta.url)
const [{ buffer }, isWhole] = workerData
const contents = await contentsOf(Buffer.from(buffer), isWhole)
// Small ones share their memory with others.
const large = contents.files.filter(({ content }) => content.length > 100_000)
parentPort.postMessage(
  contents,
  large.map(({ content }) => content.buffer),
)
