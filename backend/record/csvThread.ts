import { Worker } from 'node:worker_threads'
import { Turns } from 'backend/platform/turns'
import type { PackedCsv } from './csv'

/** One after the other, as each may take much memory. */
const turns = new Turns(1, Number.POSITIVE_INFINITY)
const asked = new Map<string, Promise<PackedCsv>>()

/** Reads a file in a thread of its own, where it holds nobody up. Whoever asks for it meanwhile gets the same answer. */
export function readInThread(path: string, asker: string): Promise<PackedCsv> {
  const file = asked.get(path) ?? turns.take(asker, () => readByWorker(path)).finally(() => asked.delete(path))
  asked.set(path, file)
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
