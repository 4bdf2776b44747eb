// No TypeScript: a thread begins without the loader that the process was started with.
import { readFileSync } from 'node:fs'
import { parentPort, workerData } from 'node:worker_threads'
import { tsImport } from 'tsx/esm/api'

const { packed, readCsv } = await tsImport('./csv.ts', import.meta.url)
parentPort.postMessage(packed(readCsv(readFileSync(workerData))))
