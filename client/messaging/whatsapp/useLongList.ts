import { Message_History_Limit } from 'model/messaging/whatsappMethods'
import { useEffect, useRef, useState } from 'react'

/**
 * A list that asks for more when somebody comes to its end, and for as long as it leaves room there. `useNewest` subscribes
 * to so many. Use it inside an `observer`.
 */
export function useLongList<Feed extends { docs: unknown[] }>(useNewest: (limit: number) => Feed) {
  const area = useRef<HTMLDivElement>(null)
  const [limit, setLimit] = useState(Message_History_Limit)
  const feed = useNewest(limit)
  const count = feed.docs.length
  function look() {
    const { clientHeight = 0, scrollHeight = 0, scrollTop = 0 } = area.current ?? {}
    // One that begins at its lower end counts from there, downwards.
    const isAtEnd = scrollHeight - clientHeight - Math.abs(scrollTop) <= 1
    if (clientHeight > 0 && isAtEnd && count >= limit) setLimit(limit + Message_History_Limit)
  }
  useEffect(look, [count, limit])
  return { area, feed, onScroll: look }
}
