import { useAnswer } from 'client/platform/answer'
import { useStillRows, type useSubscription } from 'client/platform/connection'
import { Pager } from 'client/ui/Pager'
import type { Publications } from 'model/api'
import { type ReactNode, useState } from 'react'

interface GrowingList<Feed> {
  /** How many more each page shows. */
  step: number
  /** Subscribes to so many of the newest. */
  useNewest(limit: number): Feed
  /** Asks how many there are in all. */
  count(): Promise<number>
  /** What the list was asked for. With another choice it begins at page 1 again. */
  choice?: readonly unknown[]
}

type AnyFeed = ReturnType<typeof useSubscription<keyof Publications>>

/**
 * A list that begins with its newest entries; each page shows so many more. The pager is missing while all stand on the
 * first page. Use it inside an `observer`.
 */
export function useGrowingList<Feed extends Pick<AnyFeed, 'moves' | 'keepStill'>>({
  step,
  useNewest,
  count,
  choice = [],
}: GrowingList<Feed>): { feed: Feed; pager?: ReactNode } {
  const chosen = JSON.stringify(choice)
  const [turned, setTurned] = useState({ chosen, page: 1 })
  const [total, setTotal] = useState(0)
  const page = turned.chosen === chosen ? turned.page : 1
  const feed = useNewest(page * step)
  useStillRows(feed.keepStill)
  useAnswer(count, setTotal, [page, chosen, feed.moves])
  const pages = Math.ceil(total / step)
  if (pages <= 1) return { feed }
  return {
    feed,
    pager: <Pager page={Math.min(page, pages)} pages={pages} onTurn={page => setTurned({ chosen, page })} />,
  }
}
