import { Worker } from 'node:worker_threads'
import { Turns } from './turns'

/** One after the other, as each may take much memory. */
const turns = new Turns(1, Number.POSITIVE_INFINITY)

/**
 * Does in a thread of its own what would hold everybody up, and gives what this worker posts. What is moved there is gone
 * here: to copy much into it would take longer than most work.
 */
export const inThread = <Answer>(
  asker: string,
  file: URL,
  workerData: unknown,
  moved: ArrayBuffer[] = [],
): Promise<Answer> =>
  turns.take(asker, async () => {
    const resourceLimits = { maxOldGenerationSizeMb: 400 }
    const worker = new Worker(file, { workerData, transferList: moved, resourceLimits })
    try {
      return await new Promise((resolve, reject) => {
        worker.once('message', resolve)
        worker.once('error', reject)
        // One that waits for what never comes ends without a word.
        worker.once('exit', () => reject(new Error('The thread ended without an answer')))
      })
    } finally {
      await worker.terminate()
    }
  })
