import type { AddressInfo } from 'node:net'
import { Contacts } from 'backend/contacts/kinds'
import { demoTenant } from 'backend/demo/people'
import { sendOut } from 'backend/outgoing/outgoing'
import {
  ChatMessages,
  EmailBodies,
  IncomingEmails,
  putSentEmail,
  SentEmails,
  SentSms,
  withKey,
} from 'backend/platform/correspondence'
import { putSaid } from 'backend/platform/customers'
import { Tenants } from 'backend/platform/kinds'
import { isPublicAddress } from 'backend/platform/mayReach'
import { CompanyMe } from 'backend/platform/me'
import { eventually, openDemo } from 'backend/testing'
import { SentEmailRecord, SmsRecord, WazzupMessageRecord } from 'model/messaging/messages'
import { SMS_ProviderNames } from 'model/messaging/sms'
import { isWhatsappSimulated } from 'model/messaging/whatsappMethods'
import { clean } from 'model/platform/schema'
import { SMTPServer } from 'smtp-server'
import { afterEach, expect, test, vi } from 'vitest'
import { emailChannel } from './email/sending'
import { Chats } from './kinds'
import { smsGatewayOf } from './sms/gateway'
import { smsChannel } from './sms/sending'
import { smsStandIn } from './sms/standIn'
import { chatWith, keepMessage } from './whatsapp/chats'
import { chatGatewayOf } from './whatsapp/gateway'
import { chatChannel } from './whatsapp/sending'
import { chatStandIn } from './whatsapp/standIn'

const { backend } = await openDemo()
const me = new CompanyMe(backend, demoTenant)
const put = putSaid(me)
// Two tests put setTimeout under their own control. Without this, the tests after them would run
// on a clock that stands still.
afterEach(() => void vi.useRealTimers())

test('settings say "simulated" exactly where a stand-in answers', () => {
  // The provider is part of the compared pair so that a failure names it.
  for (const { key: provider, isSimulated } of SMS_ProviderNames)
    expect([provider, smsGatewayOf({ provider, login: '', pass: '' }) === smsStandIn]).toEqual([provider, isSimulated])
  expect(chatGatewayOf(me.tenant.wazzupSettings!) === chatStandIn).toBe(isWhatsappSimulated)
})

test('an SMS ends with what became of it', async () => {
  const numbers = { mobile: '050 014 20 01', city: '012 555 01 23' }
  me.transaction(() => {
    for (const [_id, number] of Object.entries(numbers))
      put(SentSms, clean(SmsRecord, { _id, userId: 'demoUserdemo', number, text: 'Salam' }))
    sendOut(me, smsChannel, Object.keys(numbers))
  })
  const resultOf = (id: string) => me.entries(SentSms).get(id)?.result
  // Nothing has been awaited since the transaction, so no result can be there yet.
  expect(resultOf('mobile')).toBeUndefined()
  await eventually(() => expect(resultOf('mobile')).toEqual({ success: true }))
  await eventually(() => expect(resultOf('city')).toEqual({ success: false, content: 'wrong number' }))
})

/**
 * Stores a mail and has it sent in one transaction. Several receivers share one record until some
 * of them are refused.
 */
function write(_id: string, ...to: string[]) {
  const email = { userId: 'demoUserdemo', receiverType: 2 as const, emailFrom: 'demo@tolvan.example', emailTo: to }
  me.transaction(() => {
    putSentEmail(clean(SentEmailRecord, { _id, ...email, subject: 'Çay', html: '<p>Salam</p>' }), put)
    sendOut(me, emailChannel, [_id])
  })
}
/** Whoever does not get a mail that others get has one of his own, which can be sent again. */
function expectFailed(emailTo: string) {
  // The record split off for him has an id that the test does not know, so it is looked up by
  // sender and receiver.
  const [failed] = me.entries(SentEmails).newest({ key: 'demoUserdemo', text: emailTo }, 0, 1)
  // In these records, sent is 1 once a mail has gone out and 2 when it has failed. 550 is the SMTP
  // answer for a mailbox that cannot be had.
  expect(failed).toMatchObject({ sent: 2, emailTo: [emailTo], errorLog: expect.stringContaining('550') })
  expect(me.entries(EmailBodies).get(failed!._id)?.html).toBe('<p>Salam</p>')
}
const stateOf = (id: string) => me.entries(SentEmails).get(id)

test('a made-up mail server brings mails to the own mailboxes, refuses one, and lets customers answer', async () => {
  // Only setTimeout stands still; promises go on. What waits for a timer comes when the test moves
  // the clock.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const known = me.find(Contacts).find(({ emails }) => emails.length > 0)!
  const customer = known.emails[0]!.value
  const emails = [{ type: 'company' as const, value: 'refused@milk.example' }]
  // A second card, the same but for its id and a refused address, shows below which mails are
  // counted as his.
  me.transaction(() => me.insert(Contacts, { ...known, _id: 'milkman', emails }))
  write('within', 'Office@tolvan.example')
  write('refused', 'refused@tea.example')
  write('customer', customer)
  await eventually(() => expect(['within', 'refused', 'customer'].map(id => stateOf(id)?.sent)).toEqual([1, 2, 1]))
  expect(stateOf('refused')?.errorLog).toContain('refused@tea.example')
  // One receiver gets it and one does not: this record keeps the first alone, and the second moves
  // to a failed record of his own.
  write('both', 'Office@tolvan.example', 'refused@milk.example')
  await eventually(() => expect(stateOf('both')).toMatchObject({ sent: 1, emailTo: ['Office@tolvan.example'] }))
  expectFailed('refused@milk.example')
  // His card has nothing that went to others alone.
  expect(me.entries(SentEmails).lookUp(withKey('milkman'))).toMatchObject([{ sent: 2 }])
  // What goes to the office address arrives under the id of the company; the customer's answer
  // further down arrives under that of the user who wrote.
  const [arrived] = me.entries(IncomingEmails).newest({ key: demoTenant }, 0, 1)
  expect(arrived).toMatchObject({ userId: demoTenant, subject: 'Çay', read: false })
  expect(me.entries(EmailBodies).get(arrived!._id)?.html).toBe('<p>Salam</p>')
  // The answer is looked for right after this, without waiting, so it has to be stored while the
  // timers run.
  vi.advanceTimersByTime(61_000)
  const [answer] = me.entries(IncomingEmails).newest({ key: 'demoUserdemo' }, 0, 1)
  expect(answer).toMatchObject({ subject: 'Re: Çay', from: [{ address: customer }] })
})

test('any other mail server is really asked, but none inside our network', async () => {
  const heard: string[] = []
  // The server has no certificate that a client would accept, so it offers no STARTTLS and takes
  // the login over the plain connection.
  const server = new SMTPServer({
    disabledCommands: ['STARTTLS'],
    allowInsecureAuth: true,
    onAuth: ({ username, password }, _session, done) =>
      done(null, password === 'right' ? { user: username } : undefined),
    // Refuses single receivers, not the whole mail, so that a mail can go out to half of them.
    onRcptTo: ({ address }, _session, done) =>
      done(
        address.startsWith('nobody') ? Object.assign(new Error('No such mailbox'), { responseCode: 550 }) : undefined,
      ),
    onData(stream, _session, done) {
      stream.on('data', part => heard.push(String(part))).on('end', done)
    },
  })
  // Port 0 lets the system choose a free one, which is read from the server afterwards.
  await new Promise<void>(ready => server.listen(0, '127.0.0.1', ready))
  const { port } = server.server.address() as AddressInfo
  const tenants = backend.store.table(Tenants, '')
  // Points the mailbox of the user at the server above. The rest of the settings comes from that
  // of the company; the password decides whether the login succeeds.
  const connect = (pass: string) => {
    const mailbox = { ...tenants.get(demoTenant)!.email_settings!, host: '127.0.0.1', port, secure: false }
    const email_settings = { ...mailbox, auth: { user: 'demo@tolvan.example', pass } }
    // The own mailbox has the same address, and is asked first.
    const users = me.colleagues().find(({ _id }) => _id === 'demoUserdemo')!
    me.transaction(() =>
      me.change({ name: 'users', shared: true, tenantPath: 'profile.company' }, users._id, { email_settings } as never),
    )
  }
  connect('right')
  write('inside', 'ann@tea.example')
  await eventually(() =>
    expect(stateOf('inside')).toMatchObject({ sent: 2, errorLog: expect.stringContaining('hostNotAllowed') }),
  )
  // From here on this machine alone counts as public. The backend is shared, so the real check is
  // put back at the end.
  backend.isPublicAddress = address => address === '127.0.0.1'
  write('outside', 'ann@tea.example')
  await eventually(() => expect(stateOf('outside')).toMatchObject({ sent: 1, emailId: expect.stringContaining('@') }))
  // Data comes in pieces that may break within a word, so they are joined before the search.
  expect(heard.join('')).toContain('Salam')
  write('half', 'ann@tea.example', 'nobody@çay.example')
  await eventually(() => expect(stateOf('half')).toMatchObject({ sent: 1, emailTo: ['ann@tea.example'] }))
  expectFailed('nobody@çay.example')
  connect('wrong')
  write('stranger', 'ann@tea.example')
  await eventually(() => expect(stateOf('stranger')?.sent).toBe(2))
  backend.isPublicAddress = isPublicAddress
  await new Promise<void>(ended => server.close(ended))
})

test('a chat message is sent, delivered and read, and the answer stands in the same chat, however often it is told', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  // Read before anything is sent: its unreadCount is the old one that the later counts are
  // measured against.
  const chat = me.table(Chats).find()[0]!
  const written = clean(WazzupMessageRecord, {
    _id: 'ours',
    phone: chat.phone,
    channel: chat.channel,
    text: 'Salam',
    status: 0,
  })
  me.transaction(() => {
    keepMessage(me, written)
    sendOut(me, chatChannel, [written._id])
  })
  const status = () => me.entries(ChatMessages).get('ours')?.status
  await eventually(() => expect(status()).toBe(1))
  // The clock stands at 3 seconds after this and at 9 after the next step: delivered is 2, read is
  // 3.
  vi.advanceTimersByTime(3_000)
  expect(status()).toBe(2)
  vi.advanceTimersByTime(6_000)
  expect(status()).toBe(3)
  const unread = chat.unreadCount + 1
  expect(me.get(Chats, chat._id)).toMatchObject({ unreadCount: unread })
  // The same number as people write it at home: 994500142001 would become 0500142001.
  const local = `0${chat.phone.slice(3)}`
  // Tells of the answer a second time, under the id it already has. The count must not grow, and
  // the other way of writing the number must not open a second chat.
  me.transaction(() =>
    keepMessage(me, { _id: 'answerours', phone: local, channel: chat.channel, text: 'Oldu', status: 99 }),
  )
  expect(me.get(Chats, chat._id)).toMatchObject({ unreadCount: unread })
  expect(chatWith(me, { phone: local, channel: chat.channel })?._id).toBe(chat._id)
})
