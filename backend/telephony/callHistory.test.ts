/*
 * Checks the call history through the methods and feeds that people use: calls are stored or told
 * into one demo tenant, then asked for as different persons, and the answers are compared, mostly
 * by id. The tests share that tenant and run in order, so calls, contacts, settings and refused
 * rights of one test are still there in the next; a new test needs numbers and names of its own.
 * The first part is about search, rights, counters and recordings. The later part rings, writes,
 * deletes and enters customers again, and asks each time whose card the calls and emails are on.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import { keepArrived } from 'backend/messaging/email/arrival'
import { Calls } from 'backend/platform/correspondence'
import { Tenants } from 'backend/platform/kinds'
import { CompanyMe } from 'backend/platform/me'
import { prepareReachable } from 'backend/platform/reachable'
import { openDemo } from 'backend/testing'
import fastify from 'fastify'
import type { ContactRecord } from 'model/contacts/contacts'
import { ReceivedEmailRecord } from 'model/messaging/messages'
import type { MessageCounts } from 'model/messaging/messagingMethods'
import { endpointsAt } from 'model/platform/endpoints'
import { clean } from 'model/platform/schema'
import type { CallRow, CallSearch } from 'model/telephony/callHistory'
import { CallRecord } from 'model/telephony/calls'
import type { CallNews } from 'model/telephony/followCalls'
import { expect, test } from 'vitest'
import { serveRecordings } from './recordings'
import { tellCall } from './runningCalls'

const { backend, personOf, callAs, publishTo, refuse } = await openDemo()
const root = personOf('demo')

const store = (call: object) =>
  root.transaction(() => backend.store.database.put(root.entries(Calls), clean(CallRecord, call)))
/**
 * With a callId the feed ignores the search, so tests that pass one give an empty search. They get
 * that call alone, or an empty list when the person may not see it.
 */
const found = (username: string, searchQuery: CallSearch, callId?: string) => {
  const lists = publishTo(username, 'callHistory', { searchQuery, pageNum: 1, limit: 30, callId })
  return (lists as { callHistory: CallRow[] }).callHistory
}
const onPage = { pageNum: 1, limit: 100 }
const idsOf = (rows: CallRow[]) => rows.map(({ _id }) => _id)

const [ali] = root.find(Contacts, ({ phones, company }) => phones.length === 1 && !!company)
/**
 * A day far from the demo's other calls. With the window of 5 to 6 May 2001 the exact lists below
 * hold just the four calls stored here.
 */
const long = new Date('2001-05-05T10:00:00Z')
/**
 * Extension 103 is the seller's and 102 the manager's. The test of the lost call relies on this
 * when it lets both phones ring.
 */
const fromAli = { number: ali!.phones[0]!.number, userId: 'demoUserseller', userNumber: '103', createdAt: long }
store({ _id: 'answered', ...fromAli, callStatus: 'incoming', disposition: 'answered', callDuration: 90 })
store({ _id: 'missed', ...fromAli, callStatus: 'incoming', disposition: 'noAnswer', readMissed: false })
store({
  _id: 'ours',
  number: '0770149911',
  userId: 'demoUsermanager',
  userNumber: '102',
  createdAt: long,
  callStatus: 'outgoing',
})
// The number after the spread replaces Ali's, so this call is the seller's but not Ali's, and a
// search by contact leaves it out.
store({ _id: 'busy', ...fromAli, number: '0770149977', callStatus: 'transfer', disposition: 'busy' })
const createdAt = { $gte: new Date('2001-05-05'), $lte: new Date('2001-05-06') }

// The first row is empty because 0770149911 was dialled from extension 102: in an outgoing call
// the customer's number is the called side. In the third row each group, 077, 014, 99 and 01,
// occurs somewhere in 0770149911, but the whole number does not. Both ends of a duration count, so
// 90 seconds are within 60 to 90.
test.each<[string, CallSearch, string[]]>([
  ['a part of the number that called', { from: '077 014 991' }, []],
  ['a part of the number that was called', { to: '077 014 991' }, ['ours']],
  ['a whole number, not its digits in any order', { to: '077 014 99 01' }, []],
  ['the extension that called', { from: '102' }, ['ours']],
  ['a contact', { contact: ali!._id }, ['missed', 'answered']],
  ['a contact who is gone', { contact: 'gone' }, []],
  ['how long it took', { durationS: 60, durationE: 90 }, ['answered']],
  ['direction and outcome', { callStatus: 'incoming', disposition: 'noAnswer' }, ['missed']],
  ['an outcome that few have, of one person', { disposition: 'busy', userId: 'demoUserseller' }, ['busy']],
  ['the same of another', { disposition: 'busy', userId: 'demoUsermanager' }, []],
  ['a colleague', { userId: 'demoUsermanager' }, ['ours']],
  ['missed and not seen yet', { nonRead: true }, ['missed']],
])('calls are found by %s', (_, search, ids) => {
  // The order matters: newest first, and of calls with equal times the one stored last comes
  // first, so 'missed' stands before 'answered'.
  expect(idsOf(found('demo', { createdAt, ...search }))).toEqual(ids)
})

test('who sees only his own calls finds, hears and marks no others', async () => {
  expect(idsOf(found('seller', { createdAt }))).toEqual(['busy', 'missed', 'answered'])
  // Asking for a colleague's calls, or for one of them by id, gives an empty list and no error.
  // Hearing or marking such a call fails.
  expect(found('seller', { createdAt, userId: 'demoUsermanager' })).toEqual([])
  expect(found('seller', {}, 'ours')).toEqual([])
  // The link is a slow answer, so its refusal is a rejected promise that must be awaited; marking
  // throws at once.
  await expect(callAs('seller', 'get.recordHttpLink', 'ours')).rejects.toThrow()
  expect(() => callAs('seller', 'read.missedCall', ['ours'])).toThrow()
  expect(() => found('newcomer', {})).toThrow()
})

test("a card has the calls of its people and counts what nobody has looked at; their missed calls are nobody else's", () => {
  const of = (username: string, kind: string, id: string) =>
    (publishTo(username, 'callHistoryByNumber', { kind, id, pageNum: 1, limit: 30 }) as { callHistory: CallRow[] })
      .callHistory
  const employer = root.get(ClientCompanies, ali!.company!)!
  // The demo may have more calls with Ali or his employer, so the two stored ones only have to be
  // among those found.
  for (const [kind, id] of [
    ['contact', ali!._id],
    ['company', employer._id],
  ] as const)
    expect(idsOf(of('demo', kind, id))).toEqual(expect.arrayContaining(['answered', 'missed']))
  const missed = (username: string) =>
    (
      publishTo(username, 'messageCounts', 'contact', ali!._id).message_counts as unknown as [{ missedCalls: number }]
    )[0].missedCalls
  // Ali has two stored calls, but 'answered' is not a missed one. For the newcomer the counter
  // says 0, where the list of the same card throws.
  expect([missed('demo'), missed('newcomer')]).toEqual([1, 0])
  expect(() => of('newcomer', 'contact', ali!._id)).toThrow()
})

test('a missed call that one has looked at is seen for all; so are all that a search finds', async () => {
  // The mark is kept on the call and not for each person: the manager sets it, and the seller no
  // longer finds the call as unread.
  callAs('manager', 'read.missedCall', ['missed'])
  expect(found('seller', { nonRead: true, createdAt })).toEqual([])
  expect(found('demo', { nonRead: true }).length).toBeGreaterThan(0)
  // Only what the search finds is marked. Unread calls remain after the search for outgoing ones,
  // and the empty search then clears them.
  await callAs('demo', 'read.allMissedCall', { callStatus: 'outgoing' })
  expect(found('demo', { nonRead: true }).length).toBeGreaterThan(0)
  await callAs('demo', 'read.allMissedCall', {})
  expect(found('demo', { nonRead: true })).toEqual([])
})

test('a customer who gives up is one lost call of the company and on his card, and one of each whose phone rang', () => {
  const exchange = new CompanyMe(backend, root.tenantId)
  const number = ali!.phones[0]!.number
  // Every phone tells of the same callId but under a name of its own, so one call of the customer
  // leaves several records, 'at 101', 'at 102' and so on.
  const end = (extension: string, outcome: CallNews['outcome']) =>
    tellCall(exchange, extension, {
      name: `at ${extension}`,
      outcome,
      about: { callId: 'queue', isIncoming: true, number },
    })
  const today = { start: new Date(Date.now() - 86_400_000), end: new Date() }
  const counted = (name: string) =>
    root
      .entries(Calls)
      .days(name, today)
      .reduce((sum, { count }) => sum + count, 0)
  const missedOfAli = () => {
    const { message_counts } = publishTo('demo', 'messageCounts', 'contact', ali!._id)
    return (message_counts as unknown as MessageCounts[])[0]!.missedCalls
  }
  // Seven figures in a fixed order: four of the company, the missed calls of the manager and of
  // the seller, and the unread ones on Ali's card. Calls from before are in them already, so the
  // expectations compare the growth since `before`.
  const figures = () => [
    ...['all', 'incoming', 'missed', 'noAnswer'].map(counted),
    ...['manager', 'seller'].map(name => counted(`missed demoUser${name}`)),
    missedOfAli(),
  ]
  const before = figures()
  const more = () => figures().map((figure, index) => figure - before[index]!)

  // A busy phone alone makes the call a missed one of the company. It is not yet unanswered, and
  // neither a colleague nor Ali's card has it.
  end('101', 'busy')
  expect(more()).toEqual([1, 1, 1, 0, 0, 0, 0])
  // Two more phones ring in vain. The manager and the seller get one missed call each, while the
  // company's figures and the card stay at one, because it is still the call 'queue'.
  end('102', 'noAnswer')
  end('103', 'noAnswer')
  expect(more()).toEqual([1, 1, 1, 1, 1, 1, 1])
  // The record at 103 is still unread and stands for the whole call, so the card goes on saying 1.
  // It falls to 0 when that one is marked too; the figures of the day do not change by reading.
  callAs('demo', 'read.missedCall', ['at 102'])
  expect(more()).toEqual([1, 1, 1, 1, 1, 1, 1])
  callAs('demo', 'read.missedCall', ['at 103'])
  expect(more()).toEqual([1, 1, 1, 1, 1, 1, 0])
  // An answer at 104 takes back what was counted before: the missed and unanswered figures, also
  // those of both colleagues, return from 1 to 0. The call itself remains one incoming call.
  end('104', 'answered')
  expect(more()).toEqual([1, 1, 0, 0, 0, 0, 0])
})

test('a number is added to its owner once, however it is written', () => {
  // Both spellings are the same phone, so the second request succeeds without a change and the
  // list keeps the spelling that came first.
  for (const number of ['0770149911', '+994 77 014 99 11'])
    callAs('demo', 'contact.addNewPhoneNumber', ali!._id, number, 'work')
  expect(root.get(Contacts, ali!._id)!.phones).toEqual([...ali!.phones, { number: '0770149911', type: 'work' }])
  // 'ours' was stored before anybody had this number and names no customer, so it becomes Ali's
  // through the number alone.
  const [row] = found('demo', {}, 'ours')
  expect(row!.contacts.map(({ _id }) => _id)).toEqual([ali!._id])
})

test('a recording is heard in pieces, by whom it was opened for, as long as he has the right', async () => {
  const http = fastify()
  await http.register(serveRecordings, { backend })
  const [heard] = found('seller', {}).filter(({ hasRecording }) => hasRecording)
  const token = await callAs('seller', 'get.recordHttpLink', heard!._id)
  const url = `${endpointsAt('').Telephony_Service.HTTPFileEndpoint}${token}`
  // A range includes both its ends, so 0-3 asks for four bytes: RIFF, with which a WAV file
  // begins. Status 206 says that this is only a part.
  const piece = await http.inject({ url, headers: { range: 'bytes=0-3' } })
  expect([piece.statusCode, piece.body, piece.headers['content-type']]).toEqual([206, 'RIFF', 'audio/wav'])
  expect((await http.inject(`${url}&download`)).headers['content-disposition']).toContain(`${heard!._id}`.slice(0, 4))
  expect((await http.inject(`${url}x`)).statusCode).toBe(403)
  // The address is the one that has just worked. That it now gives 404 shows that the right is
  // asked at each hearing, and not only when the link is made.
  refuse('sellers', 'calls', 'recordingUrl')
  expect(found('seller', {}).some(({ hasRecording }) => hasRecording)).toBe(false)
  expect((await http.inject(url)).statusCode).toBe(404)
  await expect(callAs('seller', 'get.recordHttpLink', heard!._id)).rejects.toThrow()
  await expect(callAs('demo', 'get.recordHttpLink', 'missed')).rejects.toThrow('noAudioFound')

  // What lies at an address of its own is heard without the exchange that recorded it.
  const recordingUrl = 'https://files.azerizone.example/one.mp3'
  const elsewhere = { ...root.entries(Calls).get(heard!._id)!, _id: 'elsewhere', recordingUrl }
  // The copy differs from the seller's recorded call by its id and its own recordingUrl. Without
  // sipSettings the original can no longer be heard and the copy can. The settings stay away for
  // the tests below.
  root.transaction(() => {
    backend.store.database.put(root.entries(Calls), elsewhere)
    root.change(Tenants, root.tenantId, { sipSettings: undefined })
  })
  const audible = found('demo', {}).filter(({ hasRecording }) => hasRecording)
  expect(audible.map(({ _id }) => _id)).toEqual(['elsewhere'])
})

test('the recording of a long call is fetched once for all who want to hear it', async () => {
  backend.isPublicAddress = () => true
  const size = 11_000_000
  let asked = 0
  const exchange = createServer((_, response) => {
    asked++
    response.end(Buffer.alloc(size))
  })
  // Port 0 lets the system choose a free one, which is known only once the server listens; hence
  // the wait before the address is read.
  await new Promise<void>(ready => exchange.listen(0, '127.0.0.1', ready))
  const { port } = exchange.address() as AddressInfo
  store({ _id: 'long', number: '0770149911', recordingUrl: `http://127.0.0.1:${port}/long.mp3` })
  // Both ask before either has the recording, and `asked` must still end at 1: the second request
  // has to join the first fetch instead of starting another.
  const tokens = await Promise.all(['demo', 'manager'].map(name => callAs(name, 'get.recordHttpLink', 'long')))
  // From here on the exchange takes no new connections, so what is heard below must come from what
  // the backend has fetched already.
  exchange.close()
  const http = fastify()
  await http.register(serveRecordings, { backend })
  const heard = await http.inject(`${endpointsAt('').Telephony_Service.HTTPFileEndpoint}${tokens[1]}`)
  // All 11,000,000 bytes must arrive. The little server names no content type, so 'audio/mpeg' is
  // not copied from its answer.
  expect([asked, heard.rawPayload.length, heard.headers['content-type']]).toEqual([1, size, 'audio/mpeg'])
})

test("a company's calls tell nothing of people whom one does not see", () => {
  const company = ali!.company!
  const phones = [{ number: '0509990033', type: 'work' as const }]
  // This contact is inserted straight into the table, so what prepareReachable makes of the phones
  // is added by hand. It has to follow Ali's fields, or his values would win.
  const hidden = { ...ali!, ...prepareReachable({ phones }), _id: 'hidden', emails: [], groupId: 'sellers', company }
  root.transaction(() => root.insert(Contacts, { ...hidden, responsibleUser: 'none', followers: [], author: root.id }))
  const exchange = new CompanyMe(backend, root.tenantId)
  tellCall(exchange, '101', { name: 'toHidden', about: { isIncoming: true, number: '0509990033' } })
  // Three things at once: whether the company's list has the call, and how many contacts and
  // companies the call names when it is opened by its id. The manager may open it, but is told
  // neither the person nor the employer.
  const seen = (username: string) => {
    const { callHistory } = publishTo(username, 'callHistoryByNumber', { kind: 'company', id: company, ...onPage })
    const [row] = found(username, {}, 'toHidden')
    return [callHistory!.some(({ _id }) => _id === 'toHidden'), row!.contacts.length, row!.companies.length]
  }
  expect([seen('demo'), seen('manager')]).toEqual([
    [true, 1, 1],
    [false, 0, 0],
  ])
  // After the deletion the call stays with the company for whoever saw the contact, without a
  // name. For the manager the deletion must not uncover anything.
  callAs('demo', 'removeContact', 'hidden')
  expect([seen('demo'), seen('manager')]).toEqual([
    [true, 0, 1],
    [false, 0, 0],
  ])
})

const numbers = (...numbers: string[]) => numbers.map(number => ({ number, type: 'work' as const }))
/**
 * The new contact is a copy of Ali, with his company and group unless `reach` says otherwise. The
 * id is also the name, so the tests can use one word for both.
 */
const addContact = (_id: string, reach: Pick<ContactRecord, 'phones' | 'emails'> & Partial<ContactRecord>) =>
  callAs('demo', 'addContact', { ...ali, ...reach, _id, contactname: _id })
/**
 * The first news says that the phone rings and who calls; the second has the same name and no
 * state. Both belong to one record, which is found by that name.
 */
function ring(name: string, number: string) {
  const exchange = new CompanyMe(backend, root.tenantId)
  tellCall(exchange, '101', { name, state: 'callStatusRingRing', about: { isIncoming: true, number } })
  tellCall(exchange, '101', { name })
}
function write(_id: string, address = 'leyla@poct.example') {
  const from = [{ address }]
  const email = { _id, userId: root.id, syncedAddress: 'demo@tolvan.example', messageId: _id, from, to: [] }
  root.transaction(() => keepArrived(root, clean(ReceivedEmailRecord, email)))
}
/**
 * Calls come first and emails after them, whatever the time of each, so the expected lists below
 * have that order too.
 */
function idsAt(id: string, kind = 'contact', username = 'demo') {
  const { callHistory } = publishTo(username, 'callHistoryByNumber', { kind, id, pageNum: 1, limit: 30 })
  const { received_emails } = publishTo(username, 'receivedEmails', 20, 1, 'full', { kind, obj_id: id })
  return [...callHistory!, ...received_emails!].map(({ _id }) => _id)
}
const named = (id: string) => found('demo', {}, id)[0]!.contacts.map(({ contactname }) => contactname)

test('calls and messages stay with whom they were, also when he is deleted; those of nobody go to whoever gets the number', () => {
  // The address has a capital letter here and none in the messages that `write` sends; they must
  // match all the same.
  const emails = [{ value: 'Leyla@poct.example', type: 'private' as const }]
  ring('toNobody', '0509990011')
  write('emailToNobody')
  addContact('Leyla', { phones: numbers('0509990011'), emails })
  ring('toLeyla', '0509990011')
  write('emailToLeyla')
  // Leyla gives up the number and the address, and Murad gets both. What came while she had them
  // remains hers; what came while nobody had them is found by the number or address and so goes to
  // Murad.
  callAs('demo', 'editContactPhones', 'Leyla', { phones: numbers('0509990022'), emails: [] })
  addContact('Murad', { phones: numbers('+994 50 999 00 11'), emails })
  expect([idsAt('Leyla'), named('toLeyla')]).toEqual([['toLeyla', 'emailToLeyla'], ['Leyla']])
  expect([idsAt('Murad'), named('toNobody')]).toEqual([['toNobody', 'emailToNobody'], ['Murad']])

  // The deal has Leyla as its only customer and no company, so whatever it shows reaches it
  // through her alone.
  const deal = { ...root.find(Deals)[0]!, _id: 'deal', status: null, contacts: 'Leyla', company: undefined }
  root.transaction(() => root.insert(Deals, deal))
  const ofOthers = () => [
    idsAt('deal', 'deal'),
    idsAt(ali!.company!, 'company').includes('toLeyla'),
    found('demo', {}, 'toLeyla')[0]!.companies.map(({ _id }) => _id),
    idsAt('Murad'),
  ]
  const before = ofOthers()
  expect(before).toEqual([['toLeyla', 'emailToLeyla'], true, [ali!.company], ['toNobody', 'emailToNobody']])
  callAs('demo', 'removeContact', 'Leyla')
  expect(ofOthers()).toEqual(before)
  expect(named('toLeyla')).toEqual([])
  // The call came over 0509990011, which is Murad's by now. The new card has 0509990022, the
  // number that Leyla had when she was deleted, and a name that contains hers; with these it gets
  // back her call and her email.
  addContact('Leyla Quliyeva', { phones: numbers('0509990022'), emails: [] })
  expect([idsAt('Leyla Quliyeva'), named('toLeyla')]).toEqual([['toLeyla', 'emailToLeyla'], ['Leyla Quliyeva']])
})

test('whoever else has the number of a customer who is deleted has what came over it; whoever gets it later has nothing', () => {
  const [shared, own] = ['0509990044', '0509990055']
  const emails = [{ value: 'aygun@poct.example', type: 'private' as const }]
  const ofAll = { emails: [], groupId: 'none', company: undefined }
  addContact('Aygün', { phones: numbers(shared, own), ...ofAll, emails })
  ring('shared', shared)
  ring('own', own)
  write('email', 'aygun@poct.example')
  addContact('Rauf', { phones: numbers(shared), ...ofAll })
  const [like] = root.find(ClientCompanies)
  callAs('demo', 'addCompanies', { ...like, _id: 'shop', phones: numbers(shared), emails, contacts: [] })
  // As long as Aygün exists, what came over the shared number is hers only, though Rauf and the
  // shop have that number too.
  expect([idsAt('Rauf'), idsAt('shop', 'company')]).toEqual([[], []])

  callAs('demo', 'removeContact', 'Aygün')
  // Murad Quliyev gets both numbers and the address only after the deletion, so he has nothing,
  // while Rauf and the shop, who were there before, have what came over what they share with her.
  addContact('Murad Quliyev', { phones: numbers(shared, own), ...ofAll, emails })
  expect([idsAt('Rauf'), idsAt('shop', 'company'), idsAt('Murad Quliyev')]).toEqual([
    ['shared'],
    ['shared', 'email'],
    [],
  ])
  expect([named('shared'), named('own')]).toEqual([['Rauf'], []])

  // This card has only the second number, but the name contains Aygün's, so it gets everything
  // that was hers, also the call over the shared number and the email.
  addContact('QULİYEVA Aygün', { phones: numbers(own), ...ofAll })
  expect(idsAt('QULİYEVA Aygün')).toEqual(['own', 'shared', 'email'])
  const ofHer = { ...root.find(Deals)[0]!, _id: 'ofHer', contacts: 'QULİYEVA Aygün', company: undefined }
  root.transaction(() => root.insert(Deals, ofHer))
  callAs('demo', 'removeContacts', ['Rauf', 'QULİYEVA Aygün'])
  expect(idsAt('ofHer', 'deal')).toEqual(['own', 'shared', 'email'])
  // Murad Quliyev has both numbers, but of what the two deleted customers had only the call over
  // the shared one passes to him.
  expect(idsAt('Murad Quliyev')).toEqual(['shared'])

  // What was said with somebody whom a group alone saw is not for everybody then.
  const ofSellers = { ...ofAll, groupId: 'sellers', phones: numbers('0509990066') }
  addContact('Secret', ofSellers)
  ring('hidden', '0509990066')
  addContact('Double', ofSellers)
  addContact('Open', { ...ofSellers, groupId: 'none' })
  callAs('demo', 'removeContact', 'Secret')
  expect([idsAt('Double'), idsAt('Open')]).toEqual([['hidden'], []])

  addContact('Followed', ofSellers)
  // A follower from outside the group widens the circle of those who see this card. So it gets
  // nothing when 'Double' is deleted, though group and number are the same.
  root.transaction(() => root.change(Contacts, 'Followed', { followers: ['demoUsermanager'] }))
  callAs('demo', 'removeContact', 'Double')
  expect(idsAt('Followed')).toEqual([])
})

test('a customer who was entered twice is named once when one of the two is deleted', () => {
  const again = (contactname: string) => addContact(contactname, { phones: numbers('0509990077'), emails: [] })
  again('Nigar Əliyeva')
  ring('first', '0509990077')
  // The second card has both the number and the same name in another order. It could be found in
  // two ways and must still be named once.
  again('Əliyeva Nigar')
  callAs('demo', 'removeContact', 'Nigar Əliyeva')
  expect(named('first')).toEqual(['Əliyeva Nigar'])
})

test('colleagues at the desk of a customer who is deleted have nothing else of hers, her double has all', () => {
  const [desk, own, ofDouble] = ['0124990010', '0509991010', '0509991011']
  const add = (name: string, ...phones: string[]) =>
    addContact(name, { phones: numbers(desk, ...phones), emails: [], company: undefined })
  // The deleted one is called 'Baş mühasib'. One colleague has only one of these two words and the
  // other has a third, while the double has exactly the same two, in other letters and order.
  const [colleagues, double] = [['Mühasib', 'Baş mühasib Nigar'], 'MÜHASİB, baş']
  for (const name of colleagues) add(name)
  add(double, ofDouble)
  add('Baş mühasib', own)
  ring('toDesk', desk)
  ring('toHer', own)
  ring('toDouble', ofDouble)
  callAs('demo', 'removeContact', 'Baş mühasib')
  // The desk's call was made when all four had its number, so everybody keeps it. The call to her
  // own number goes to the double only, and the list is again newest first.
  expect([...colleagues, double].map(name => idsAt(name))).toEqual([
    ['toDesk'],
    ['toDesk'],
    ['toDouble', 'toHer', 'toDesk'],
  ])
  expect(named('toHer')).toEqual([double])

  // Whoever is deleted last was not the only one at that desk either.
  callAs('demo', 'removeContacts', colleagues)
  callAs('demo', 'removeContact', double)
  // This name differs from the colleague 'Mühasib' only in its first letter, so the desk's call
  // comes back, but nothing that belonged to the double.
  add('mühasib')
  expect([idsAt('mühasib'), named('toDouble')]).toEqual([['toDesk'], []])
})

test('the number of a switchboard makes nobody the same person, whatever he is called', () => {
  const [office, own] = ['0124990020', '0509991020']
  // Here id and name are separate, unlike in `addContact`, because twelve cards have to bear the
  // same name.
  const add = (_id: string, contactname: string, ...phones: string[]) =>
    callAs('demo', 'addContact', { ...ali, _id, contactname, phones: numbers(office, ...phones), emails: [] })
  add('gone', 'Leyla Quliyeva', own)
  ring('toGone', own)
  // Eleven others share the office number and the full name with the deleted one. The call to the
  // private number must pass to none of them, although both signs fit.
  for (let desk = 0; desk < 11; desk++) add(`desk ${desk}`, 'Leyla Quliyeva')
  callAs('demo', 'removeContact', 'gone')
  expect([idsAt('desk 0'), named('toGone')]).toEqual([[], []])
})

test('the card of a company whose whole staff was deleted keeps nobody waiting', () => {
  // All 700 are copies of Ali and so work for his company. Each deletion leaves one more former
  // employee whom the company's card has to take into account.
  const staff = Array.from({ length: 700 }, (_, desk) => `Staff ${desk}`)
  for (const name of staff) addContact(name, { phones: numbers('0124990040'), emails: [] })
  ring('toStaff', '0124990040')
  for (const name of staff) callAs('demo', 'removeContact', name)
  // The measured time covers both lists that `idsAt` asks for, calls and emails, and must stay
  // under 300 milliseconds.
  const asked = performance.now()
  expect(idsAt(ali!.company!, 'company')).toContain('toStaff')
  expect(performance.now() - asked).toBeLessThan(300)
})

test('whoever is deleted and imported anew each week keeps his calls', () => {
  const phones = numbers('0509991030')
  const add = (_id: string) => callAs('demo', 'addContact', { ...ali, _id, contactname: 'Araz', phones, emails: [] })
  add('week 0')
  ring('toAraz', '0509991030')
  // The call was recorded for 'week 0' only. Eleven times the card is deleted and entered under a
  // new id, so the call has to pass along the whole chain up to 'week 11'.
  for (let week = 0; week < 11; week++) {
    callAs('demo', 'removeContact', `week ${week}`)
    add(`week ${week + 1}`)
  }
  expect(idsAt('week 11')).toEqual(['toAraz'])
})
