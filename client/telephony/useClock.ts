/*
 * Re-renders its caller once a second while a start is given, yielding elapsed time.
 */
import { durationText } from 'model/platform/durations'
import { useEffect, useState } from 'react'

/** "00:02:14" since that moment, from the first second on. */
export function useClock(since: Date | undefined): string {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    if (!since) return
    // `now` may date from long before `since` was set.
    setNow(Date.now())
    const timer = setInterval(() => setNow(Date.now()), 1000)
    return () => clearInterval(timer)
  }, [since?.getTime()])
  const seconds = since ? Math.floor((now - since.getTime()) / 1000) : 0
  // A start still ahead gives no text either.
  return seconds > 0 ? durationText(seconds) : ''
}
