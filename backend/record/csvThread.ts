import { Worker } from 'node:worker_threads'
import type { PackedCsv } from './csv'

let last: Promise<unknown> = Promise.resolve()

/** Reads a file in a thread of its own, where it holds nobody up. One after the other, as each may take much memory. */
export function readInThread(path: string): Promise<PackedCsv> {
  const file = last.then(() => readByWorker(path))
  last = file.catch(() => undefined)
  return file
}

async function readByWorker(path: string): Promise<PackedCsv> {
  const worker = new Worker(new URL('./csvWorker.js', import.meta.url), {
    workerData: path,
    resourceLimits: { maxOldGenerationSizeMb: 400 },
  })
  try {
    return await new Promise((resolve, reject) => {
      worker.once('message', resolve)
      worker.once('error', reject)
    })
  } finally {
    await worker.terminate()
  }
}
