/*
 * Tests how a token for another program is made and removed, how contacts of an outside account
 * are copied and followed, and who may connect such an account. All tests share one demo company,
 * so what one of them writes is there for the next. Calls go in through `callAs`, and their
 * effects are read from a person's records or from what is published to him.
 */
import { Contacts } from 'backend/contacts/kinds'
import { Logins, Users } from 'backend/platform/kinds'
import { openDemo } from 'backend/testing'
import { expect, test } from 'vitest'
import { copyContacts } from './contactCopies'
import { ContactCopies } from './kinds'

const { callAs, personOf, publishTo } = await openDemo()

test('a token for another program is told once and kept as a hash', () => {
  const me = personOf('demo')
  const token = String(callAs('demo', 'generateApiToken', ' Anbar '))
  // The whole record is searched as text, so the plain token would be found in whichever field it
  // stood.
  expect(JSON.stringify(me.get(Logins, me.id))).not.toContain(token)
  const { apiTokens } = publishTo('demo', 'apiTokens')
  expect(apiTokens).toEqual([{ _id: expect.any(String), name: ' Anbar ' }])
  callAs('demo', 'removeApiToken', apiTokens![0]!._id)
  expect(publishTo('demo', 'apiTokens').apiTokens).toEqual([])
})

test('contacts of an outside account come once, and follow it until somebody has touched them', async () => {
  const me = personOf('demo')
  const known = me.find(Contacts).find(({ phones }) => phones.length > 0)!
  const person = (id: string, name: string, phone: string) => ({ id, name, phones: [phone], emails: [] })
  // Of these five, c has the name and number of a contact that is already there and e has neither
  // name nor number, so only a, b and d are created.
  const account = [
    person('a', 'Aygün Məmmədova', '050 612 10 11'),
    person('b', 'Cavid Rzayev', '055 612 10 12'),
    person('c', known.contactname, known.phones[0]!.number),
    person('d', ' ', '055 612 10 13/055 612 10 14'),
    person('e', '', ''),
  ]
  const copy = (changed: typeof account) => copyContacts(me, changed, { responsibleUser: me.id, groupId: 'none' })
  expect(await copy(account)).toEqual({ created: 3, updated: 0 })
  expect(await copy(account)).toEqual({ created: 0, updated: 0 })
  const copyOf = (id: string) => me.get(Contacts, me.get(ContactCopies, `${me.id} ${id}`)?.contact ?? '')
  expect(copyOf('d')).toMatchObject({
    contactname: '055 612 10 13',
    phones: [{ number: '055 612 10 13' }, { number: '055 612 10 14' }],
  })

  me.transaction(() => me.change(Contacts, copyOf('a')!._id, { contactname: 'Aygün xanım' }))
  callAs('demo', 'removeContact', copyOf('b')!._id)
  // Name and number of both change outside. Contact a keeps the name given here yet takes the new
  // number, since it stops following field by field; b was deleted here and does not come back, so
  // one is updated.
  const moved = account.slice(0, 2).map(one => ({ ...one, name: `${one.name}, Bakı`, phones: ['070 612 10 19'] }))
  expect(await copy(moved)).toEqual({ created: 0, updated: 1 })
  expect(copyOf('a')).toMatchObject({ contactname: 'Aygün xanım', phones: [{ number: '070 612 10 19' }] })
  expect(copyOf('b')).toBe(undefined)
})

test('whoever may not import contacts connects no account', () => {
  const seller = personOf('newcomer')
  expect(() => callAs('newcomer', 'googleContact.getOathUrl')).toThrow()
  expect(seller.get(Users, seller.id)?.googleapis).toBe(undefined)
})
