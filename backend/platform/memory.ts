import { totalmem } from 'node:os'
import { constants, PerformanceObserver } from 'node:perf_hooks'
import { getHeapStatistics } from 'node:v8'

const megabyte = 1_048_576
/** Of what Node.js may use. The rest is soon taken where many people work. */
const muchOfIt = 0.65
/** This part of the heap takes only what was just made, and cannot keep a record. V8 makes it smaller on small machines. */
export const forNewest = Math.min(48 * megabyte, (totalmem() * 3) / 512)
let isFull = false
let isTold = false

/** Each forgets what it keeps only to be quick, and gives about how many bytes that took. */
export const forgetters = new Set<() => number>()

/** Whether so little is left that nobody should bring in thousands of records. */
export const isMemoryFull = () => isFull

/**
 * Node.js ends the process when its memory is full, and says nothing that anybody could use. Look where hardly anything
 * lies in memory that nobody needs.
 */
export function lookAtMemory() {
  const { used_heap_size: used, heap_size_limit } = getHeapStatistics()
  const limit = heap_size_limit - forNewest
  const isMuch = (bytes: number) => bytes >= muchOfIt * limit
  // Reading lists must not keep anybody from bringing in records.
  const forgotten = isMuch(used) ? [...forgetters].reduce((sum, forget) => sum + forget(), 0) : 0
  isFull = isMuch(used - forgotten)
  if (!isFull || isTold) return
  isTold = true
  const [taken, allowed] = [used, limit].map(bytes => Math.round(bytes / megabyte))
  console.warn(
    `Tolvan has taken ${taken} of the ${allowed} MB of memory that it may use, and ends when they are full. ` +
      `Allow it more, e.g. NODE_OPTIONS=--max-old-space-size=${2 * allowed!} npm start`,
  )
}

interface Tidying {
  detail: { kind: number }
}

/** Looks at it whenever Node.js has tidied it up. */
export function watchMemory() {
  const observer = new PerformanceObserver(list => {
    const tidyings = list.getEntries() as unknown as Tidying[]
    if (tidyings.some(({ detail }) => detail.kind === constants.NODE_PERFORMANCE_GC_MAJOR)) lookAtMemory()
  })
  observer.observe({ entryTypes: ['gc'] })
}
