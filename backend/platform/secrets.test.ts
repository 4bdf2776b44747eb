import { expect, test } from 'vitest'
import { openVault } from './secrets'

test('a secret opens with its key only; one from the time before it was locked stays readable', () => {
  const vault = openVault(Buffer.alloc(32, 1))
  const locked = vault.lock('gizli söz')
  expect(locked).not.toContain('gizli')
  expect([vault.unlock(locked), vault.unlock('stored plain')]).toEqual(['gizli söz', 'stored plain'])
  expect(() => openVault(Buffer.alloc(32, 2)).unlock(locked)).toThrow('another key')
})
