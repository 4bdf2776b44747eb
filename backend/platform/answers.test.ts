import { methods } from 'model/api'
import { expect, test, vi } from 'vitest'
import { checkArgs } from './answers'

test.each([400, 300_000])('of %i wrong entries hardly any is looked at', count => {
  const read = vi.fn()
  const nonsense = Object.defineProperty({}, 'name', { get: read, enumerable: true })
  expect(() => checkArgs(methods.addTags, [Array(count).fill(nonsense)])).toThrow()
  expect(read.mock.calls.length).toBeLessThan(5)
})
