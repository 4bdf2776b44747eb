/*
 * Runs `Attempts` on fake timers with 30 allowed in one minute, following a single name from a
 * flood until its last timer is gone.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { Attempts } from './attempts'

afterEach(() => void vi.useRealTimers())

test('whoever goes on for ever stays refused, costs nobody time and is forgotten after a while', () => {
  vi.useFakeTimers()
  const guesses = new Attempts(30, 60_000)
  for (let number = 0; number < 100_000; number++) guesses.add('machine')
  expect(vi.getTimerCount()).toBe(1)
  guesses.takeBack('machine')
  vi.advanceTimersByTime(59_000)
  expect(guesses.exceeded('machine')).toBe(true)
  guesses.add('machine')
  // By now 69 seconds have passed, so only the attempt added at 59 seconds still counts.
  vi.advanceTimersByTime(10_000)
  expect(guesses.exceeded('machine')).toBe(false)
  vi.advanceTimersByTime(120_000)
  expect(vi.getTimerCount()).toBe(0)
})
