/*
 * Follows bulk SMS from their price to the history, through calls made as different demo users:
 * who gets a text, what it takes off the balance, and who may see the numbers afterwards. One demo
 * backend serves all tests, so contacts and stored SMS stay from one test to the next, and sends
 * use message ids of their own. The balance goes back to 500 before each test, and spies are
 * undone after it.
 */
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import { SentSms } from 'backend/platform/correspondence'
import { Tenants } from 'backend/platform/kinds'
import { prepareReachable } from 'backend/platform/reachable'
import { openDemo } from 'backend/testing'
import { ContactRecord } from 'model/contacts/contacts'
import { SmsRecord } from 'model/messaging/messages'
import type { SmsHistoryRow, SmsReceivers, SmsRow, SmsSearch } from 'model/messaging/smsMethods'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { clean } from 'model/platform/schema'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { followBalances } from './account'
import { smsStandIn } from './standIn'

const { backend, personOf, callAs, publishTo, refuse } = await openDemo()
const root = personOf('demo')

const balance = () => root.tenant.smsSettings!.balance
afterEach(() => vi.restoreAllMocks())
beforeEach(() =>
  root.transaction(() =>
    root.change(Tenants, root.tenantId, { smsSettings: { ...root.tenant.smsSettings, balance: 500 } }),
  ),
)

/**
 * Each number is entered as a mobile one, Ann's 012 number too, though the tests expect no SMS to
 * go there.
 */
function addContact(_id: string, contactname: string, ...numbers: string[]) {
  const phones = numbers.map(number => ({ type: 'mobile' as const, number }))
  const contact = clean(ContactRecord, { _id, contactname, createdAt: new Date(2001, 0, 1) })
  root.transaction(() => root.insert(Contacts, { ...contact, ...prepareReachable({ phones }) }))
}
// Ann and Bob share 050 777 01 02 in two spellings, which has to count as one receiver wherever
// both are addressed.
addContact('ann', 'Əsmər', '+994 50 777 01 02', '012 404 77 01')
addContact('bob', 'Bob', '050 777 01 02', '0557770103')

addContact('eve', 'Eve', '0508880102')
addContact('dan', 'Dan')
// Put straight into the store, so nothing leaves and the balance stays. The ids are mere labels:
// `sent to ann` went to Eve's number, in another spelling.
root.transaction(() => {
  const sent = { text: 'Sifaris catdirilacaq' }
  const put = (sms: object) => root.backend.store.database.put(root.entries(SentSms), clean(SmsRecord, sms))
  put({ ...sent, _id: 'sent to ann', userId: root.id, number: '+994 50 888 01 02', createdAt: new Date(2002, 1, 2) })
  const failed = { userId: 'demoUserseller', result: { success: false }, createdAt: new Date(2002, 1, 4) }
  put({ ...sent, ...failed, _id: 'sent to bob', number: '0508880103' })
})

const to = (ids: string[], more: Partial<SmsReceivers> = {}): SmsReceivers => ({
  kind: 'contact',
  ids,
  removed: [],
  typed: [],
  ...more,
})
/** What has been stored of this message, the number before the text. */
const sent = (id: string) =>
  root
    .entries(SentSms)
    .newest({}, 0, 2_000)
    .filter(({ _id }) => _id.startsWith(`${id} `))
    .map(({ number, text }) => [number, text])
    .sort()

test('each mobile number gets a text once, with the names of its record, and the balance falls by what leaves', async () => {
  // The dots bring the texts to both sides of the 160 characters that one SMS holds: 161 with
  // `Esmer`, 159 with `Bob`, 157 without a name. That makes 2 + 1 + 1 = 4.
  const dots = '.'.repeat(148)
  const text = `Salam, !contact.name!${dots}`
  // Three receivers are left of these: Bob's first number is Ann's, the second typed one is Bob's
  // other number, and 103 is too short.
  const everybody = to(['ann', 'bob'], { typed: ['0707770104', '+994 (55) 777-01-03', '103'] })
  // With the longer name it takes two SMS.
  expect(await callAs('demo', 'smsCost', text, everybody)).toEqual({ people: 3, count: 4 })
  for (const _ of ['pressed', 'again, since the answer got lost'])
    await callAs('demo', 'sendSmsBulk', { _id: 'once', text }, everybody)
  expect(sent('once')).toEqual([
    ['+994 50 777 01 02', `Salam, Esmer!${dots}`],
    ['0557770103', `Salam, Bob!${dots}`],
    ['0707770104', `Salam,  !${dots}`],
  ])
  expect(balance()).toBe(496)
  // The same message id with one new number: those that have the text already are passed over, so
  // 496 falls by one only.
  await callAs('demo', 'sendSmsBulk', { _id: 'once', text }, { ...everybody, typed: ['0707770105'] })
  expect(sent('once')).toHaveLength(4)
  expect(balance()).toBe(495)
})

test('nothing leaves that the balance does not cover, that nobody would get or that costs more than was agreed to', async () => {
  const send = async (_id: string, receivers: SmsReceivers) =>
    callAs('demo', 'sendSmsBulk', { _id, text: 'Salam' }, receivers)
  // Ann's mobile number is removed in another spelling than her card has, and none of the typed
  // ones is a whole number.
  await expect(
    send('nobody', to(['ann'], { removed: ['0507770102'], typed: ['no number', '1', '12', '103', '+994 50 123'] })),
  ).rejects.toMatchObject({
    error: 'sms.noReceivers',
  })
  const toAll = async (most: number) =>
    callAs('demo', 'sendSmsBulkToAll', { _id: 'all', text: 'Salam' }, { kind: 'contact', range: 1 }, most)
  // The last argument is the highest cost agreed to; the demo's contacts need more than 20 SMS.
  await expect(toAll(20)).rejects.toMatchObject({ error: 'sms.costsMore' })
  root.transaction(() =>
    root.change(Tenants, root.tenantId, { smsSettings: { ...root.tenant.smsSettings, balance: 1 } }),
  )
  // Two different numbers need two SMS, and the balance covers one.
  await expect(send('poor', to(['ann', 'bob']))).rejects.toMatchObject({
    error: TolvanErrorReasons.smsBalanceNotEnough,
  })
  expect([sent('nobody'), sent('all'), sent('poor'), balance()]).toEqual([[], [], [], 1])
})

test('the balance is what the connected service says, also when somebody pays for more there', async () => {
  // The spy is reached by the account code because the gateway table holds this very object for
  // `SMS1`.
  const says = vi.spyOn(smsStandIn, 'balanceOf').mockResolvedValue(77)
  await callAs('demo', 'saveSmsSettings', { provider: 'SMS1', login: 'another', pass: 'secret' })
  expect(balance()).toBe(77)
  says.mockResolvedValue(90)
  await followBalances(backend)
  expect(balance()).toBe(90)
  // The service has counted before these arrive.
  says.mockImplementation(async () => {
    // Sent while the service is being asked: two SMS bring 90 down to 88 and replace the settings.
    // `followBalance` notices that and drops the 100, which would have given both back.
    callAs('demo', 'sendSmsBulk', { _id: 'meanwhile', text: 'Sabah' }, to(['ann', 'bob']))
    return 100
  })
  await followBalances(backend)
  expect(balance()).toBe(88)
})

test('of several thousand deals a customer gets one SMS, with the range that his oldest deal is in', async () => {
  const [like] = root.find(Deals)
  root.transaction(() => {
    // The deals are a minute apart, so the index is also their order by age. All but three have no
    // contact.
    for (let index = 0; index < 1_100; index++) {
      // Ann has the first deal and the last, Bob the last but one.
      const contacts = { 0: 'ann', 1098: 'bob', 1099: 'ann' }[index]
      const createdAt = new Date(2001, 0, 1, 0, index)
      const own = { _id: `many${index}`, leadname: 'Many', company: undefined, contacts, createdAt, groupId: 'none' }
      root.insert(Deals, { ...like!, ...own })
    }
  })
  const costOf = (range: number) =>
    callAs('demo', 'smsCost', 'Salam', { kind: 'deal', search: { leadname: 'Many' }, range })
  // Only Ann's first deal counts here. Her last one lies in the second range with Bob's, but must
  // not bring her a second SMS there.
  expect(await costOf(1)).toEqual({ people: 1, count: 1 })
  // They share the other number, so one is left.
  expect(await costOf(2)).toEqual({ people: 1, count: 1 })
})

test('a card tells of what went to its numbers; whoever may not see those learns neither numbers nor that', async () => {
  await callAs(
    'demo',
    'sendSmsBulk',
    { _id: 'card', text: 'Salam' },
    to(['bob'], { typed: ['0707770106'], card: 'bob' }),
  )
  // Texts of earlier tests went to the same numbers, so only those that read exactly `Salam` are
  // compared.
  const numbersOn = async (id: string) => {
    const { sms_base = [] } = await publishTo('manager', 'thisObjSms', 'contact', id, 9)
    return (sms_base as SmsRow[]).filter(({ text }) => text === 'Salam').map(({ number }) => number)
  }
  // The typed number is on no card of Bob's; it is found because the SMS was sent from his. Ann's
  // card finds hers by the shared number alone.
  expect((await numbersOn('bob')).sort()).toEqual(['050 777 01 02', '0557770103', '0707770106'])
  expect(await numbersOn('ann')).toEqual(['050 777 01 02'])
  refuse('managers', 'contacts', 'phones')
  // Bob's three are still found by his record, now without numbers. Ann's was found by number
  // only, so it disappears altogether.
  expect(await numbersOn('bob')).toEqual([undefined, undefined, undefined])
  expect(await numbersOn('ann')).toEqual([])
})

test('the history keeps the numbers of contacts from whoever may not see them, but for those that he wrote to', async () => {
  const found = async (searchQuery: SmsSearch) =>
    (await publishTo('seller', 'smsHistory', { searchQuery, pageNum: 1 })).sms_base as SmsHistoryRow[]
  // The limit leaves the two SMS of 2002, newest first: the seller's own with its number, the
  // other with an empty one.
  expect((await found({ createdAt: { $lte: new Date(2003, 0) } })).map(({ number }) => number)).toEqual([
    '0508880103',
    '',
  ])
  // Eve's number has these digits too, but a search must not confirm a number that the seller may
  // not see.
  expect((await found({ number: '50 888' })).map(({ _id }) => _id)).toEqual(['sent to bob'])
})

// The ids are listed newest first. Eve's row finds `sent to ann`, since 0508880102 and +994 50 888
// 01 02 are one number; the last row ends on 3 February, between the two SMS.
test.each<[string, SmsSearch, string[]]>([
  ['a part of a number, however it is spelled', { number: '50 888' }, ['bob', 'ann']],
  ['a whole number, not its digits in any order', { number: '050 888 01 05' }, []],
  ['words of the text, which a number is not', { text: '888 catdirilacaq' }, []],
  ['a customer, whatever spelling his card has', { contact: 'eve' }, ['ann']],
  ['a customer without a number: nobody, not everybody', { contact: 'dan' }, []],
  ['what failed, by who sent it', { number: '888', smsStatus: '0', userId: 'demoUserseller' }, ['bob']],
  ['a time', { number: '888', createdAt: { $lte: new Date(2002, 1, 3) } }, ['ann']],
])('the history is searched by %s', async (_, searchQuery, found) => {
  const { sms_base = [] } = await publishTo('demo', 'smsHistory', { searchQuery, pageNum: 1 })
  expect(sms_base.map(({ _id }) => _id)).toEqual(found.map(id => `sent to ${id}`))
})
