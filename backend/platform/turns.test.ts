/*
 * Fills a line of four behind two running works, then checks who is refused, in which order the
 * others end, and that failures reach the asker.
 */
import { expect, test } from 'vitest'
import { Turns } from './turns'

test('whoever asks for much waits behind others, and leaves first when the line is too long', async () => {
  const turns = new Turns(2, 4)
  const done: string[] = []
  let running = 0
  let most = 0
  const ask = (asker: string) =>
    turns
      .take(asker, async () => {
        most = Math.max(most, ++running)
        await new Promise(setImmediate)
        running--
        done.push(asker)
      })
      .catch(({ error }) => done.push(`${asker} ${error}`))
  await Promise.all(['greedy', 'greedy', 'greedy', 'greedy', 'greedy', 'greedy', 'ann', 'bob'].map(ask))
  // Two greedy run and four wait in rounds 1 to 4; ann and bob join round 1 and push out rounds 4
  // and 3.
  expect(done).toEqual(['greedy 429', 'greedy 429', 'greedy', 'greedy', 'greedy', 'ann', 'bob', 'greedy'])
  expect(most).toBe(2)

  await expect(turns.take('ann', () => Promise.reject(new Error('broken')))).rejects.toThrow('broken')
  expect(await Promise.all([1, 2, 3].map(number => turns.take('ann', async () => number)))).toEqual([1, 2, 3])
})
