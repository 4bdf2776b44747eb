/*
 * Runs the WhatsApp calls, feeds and web hook against one demo backend. People act through
 * `callAs` and read through `publishTo`, while the gateway's side is played by `tell`, which posts
 * to the real route. `root` looks straight into the stored records. The tests share that backend
 * and change it as they go, so each uses message ids of its own: an id that is already stored
 * would store nothing.
 */
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import { Chats } from 'backend/messaging/kinds'
import type { Outcome } from 'backend/outgoing/outgoing'
import { ChatMessages } from 'backend/platform/correspondence'
import { takeWebHook } from 'backend/platform/webHooks'
import { openDemo } from 'backend/testing'
import { webHooks } from 'backend/webHooks'
import fastify from 'fastify'
import { CallError } from 'live/CallError'
import type { ChatRow } from 'model/messaging/whatsappMethods'
import { expect, test } from 'vitest'
import { keepMessage } from './chats'
import { chatChannel } from './sending'

const { backend, personOf, callAs, publishTo } = await openDemo()
const root = personOf('demo')
/**
 * The tests need two connected numbers: `first` is the manager's and `second` the seller's.
 */
const [first, second] = root.tenant.wazzupSettings!.channels.map(({ from }) => from) as [string, string]

const http = fastify()
for (const webHook of webHooks) takeWebHook(http, backend, webHook)
/**
 * The token is read at each call and goes into the address, as `chatNews` names it as its token.
 */
const tell = (...messages: object[]) =>
  http.inject({
    method: 'POST',
    url: `/wazzup/webhook?secret=${root.tenant.wazzupSettings!.webhookToken}`,
    payload: { messages },
  })
const chatsOf = async (username: string) =>
  (await publishTo(username, 'wazzupContacts', 100)).wpContacts as unknown as ChatRow[]
const chatWith = async (phone: string, username = 'demo') =>
  (await chatsOf(username)).filter(chat => chat.phone === phone)

// The form is sent twice with the same `_id`. The second call finds the message stored, so it
// returns the same chat and queues nothing.
test('a message leaves once, to the number as the gateway has it; the answer is new until somebody reads it', async () => {
  const written = { _id: 'ours', text: 'Salam', channel: second, phone: '050 777 01 02' }
  const chat = (await callAs('seller', 'wazzup.send', written)) as ChatRow
  expect(await callAs('seller', 'wazzup.send', written)).toEqual(chat)
  expect(chat).toMatchObject({ phone: '994507770102', channel: second })
  // The key of a chat is its channel and the nine-digit phone key, so 050 777 01 02 is looked up
  // as 507770102, though the chat shows 994507770102.
  const sent = root.entries(ChatMessages).lookUp(`${second} 507770102`)
  expect(sent).toHaveLength(1)

  const answer = { _id: 'theirs', status: 99, phone: '994507770102', channel: second, text: 'Sabah' }
  // The second round changes nothing: the answer's id is known, so the unread count stays 1, and
  // status 3 is no step forward from 3.
  for (const _ of ['told', 'told again'])
    expect((await tell(answer, { _id: sent[0]!._id, status: 3 })).statusCode).toBe(200)
  expect(root.entries(ChatMessages).get(sent[0]!._id)?.status).toBe(3)
  expect(await chatWith('994507770102')).toMatchObject([{ unreadCount: 1 }])
  await callAs('seller', 'wazzup.read', chat._id)
  expect(await chatWith('994507770102')).toMatchObject([{ unreadCount: 0 }])
  // It fits neither shape of a message, and with no readable one left the hook answers 400.
  expect((await tell({ status: 99 })).statusCode).toBe(400)

  // One that nobody can read takes no other with it.
  const unreadable = { ...answer, _id: 'unreadable', phone: '0' }
  // The phone `0` fails the number check, but the message after it is stored and lifts the unread
  // count from 0 to 1.
  expect((await tell(unreadable, { ...answer, _id: 'after it' })).statusCode).toBe(200)
  expect(await chatWith('994507770102')).toMatchObject([{ unreadCount: 1 }])
})

// Calls `settle` directly with made-up outcomes, so the message is stored by hand as waiting and
// nothing is sent.
test('a message has failed once the service says so, and waits as long as that says nothing', async () => {
  const _id = 'no answer'
  const statusAfter = (outcome: Outcome<void>) => {
    root.transaction(() => chatChannel.settle(root, _id, outcome))
    return root.entries(ChatMessages).get(_id)?.status
  }
  root.transaction(() => keepMessage(root, { _id, text: 'Salam', channel: second, phone: '0507770109', status: 0 }))
  expect(statusAfter({ state: 'unknown' })).toBe(0)
  await tell({ _id, status: 2 })
  expect(statusAfter({ state: 'unknown' })).toBe(2)
  // 33 is not among the ordered steps 0 to 3, so it is never late and replaces even a 2.
  expect(statusAfter({ state: 'refused', error: new CallError('No such number') })).toBe(33)
})

// The stored id joins the form's `_id` with the chat's key. One form sent to two numbers therefore
// makes two messages, and a repeat to the second number makes no third.
test('whoever gets no answer and chooses another number then writes to that one too', async () => {
  const written = { _id: 'unanswered', text: 'Salam', channel: second, phone: '050 777 01 03' }
  await callAs('seller', 'wazzup.send', written)
  for (const _ of ['sent', 'sent again'])
    expect(await callAs('seller', 'wazzup.send', { ...written, phone: '050 777 01 04' })).toMatchObject({
      phone: '994507770104',
    })
  for (const number of ['507770103', '507770104'])
    expect(root.entries(ChatMessages).lookUp(`${second} ${number}`)).toHaveLength(1)
})

test('each number is answered by the people whom it belongs to, and nobody else reads its chats', async () => {
  const channels = async (username: string) => new Set((await chatsOf(username)).map(({ channel }) => channel))
  expect(await channels('manager')).toEqual(new Set([first]))
  expect(await channels('seller')).toEqual(new Set([second]))
  expect(await channels('murad')).toEqual(new Set())
  const foreign = root.find(Chats, { channel: first })[0]!
  // A foreign chat gives the same empty lists as an unknown id, and no error.
  expect(await publishTo('seller', 'wazzupMessages', foreign._id, 30)).toEqual({ wpMessages: [], wpContacts: [] })
  const written = { _id: 'foreign', text: 'Salam', channel: first, phone: foreign.phone }
  // The async wrapper turns an error thrown at once into a rejection, which `rejects` needs.
  await expect((async () => callAs('seller', 'wazzup.send', written))()).rejects.toMatchObject({
    error: { code: 'ERR_FORBIDDEN_ACTION' },
  })
})

// The number belongs to a contact, so the stored chat may name him; the answer to the sender has
// to come without `customers`.
test('whoever writes to a number does not learn by that whose it is', async () => {
  const { phones } = root.find(Contacts).find(({ phones }) => phones.length > 0)!
  const written = { _id: 'whose', text: 'Salam', channel: second, phone: phones[0]!.number }
  expect(await callAs('seller', 'wazzup.send', written)).not.toHaveProperty('customers')
})

test('a chat stays with whom it was until somebody else writes from that number', async () => {
  const [like] = root.find(Contacts)
  const phones = (number: string) => [{ number, type: 'work' as const }]
  const add = (_id: string, number: string) =>
    callAs('demo', 'addContact', { ...like, _id, contactname: _id, phones: phones(number), emails: [] })
  // The number stays the same and the id differs, so each call adds a message to the one chat and
  // lets its customers be set anew.
  const write = (_id: string) => tell({ _id, status: 99, phone: '994509990011', channel: second, text: 'Salam' })
  const countOf = (id: string) => publishTo('demo', 'wazzupContactsByNumber', 'contact', id).wpContacts!.length
  // Gives the contacts shown on the chat, then how many chats Leyla's and Murad's records show:
  // `['Leyla', 1, 0]` means that it is hers alone.
  const known = async () => [
    ...(await chatWith('994509990011')).flatMap(({ contacts }) => contacts.map(({ _id }) => _id)),
    ...['Leyla', 'Murad'].map(countOf),
  ]
  await write('to nobody')
  add('Leyla', '0509990011')
  // No message has come since she was added: the chat has no customer yet, so it is found by her
  // number.
  expect(await known()).toEqual(['Leyla', 1, 0])
  await write('from Leyla')
  callAs('demo', 'editContactPhones', 'Leyla', { phones: phones('0509990022'), emails: [] })
  add('Murad', '+994 50 999 00 11')
  // Murad has the number now, in another spelling, but the chat keeps the customer of its last
  // message.
  expect(await known()).toEqual(['Leyla', 1, 0])
  await write('from Murad')
  callAs('demo', 'editContactPhones', 'Leyla', { phones: phones('0509990011'), emails: [] })
  // His message moved the chat to him, and Leyla does not get it back by having the number again.
  expect(await known()).toEqual(['Murad', 0, 1])
  callAs('demo', 'removeContact', 'Murad')
  // With Murad gone the chat falls to Leyla, who has the number at this time.
  expect(await known()).toEqual(['Leyla', 1, 0])
  callAs('demo', 'removeContact', 'Leyla')
  expect(await known()).toEqual([0, 0])
})

test('a chat with a contact and his company is one, also for a deal with both', async () => {
  const deal = root.find(Deals).find(({ contacts, company }) => contacts && company)!
  const phones = [{ number: '0509990033', type: 'work' as const }]
  callAs('demo', 'editContactPhones', deal.contacts, { phones, emails: [] })
  callAs('demo', 'editCompanyContact', deal.company, { phones, emails: [] })
  await tell({ _id: 'to both', status: 99, phone: '994509990033', channel: second, text: 'Salam' })
  // The contact loses the number only after the message, so he is tied to the chat by what was
  // stored with it. The deal reaches it through him and through the company, and must count it
  // once.
  callAs('demo', 'editContactPhones', deal.contacts, { phones: [], emails: [] })
  expect(publishTo('demo', 'messageCounts', 'deal', deal._id)).toMatchObject({ message_counts: [{ newChats: 1 }] })
})

test('who had a number that is disconnected goes on reading its chats, and writes there no more', async () => {
  // The key is left out of the form. The first save below still passes because the stored one is
  // kept.
  const { apiKey: _, ...account } = root.tenant.wazzupSettings!
  const [{ _id, phone }] = (await chatsOf('seller')) as [ChatRow]
  const write = async () => callAs('seller', 'wazzup.send', { _id: 'late', text: 'Salam', channel: second, phone })
  const read = async () => ((await publishTo('seller', 'wazzupMessages', _id, 30)).wpMessages as unknown[]).length
  const before = await read()
  // First only the seller's number is dropped, then the whole account. In the second round his
  // number is no longer among the connected ones, so it must last through the closed list.
  const changes: [string, ...unknown[]][] = [
    ['save.wazzupSettings', { ...account, channels: account.channels.slice(0, 1) }],
    ['delete.wazzupSettings'],
  ]
  for (const change of changes) {
    await callAs('demo', ...change)
    await expect(write()).rejects.toMatchObject({ error: { code: 'ERR_FORBIDDEN_ACTION' } })
    expect(await read()).toBe(before)
    expect(publishTo('seller', 'companyWazzupSettings')).toMatchObject({
      userWzSettings: [{ channels: [{ from: second, isClosed: true }] }],
    })
  }
  expect(await chatsOf('murad')).toEqual([])
  // The deletion left no key to keep, so this save types one. The number leaves the closed list,
  // and the seller may write again.
  await callAs('demo', 'save.wazzupSettings', { ...account, apiKey: 'key' })
  expect(await write()).toMatchObject({ channel: second })
})
