/*
 * Drives `watchMemory` with real garbage collections but invented heap figures. The limit comes to
 * 256 MB once `forNewest` is taken off, so memory counts as much used from 0.65 × 256 = 166.4 MB.
 */
import { syncBuiltinESMExports } from 'node:module'
import v8 from 'node:v8'
import { runInNewContext } from 'node:vm'
import { eventually } from 'backend/testing'
import { expect, test, vi } from 'vitest'
import { forgetters, forNewest, isMemoryFull, watchMemory } from './memory'

test('before the memory is full, it is said once how to get more', async () => {
  const told = vi.spyOn(console, 'warn').mockReturnValue()
  const heap = v8.getHeapStatistics()
  const used = vi.spyOn(v8, 'getHeapStatistics')
  const uses = (megabytes: number) =>
    used.mockReturnValue({
      ...heap,
      heap_size_limit: 256 * 1_048_576 + forNewest,
      used_heap_size: megabytes * 1_048_576,
    })
  syncBuiltinESMExports()
  v8.setFlagsFromString('--expose-gc')
  const tidy = async () => {
    used.mockClear()
    // The flag is set while the process runs, so `gc` is fetched from a context created
    // afterwards.
    runInNewContext('gc')()
    await eventually(() => expect(used).toHaveBeenCalled())
  }
  uses(100)
  watchMemory()
  await tidy()
  expect(told).not.toHaveBeenCalled()
  // What is kept only to be quick goes first.
  let spare = 40 * 1_048_576
  forgetters.add(() => {
    const size = spare
    spare = 0
    return size
  })
  // First 200 − 40 = 160 MB stays below the mark; then nothing is left to forget, and 200 exceeds
  // it.
  uses(200)
  await tidy()
  expect(isMemoryFull()).toBe(false)
  await tidy()
  await tidy()
  expect(isMemoryFull()).toBe(true)
  expect(told.mock.calls).toEqual([[expect.stringMatching(/200 of the 256 MB.*--max-old-space-size=512/)]])
})
