/*
 * Sends small scripts, as data: URLs, through `inThread`: one that falls silent or loops is
 * refused with its reason.
 */
import { expect, test } from 'vitest'
import { inThread } from './thread'

const script = (text: string) => new URL(`data:text/javascript,${encodeURIComponent(text)}`)

test.each([
  ['ends without an answer', 'await new Promise(() => {})', 'without an answer', undefined],
  ['computes for ever', 'for (;;);', 'came to no end', 2_000],
])('a thread that %s lets the next one begin', async (_what, text, reason, longest) => {
  const first = inThread('ann', script(text), undefined, [], longest)
  // Asked while the first still holds the only turn, so an answer proves the turn was passed on.
  const next = inThread('bob', script(`(await import('worker_threads')).parentPort.postMessage('here')`), undefined)
  await expect(first).rejects.toThrow(reason)
  expect(await next).toBe('here')
})
