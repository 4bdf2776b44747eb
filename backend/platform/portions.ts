import { setImmediate as nextTurn } from 'node:timers/promises'
import { CallError } from 'live/CallError'
import { Asked } from 'live/server/steps'
import { slow } from './answers'
import type { Backend } from './backend'
import { UnfinishedCalls } from './kinds'
import { Me } from './me'

/** So many records change at once: what takes a second for all of them would keep everybody waiting. */
const portion = 200

/** Changes many records, some in each transaction. Others are served in between. */
export async function inPortions<Item>(me: Me, items: readonly Item[], change: (item: Item) => void) {
  for (let index = 0; index < items.length && !me.backend.store.isClosed; index += portion) {
    me.transaction(() => items.slice(index, index + portion).forEach(change))
    await nextTurn()
  }
}

/** So many milliseconds of it pass before others are served. */
const longestStep = 4

/** What nobody waits for asks of large tables: an order or index that one of them lacks is made step by step. */
export async function inSteps<Result>(look: () => Result): Promise<Result> {
  const asked = new Asked(look)
  for (;;) {
    const ended = asked.goOn(performance.now() + longestStep)
    if (ended) return ended.result
    await nextTurn()
  }
}

interface Work {
  /** What is left to change, each by itself. */
  changes(): (() => void)[]
  /** Done in one transaction with the last changes. */
  last(): true
}

/**
 * A method that concerns any number of records, such as one that deletes what they name. What it depends on is asked
 * before each round, as people go on working meanwhile. After a restart it goes on.
 */
export const lasting = <Args extends unknown[]>(name: string, prepare: (me: Me, ...args: Args) => Work) =>
  slow(async (me: Me, ...args: Args): Promise<true> => {
    const _id = JSON.stringify([name, ...args])
    const { store } = me.backend
    const forget = () => {
      if (me.table(UnfinishedCalls).get(_id)) me.remove(UnfinishedCalls, _id)
    }
    try {
      for (;;) {
        const { changes, last } = prepare(me, ...args)
        const left = changes()
        if (left.length <= portion)
          return me.transaction(() => {
            for (const change of left) change()
            forget()
            return last()
          })
        me.transaction(() => me.insertMissing(UnfinishedCalls, [{ _id, userId: me.id, name, args }]))
        await inPortions(me, left, change => change())
        if (store.isClosed) throw new CallError('stopped')
      }
    } catch (error) {
      // Somebody has deleted what it needs, or taken the right away.
      if (error instanceof CallError && !store.isClosed) me.transaction(forget)
      throw error
    }
  })

/** What a stopped process left goes on. */
export function resumeCalls(backend: Backend) {
  for (const tenant of backend.tenants)
    for (const { userId, name, args } of backend.store.table(UnfinishedCalls, tenant).find()) {
      const { slow: action } = backend.rules.answers[name] as ReturnType<typeof lasting>
      action(new Me(backend, userId), ...args).catch(console.error)
    }
}
