import type { AddressInfo } from 'node:net'
import { askForAddresses } from 'backend/accounts/accounts'
import { demoTenant } from 'backend/demo/people'
import { Files } from 'backend/files/kinds'
import { Outgoing } from 'backend/outgoing/kinds'
import { goOnSending } from 'backend/outgoing/outgoing'
import { EmailBodies, IncomingEmails, SentEmails } from 'backend/platform/correspondence'
import { openMailer } from 'backend/platform/email'
import { Tenants, Users } from 'backend/platform/kinds'
import { ring } from 'backend/record/bell'
import { eventually, openDemo } from 'backend/testing'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { SMTPServer } from 'smtp-server'
import { afterAll, expect, test, vi } from 'vitest'
import { mailNotifications } from './notices'
import { emailChannel } from './sending'
import { openTestInbox } from './testInbox'
import { stopWatching, watchMailboxes } from './watching'

const address = 'sales@tea.example'
const png = Buffer.from('89504e470d0a1a0a00', 'hex').toString('base64')
const svg = Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" onload="alert(1)"/>').toString('base64')

const part = (type: string, name: string, content: string) =>
  [
    '--x',
    `Content-Type: ${type}; name="${name}"`,
    'Content-Transfer-Encoding: base64',
    `Content-Disposition: attachment; filename="${name}"`,
    '',
    content,
  ].join('\r\n')
const email = (subject: string, ...parts: string[]) =>
  [
    'From: =?UTF-8?B?TGV5bGE=?= <leyla@poct.example>',
    `To: ${address}`,
    'Cc: office@tea.example',
    `Subject: ${subject}`,
    `Message-ID: <${subject}@poct.example>`,
    'MIME-Version: 1.0',
    'Content-Type: multipart/mixed; boundary=x',
    '',
    '--x',
    'Content-Type: text/html; charset=utf-8',
    '',
    '<p>Salam</p>',
    ...parts,
    '--x--',
    '',
  ].join('\r\n')

const imap = await openTestInbox(
  email(
    'First',
    part('image/png', 'plan.png', png),
    part('image/png', 'evil.png', svg),
    part('application/pdf', 'setup.exe', png),
  ),
)
let [isBusy, isFull, isBreaking] = [false, false, false]
/** Whom the server has got mails for. */
const taken: string[] = []
const refuse = (said: string, responseCode: number) => Object.assign(new Error(said), { responseCode })
const smtp = new SMTPServer({
  disabledCommands: ['STARTTLS'],
  allowInsecureAuth: true,
  onAuth: ({ username, password }, _session, done) =>
    password === 'right' ? done(null, { user: username }) : done(new Error('Wrong')),
  onData(email, { envelope }, done) {
    email.resume().on('end', () => {
      taken.push(...envelope.rcptTo.map(({ address }) => address))
      if (!isBreaking) return done()
      for (const connection of smtp.connections) connection._socket.destroy()
    })
  },
  onMailFrom: (_address, _session, done) => done(isBusy ? refuse('Slow down', 450) : null),
  onRcptTo({ address }, _session, done) {
    if (address.startsWith('nobody@')) return done(refuse('No such mailbox', 550))
    done(isFull && address.startsWith('full@') ? refuse('Full', 452) : null)
  },
})
await new Promise<void>(ready => smtp.listen(0, '127.0.0.1', ready))
const portOf = ({ server }: { server: { address(): unknown } }) => (server.address() as AddressInfo).port

const { backend, personOf, callAs, publishTo } = await openDemo()
const seller = personOf('seller')
const settings = (pass: string) => ({
  host: '127.0.0.1',
  port: portOf(smtp),
  secure: false,
  imapHost: '127.0.0.1',
  imapPort: portOf(imap),
  imapSecure: false,
  auth: { user: address, pass },
})
const connect = (pass: string, more: object = {}) =>
  callAs('seller', 'save.privateEmail.settings', { ...settings(pass), ...more })
const emails = () => seller.entries(IncomingEmails).newest({ key: seller.id }, 0, 9)
const subjects = () => emails().map(({ subject }) => subject)

afterAll(() => {
  stopWatching(backend)
  imap.server.close()
  smtp.close()
})

test('a mailbox is connected when its server lets us in, and none inside our own network is asked', async () => {
  await expect(connect('right')).rejects.toMatchObject({ error: TolvanErrorReasons.hostNotAllowed })
  backend.isPublicAddress = one => one === '127.0.0.1'
  const refusal = (reason: string) => ({ error: TolvanErrorReasons.notValidSMTP, reason })
  await expect(connect('wrong')).rejects.toMatchObject(refusal('auth_pass'))
  await expect(connect('right', { imapPort: 1 })).rejects.toMatchObject(refusal('imapHost'))
  expect(seller.user.email_settings).toBeUndefined()
  await connect('right')
  expect(seller.user.email_settings?.auth).toEqual({ user: address, pass: 'right' })
  expect(JSON.stringify(publishTo('seller', 'ownUser'))).not.toContain('right')
  await expect(
    callAs('demo', 'save.privateEmail.settings', {
      ...settings('right'),
      auth: { user: 'Office@tolvan.example', pass: 'right' },
    }),
  ).rejects.toMatchObject({ error: TolvanErrorReasons.emailAlreadyConnected })
})

test('mails come in once, with files that are what their bytes say, and those that arrive later too', async () => {
  await eventually(() => expect(subjects()).toEqual(['First']))
  const [first] = emails()
  expect(first).toMatchObject({
    userId: seller.id,
    from: [{ address: 'leyla@poct.example', name: 'Leyla' }],
    read: false,
  })
  expect(first!.to.map(one => one.address)).toEqual([address, 'office@tea.example'])
  expect(seller.entries(EmailBodies).get(first!._id)?.html).toContain('<p>Salam</p>')
  const files = first!.fileAttachments!.map(id => seller.get(Files, id)!)
  expect(files.map(({ name, temp, versions }) => [name, temp, versions.original!.type])).toEqual([
    ['plan.png', false, 'image/png'],
    ['evil.png', false, 'application/octet-stream'],
  ])
  expect(first!.errorLogs).toEqual(['setup.exe'])

  imap.add(email('Second'))
  await eventually(() => expect(subjects()).toEqual(['Second', 'First']))
  callAs('seller', 'email.remove', [first!._id])
  stopWatching(backend)
  imap.add(email('Third'))
  watchMailboxes(backend)
  await eventually(() => expect(subjects()).toEqual(['Third', 'Second']))
})

test('its owner reads when a server does not let us in any more, and when it does again', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const refused = () => publishTo('seller', 'refusedMailboxes').refused_mailboxes!.map(({ _id }) => _id)
  const isOurs = backend.isPublicAddress
  backend.isPublicAddress = () => false
  stopWatching(backend)
  await eventually(() => {
    vi.setSystemTime(Date.now() + 3_600_000)
    watchMailboxes(backend)
    expect(refused()).toEqual([seller.id])
  })
  backend.isPublicAddress = isOurs
  await eventually(() => {
    vi.setSystemTime(Date.now() + 3_600_000)
    watchMailboxes(backend)
    expect(refused()).toEqual([])
  })
  vi.useRealTimers()
})

/** As if the way to the seller's server had changed. */
const lead = (to: object) =>
  seller.transaction(() => seller.change(Users, seller.id, { email_settings: { ...settings('right'), ...to } }))

test.each([
  ['is busy', {}, 'Slow down'],
  ['is away', { port: 1 }, 'emails.notReached'],
  ['is not found, as the whole line is away', { host: 'mail.invalid' }, 'emails.notReached'],
])('where a mail server %s, the mail leaves later', async (_id, way, reason) => {
  isBusy = true
  lead(way)
  const before = taken.length
  await callAs('seller', 'sendEmail', { _id, receiverType: 2, receiverIds: [], emailTo: ['leyla@poct.example'] })
  await eventually(() => expect(seller.find(Outgoing)).toMatchObject([{ isHandedOver: false, delays: 1 }]))
  const sent = () => seller.entries(SentEmails).get(_id)
  expect(sent()).toMatchObject({ sent: 0, errorLog: expect.stringContaining(reason) })
  isBusy = false
  lead({})
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 })
  goOnSending(backend, [emailChannel])
  await eventually(() => expect(sent()?.sent).toBe(1))
  vi.useRealTimers()
  expect(taken.slice(before)).toEqual(['leyla@poct.example'])
})

test('a mail that waits can be taken back, but not while it is just leaving', async () => {
  isBusy = true
  await callAs('seller', 'sendEmail', { _id: 'wrong', receiverType: 2, receiverIds: [], emailTo: ['ann@poct.example'] })
  await eventually(() => expect(seller.find(Outgoing)).toMatchObject([{ isHandedOver: false, delays: 1 }]))
  isBusy = false
  const remove = (isHandedOver: boolean) => {
    seller.transaction(() => seller.change(Outgoing, 'wrong', { isHandedOver }))
    return callAs('seller', 'sentEmail.remove', ['wrong'])
  }
  expect([remove(true), remove(false)]).toEqual([0, 1])
  expect(seller.find(Outgoing)).toEqual([])
  const now = new Date()
  expect(seller.entries(SentEmails).days(`states:${seller.id} 0`, { start: now, end: now })).toEqual([])
})

test('of several receivers one that the server puts off gets his later, and one that it refuses does not', async () => {
  isFull = true
  const emailTo = ['full@poct.example', 'nobody@poct.example', 'aysel@poct.example']
  await callAs('seller', 'sendEmail', { _id: 'some', receiverType: 2, receiverIds: [], emailTo })
  const states = () =>
    seller
      .entries(SentEmails)
      .newest({ key: seller.id }, 0, 3)
      .map(({ emailTo, sent, errorLog = '' }) => [...emailTo, sent, /Full|No such mailbox/.exec(errorLog)?.[0]])
      .sort()
  const others = [
    ['aysel@poct.example', 1, undefined],
    ['nobody@poct.example', 2, 'No such mailbox'],
  ]
  await eventually(() => expect(seller.find(Outgoing)).toMatchObject([{ isHandedOver: false, delays: 1 }]))
  expect(states()).toEqual([others[0], ['full@poct.example', 0, 'Full'], others[1]])
  isFull = false
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 })
  goOnSending(backend, [emailChannel])
  await eventually(() => expect(states()).toEqual([others[0], ['full@poct.example', 1, undefined], others[1]]))
  vi.useRealTimers()
  expect(taken.filter(address => emailTo.includes(address)).sort()).toEqual(['aysel@poct.example', 'full@poct.example'])
})

test("without a mail server of ours, people are asked for their addresses from the company's mailbox", async () => {
  const demo = personOf('demo')
  const askAll = async () => {
    for (let minute = 0; minute < 3; minute++) await askForAddresses(backend).catch(() => undefined)
  }
  demo.transaction(() =>
    demo.change(Users, seller.id, { emails: [{ address: 'sevinc@new.example', verified: false }] }),
  )
  await askAll()
  const inOutbox = () => backend.mailer.outbox.filter(({ to }) => to === 'sevinc@new.example').length
  expect(inOutbox()).toBe(1)

  const mailbox = { ...demo.tenant.email_settings!, ...settings('wrong') }
  const connectOffice = (auth: object) =>
    demo.transaction(() => demo.change(Tenants, demoTenant, { email_settings: { ...mailbox, auth } as never }))
  connectOffice({ user: 'broken@tea.example', pass: 'wrong' })
  await askAll()
  expect(inOutbox()).toBe(2)
  connectOffice({ user: 'office@tea.example', pass: 'right' })
  await askAll()
  expect(taken.filter(to => to === 'sevinc@new.example')).toHaveLength(1)
  expect(inOutbox()).toBe(2)
})

test.each(["the company's mailbox", 'a server of our own'])(
  'what somebody is told through %s that is away, and then busy, leaves once it takes mails again, and once alone',
  async way => {
    const demo = personOf('demo')
    const to = `${way.length}@new.example`
    const serve = (port: number) => {
      const own = openMailer({ smtpUrl: `smtp://us:right@127.0.0.1:${port}`, mailFrom: 'us@tea.example' })
      vi.spyOn(backend.mailer, 'send').mockImplementation(own.send)
      const email_settings = way.startsWith('the') ? { ...settings('right'), port } : undefined
      demo.transaction(() => demo.change(Tenants, demoTenant, { email_settings }))
    }
    const notifications = { ...seller.user.settings.notifications, email: true }
    demo.transaction(() => {
      const changes = {
        emails: [{ address: to, verified: true }],
        settings: { ...seller.user.settings, notifications },
      }
      demo.change(Users, seller.id, changes)
      ring(demo, seller.id, { lng_key: 'actions.contact.del', type: 'contact', action: 'del', object: 'Bayram' })
    })
    const log = vi.spyOn(console, 'error').mockReturnValue()
    serve(1)
    await mailNotifications(backend)
    serve(portOf(smtp))
    isBusy = true
    await mailNotifications(backend)
    isBusy = false
    expect(log).toHaveBeenCalledTimes(2)
    for (let minute = 0; minute < 2; minute++) await mailNotifications(backend)
    expect(taken.filter(address => address === to)).toHaveLength(1)
    vi.restoreAllMocks()
  },
)

test('whoever sends a mail again whose answer got lost reads before that it may have arrived', async () => {
  isBreaking = true
  await callAs('seller', 'sendEmail', {
    _id: 'lost',
    receiverType: 2,
    receiverIds: [],
    emailTo: ['leyla@poct.example'],
  })
  const sent = () => seller.entries(SentEmails).get('lost')
  await eventually(() => expect(sent()).toMatchObject({ sent: 2, errorLog: 'emails.mayHaveArrived' }))
})

test('mails go with their mailbox, if that is wanted', async () => {
  await callAs('seller', 'delete.privateEmail.settings', { deleteEmails: true })
  expect(emails()).toEqual([])
  expect(seller.user.email_settings).toBeUndefined()
  expect(backend.store.entries(IncomingEmails, demoTenant).count({})).toBeGreaterThan(0)
})
