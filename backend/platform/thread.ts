import { Worker } from 'node:worker_threads'
import { Turns } from './turns'

/** One after the other, as each may take much memory. */
const turns = new Turns(1, Number.POSITIVE_INFINITY)
/** The largest files take seconds, also where the machine has much to do. */
const longestWork = 120_000

/** What was read takes more time or memory than it may: it would each time. */
export class TakesTooMuch extends Error {}

/**
 * Does in a thread of its own what would hold everybody up, and gives what this worker posts. What is moved there is gone
 * here: to copy much into it would take longer than most work.
 */
export const inThread = <Answer>(
  asker: string,
  file: URL,
  workerData: unknown,
  moved: ArrayBuffer[] = [],
  longest = longestWork,
): Promise<Answer> =>
  turns.take(asker, async () => {
    const resourceLimits = { maxOldGenerationSizeMb: 400 }
    const worker = new Worker(file, { workerData, transferList: moved, resourceLimits })
    let timer: NodeJS.Timeout | undefined
    try {
      return await new Promise((resolve, reject) => {
        timer = setTimeout(() => reject(new TakesTooMuch('The thread came to no end')), longest)
        worker.once('message', resolve)
        worker.once('error', (error: NodeJS.ErrnoException) =>
          reject(error.code === 'ERR_WORKER_OUT_OF_MEMORY' ? new TakesTooMuch(error.message) : error),
        )
        // One that waits for what never comes ends without a word.
        worker.once('exit', () => reject(new Error('The thread ended without an answer')))
      })
    } finally {
      clearTimeout(timer)
      await worker.terminate()
    }
  })
