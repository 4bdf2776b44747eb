import { expect, test } from 'vitest'
import { inThread } from './thread'

const script = (text: string) => new URL(`data:text/javascript,${encodeURIComponent(text)}`)

test('a thread that ends without an answer lets the next one begin', async () => {
  const silent = inThread('ann', script('await new Promise(() => {})'), undefined)
  const next = inThread('bob', script(`(await import('worker_threads')).parentPort.postMessage('here')`), undefined)
  await expect(silent).rejects.toThrow('without an answer')
  expect(await next).toBe('here')
})
