import { Suppliers } from 'backend/organisation/kinds'
import { openDemo } from 'backend/testing'
import { SupplierRecord } from 'model/organisation/organisation'
import { clean } from 'model/platform/schema'
import { expect, test } from 'vitest'

const { personOf } = await openDemo()
const root = personOf('demo')

test('work is done once for all who see the same, until that changes; who sees more than his group has his own', () => {
  let times = 0
  function names(who: string) {
    const me = personOf(who)
    return me.shared(Suppliers, 'names', () => {
      times++
      return me.find(Suppliers).map(({ name }) => name)
    })
  }
  const known = names('seller')
  expect(names('murad')).toBe(known)
  expect(times).toBe(1)

  const hidden = { name: 'Gizli', groupId: 'managers', responsibleUser: 'demoUsermurad' }
  root.transaction(() => {
    root.insert(Suppliers, clean(SupplierRecord, hidden))
    expect(names('demo')).toContain('Gizli')
  })
  expect(names('murad')).toEqual([...known, 'Gizli'])
  expect(names('seller')).toEqual(known)
  expect(times).toBe(4)
})
