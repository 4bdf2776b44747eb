// No TypeScript: a thread begins without the loader that the process was started with.
import { readFileSync } from 'node:fs'
import { parentPort, workerData } from 'node:worker_threads'
import { tsImport } from 'tsx/esm/api'

const { packed, readCsv } = await tsImport('./csv.ts', import.meta.url)
const file = packed(readCsv(readFileSync(workerData)))
parentPort.postMessage(
  file,
  file.portions.map(({ buffer }) => buffer),
)
