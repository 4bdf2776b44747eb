/*
 * Tries both ways past the captcha, waiting tickets and computed challenges, and checks that greed
 * delays only the address that shows it. Fake timers move the clock that tickets are measured by,
 * and are undone after each test.
 */
import { openVault } from 'backend/platform/secrets'
import { afterEach, expect, test, vi } from 'vitest'
import { isSolved, newChallenge, newWait } from './captcha'

afterEach(() => void vi.useRealTimers())

test('tickets of one address count one after the other, and never keep the next person waiting for long', async () => {
  vi.useFakeTimers()
  const vault = openVault(Buffer.alloc(32, 1))
  // Only the first 8 calls bring a ticket: each waits 15 seconds longer than the one before, and
  // the ninth would pass 120.
  const fetched = Array.from({ length: 1500 }, () => newWait(vault, 'guesser').ticket ?? '')
  const countingNow = async () => {
    let count = 0
    for (const ticket of fetched) if (await isSolved(vault, ticket)) count++
    return count
  }
  expect(newWait(vault, 'somebody else').seconds).toBe(15)
  expect(await countingNow()).toBe(0)
  vi.advanceTimersByTime(15_000)
  expect(await countingNow()).toBe(1)
  vi.advanceTimersByTime(15_000)
  expect(await countingNow()).toBe(1)
  // The line reaches to second 120 and it is second 30, so another ticket means 105 seconds.
  expect(newWait(vault, 'guesser')).toMatchObject({ seconds: expect.any(Number), ticket: expect.any(String) })
  vi.advanceTimersByTime(600_000)
  expect(newWait(vault, 'guesser').seconds).toBe(15)
})

test('whoever fetches challenges without end waits for them himself', async () => {
  const vault = openVault(Buffer.alloc(32, 1))
  const made: string[] = []
  const fetchBy = (address: string) => newChallenge(vault, address).then(() => made.push(address))
  const fetched = Array.from({ length: 20 }, () => fetchBy('guesser'))
  await Promise.all([...fetched, fetchBy('somebody else')])
  expect(made.indexOf('somebody else')).toBeLessThan(3)
})
