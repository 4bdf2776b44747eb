import { createAtom } from 'mobx'

let timer: ReturnType<typeof setInterval>
const minute = createAtom(
  'minute',
  () => {
    timer = setInterval(() => minute.reportChanged(), 60_000)
  },
  () => clearInterval(timer),
)

/** The present moment. What reads it inside an `observer` is drawn again each minute. */
export function now(): number {
  minute.reportObserved()
  return Date.now()
}
