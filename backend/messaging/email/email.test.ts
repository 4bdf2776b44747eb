/*
 * Sends, repeats, answers and deletes mails through the calls of a demo backend, then looks at the
 * stored entries, the outbox, the journal and what other users are shown. The backend is opened
 * once and shared, so what one test stores is still there for the next, and ids must be chosen
 * with that in mind. A mail leaves after its call has returned, which is why tests wait with
 * eventually before they judge the result.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { Journal } from 'backend/activity/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { demoTenant } from 'backend/demo/people'
import { folderOf, pathOnDisk } from 'backend/files/files'
import { Files } from 'backend/files/kinds'
import { EmailBodies, IncomingEmails, SentEmails } from 'backend/platform/correspondence'
import { Users } from 'backend/platform/kinds'
import { ring } from 'backend/record/bell'
import { eventually, openDemo } from 'backend/testing'
import { FileRecord } from 'model/files/fileRecords'
import { ReceivedEmailRecord } from 'model/messaging/messages'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { clean } from 'model/platform/schema'
import { expect, test } from 'vitest'
import { mailNotifications } from './notices'

const { backend, personOf, callAs, publishTo } = await openDemo()
const { store } = backend
const demo = personOf('demo')
const customers = demo.find(Contacts, {}).filter(({ emails }) => emails.length > 0)
/**
 * The tests need at least two contacts with an address in the demo data; the cast tells the
 * compiler so.
 */
const [ann, bob] = customers as [(typeof customers)[0], (typeof customers)[0]]
/**
 * The caller chooses the _id, so a test can send the very same mail twice. What stands in "more"
 * comes last and replaces the defaults.
 */
const written = (_id: string, more: object = {}) => ({
  _id,
  receiverType: 0,
  receiverIds: [ann._id],
  emailTo: [ann.emails[0]!.value],
  subject: `About ${_id}`,
  html: '<p>Salam, !contact.name!</p>',
  ...more,
})
const line = '<p style="margin:0 0 7px;white-space:pre-wrap">'
const sent = (id: string) => demo.entries(SentEmails).get(id)
const bodyOf = (id: string) => demo.entries(EmailBodies).get(id)?.html
/**
 * Takes the first list of what a publication answers, whatever its name.
 */
const idsIn = (lists: object) => (Object.values(lists)[0] as { _id: string }[]).map(({ _id }) => _id)

/**
 * Puts a record into the table and its five bytes on the disk, without a real upload. As "more" is
 * spread last, a record can claim another owner, or a size that its content does not have.
 */
function upload(_id: string, more: object = {}) {
  const file = { _id, collection: 'email_attachments', name: 'plan.pdf', size: 5, versions: {}, company_id: demoTenant }
  const record = clean(FileRecord, { ...file, user_id: demo.id, ...more })
  store.database.transaction(() => store.database.put(store.table(Files, demoTenant), record))
  mkdirSync(folderOf(backend, record), { recursive: true })
  writeFileSync(pathOnDisk(backend, record), 'Plan!')
}

test('a mail that is sent again because its answer got lost leaves once, with the name of its receiver', async () => {
  upload('plan')
  const mail = written('once', { fileAttachments: ['plan'] })
  callAs('demo', 'sendEmail', mail)
  callAs('demo', 'sendEmail', mail)
  await eventually(() => expect(sent('once')?.sent).toBe(1))
  // With another word in it, it is another one, and has the same file.
  callAs('demo', 'sendEmail', { ...mail, _id: 'corrected', subject: 'Corrected', emailFromType: 1 })
  await eventually(() => expect(sent('corrected')?.sent).toBe(1))
  // The mail "once" still holds the file "plan", so deleting this one must leave the file in
  // place.
  callAs('demo', 'sentEmail.remove', ['corrected'])
  expect(demo.get(Files, 'plan')).toBeDefined()
  expect(bodyOf('once')).toBe(`${line}Salam, ${ann.contactname}!</p>`)
  expect(backend.mailer.outbox.filter(({ subject }) => subject === 'About once')).toHaveLength(1)
  const about = { kind: 'contact', obj_id: ann._id }
  expect(idsIn(publishTo('demo', 'sentEmails', 20, 1, about))[0]).toBe('once')
  // The same _id is taken as a repetition from its writer alone; from anybody else it is a
  // duplicate key.
  expect(() => callAs('seller', 'sendEmail', mail)).toThrow(TolvanErrorReasons.duplicateKey)
  const [told] = demo.entries(Journal).newest({ key: ann._id }, 0, 1)
  expect(told).toMatchObject({ object_type: 'email', action_data_emails: mail.emailTo })
})

test('a mail looks elsewhere as its writer saw it, and takes no key to our files along', () => {
  const file =
    '<a target="_blank" href="https://crm.example/cdn/storage/a/b/original?download=true&amp;xmtok=key">plan</a>'
  const copied = 'https://crm.example/cdn/storage/a/b/original'
  const files = `<ul><li><p>${file} ${copied}?download=true&amp;xmtok=key ${copied}?xmtok=key</p></li></ul>`
  const html = `<p>Salam</p><p></p>${files}<p><a href="https://tea.example/?a=b">Tea</a></p>`
  callAs('demo', 'sendEmail', written('dressed', { html }))
  // A link to a stored file loses its whole href, while an address in the text loses just its key:
  // "?download=true&amp;xmtok=key" becomes "?download=true", and "?xmtok=key" goes together with
  // its question mark.
  const names = `<a target="_blank">plan</a> ${copied}?download=true ${copied}`
  const item = `<ul><li><p style="margin:0;white-space:pre-wrap">${names}</p></li></ul>`
  const tea = `${line}<a href="https://tea.example/?a=b">Tea</a></p>`
  // The empty paragraph gets a line break, without which a browser would show no line for it.
  expect(bodyOf('dressed')).toBe(`${line}Salam</p>${line}<br></p>${item}${tea}`)
})

test('a mail with a link that never ends keeps nobody waiting', () => {
  const begun = performance.now()
  // The href has no closing quote and holds 490,000 characters. A pattern that ran to the end anew
  // from each "?xmtok=" would need time that grows with the square of their number.
  callAs('demo', 'sendEmail', written('endless', { html: `<a href="${'?xmtok='.repeat(70_000)}` }))
  expect(performance.now() - begun).toBeLessThan(5_000)
})

test('an answer names the email that it answers and those before it, where its writer may read them', async () => {
  const asked = { userId: demo.id, syncedAddress: 'demo@tolvan.example', messageId: '<two@poct.example>' }
  const question = clean(ReceivedEmailRecord, {
    _id: 'asked',
    from: [],
    to: [],
    references: ['<one@poct.example>'],
    ...asked,
  })
  store.database.transaction(() => store.database.put(demo.entries(IncomingEmails), question))
  // The question belongs to demo, so his answer carries its references with its own messageId
  // behind them. The manager's answer goes out too, but with neither field, since they would tell
  // of a mail that he may not read.
  for (const [writer, references] of [
    ['demo', ['<one@poct.example>', '<two@poct.example>']],
    ['manager', undefined],
  ] as const) {
    const subject = `Answer of ${writer}`
    callAs(writer, 'sendEmail', written(subject, { subject, answeredId: 'asked' }))
    const left = () => backend.mailer.outbox.find(email => email.subject === subject)
    await eventually(() => expect(left()).toMatchObject({ references, inReplyTo: references?.[1] }))
  }
})

test.each([
  ['of somebody else', { user_id: 'demoUserseller' }],
  ['that is too large', { size: 26 * 1024 * 1024 }],
])('a file %s does not go out', (_, file) => {
  upload('other', file)
  // The file on the disk has five bytes in both rows, so a refusal for size rests on the record.
  // The call itself throws and leaves no entry that could be sent later.
  expect(() => callAs('demo', 'sendEmail', written('never', { fileAttachments: ['other'] }))).toThrow()
  expect(sent('never')).toBeUndefined()
})

test('each of many gets a mail of his own; their file stays until the last of them is deleted', async () => {
  upload('offer')
  const { emailTo: _, ...mail } = written('many', { receiverIds: [ann._id, bob._id], fileAttachments: ['offer'] })
  const to = [ann, bob].map(({ _id, emails }) => ({ _id, email: emails[0]!.value }))
  callAs('demo', 'sendBulkEmail', mail, [...to, { email: 'typed@tea.example' }])
  // Each mail has the _id of the common one with the position of its receiver behind it.
  const ids = ['many.0', 'many.1', 'many.2']
  await eventually(() => expect(ids.map(id => sent(id)?.sent)).toEqual([1, 1, 1]))
  // The typed address belongs to no contact, so a mere space takes the place of the name.
  const names = [ann.contactname, bob.contactname, ' ']
  expect(ids.map(bodyOf)).toEqual(names.map(name => `${line}Salam, ${name}!</p>`))
  callAs('demo', 'sentEmail.remove', ids.slice(1))
  expect(demo.get(Files, 'offer')).toBeDefined()
  // Two of these are gone already, which does no harm; many.0 is the last to hold the file, so the
  // file goes with it.
  callAs('demo', 'sentEmail.remove', ids)
  expect(demo.get(Files, 'offer')).toBeUndefined()
})

test('a mail that failed is sent again three times at most, by its writer alone', async () => {
  callAs('demo', 'sendEmail', written('lost', { emailTo: ['refused@tea.example'] }))
  // A mail that has left has 1 here, one that failed has 2.
  await eventually(() => expect(sent('lost')?.sent).toBe(2))
  expect(() => callAs('manager', 'reSendEmail', 'lost')).toThrow(TolvanErrorReasons.noObjectFound)
  for (const count of [1, 2, 3]) {
    callAs('demo', 'reSendEmail', 'lost')
    // Waits until this attempt has failed as well before it asks for the next; the fourth request
    // is then refused by the count.
    await eventually(() => expect(sent('lost')).toMatchObject({ sent: 2, resendCount: count }))
  }
  expect(() => callAs('demo', 'reSendEmail', 'lost')).toThrow(TolvanErrorReasons.emailResendCount)
})

test('nobody reads a private mailbox but its owner, though he connects one with the same address', () => {
  const [own] = demo.entries(IncomingEmails).newest({ key: demo.id }, 0, 1)
  const { email_settings } = demo.user
  // Both users now have the same mailbox settings, so the address cannot tell them apart: access
  // has to depend on whose entry the mail is.
  demo.transaction(() => demo.change(Users, 'demoUserseller', { email_settings }))
  upload('private', { temp: false })
  demo.transaction(() => store.database.put(demo.entries(IncomingEmails), { ...own!, fileAttachments: ['private'] }))
  for (const colleague of ['seller', 'manager']) {
    expect(idsIn(publishTo(colleague, 'receivedEmails', 100, 1, 'full', {}))).not.toContain(own!._id)
    expect(idsIn(publishTo(colleague, 'receivedEmail', own!._id))).toEqual([])
    // Does not throw for a mail of somebody else, but must not delete it either, as the last line
    // of the test shows.
    callAs(colleague, 'email.remove', [own!._id])
  }
  expect(idsIn(publishTo('demo', 'receivedEmail', own!._id))).toEqual([own!._id])
})

test('who is not there gets what his bell says by mail, once and if he wants it', async () => {
  const { settings } = demo.user
  const emails = () => demo.entries(IncomingEmails).newest({ key: demo.id, text: 'Bayram' }, 0, 9)
  const say = (object: string) =>
    demo.transaction(() =>
      ring(demo, demo.id, { lng_key: 'actions.contact.del', type: 'contact', action: 'del', object }),
    )
  say('Bayram')
  await mailNotifications(backend)
  // The second run finds the same notice already told and must not write another mail.
  await mailNotifications(backend)
  expect(emails()).toHaveLength(1)
  demo.transaction(() =>
    demo.change(Users, demo.id, {
      settings: { ...settings, notifications: { ...settings.notifications, email: false } },
    }),
  )
  // Still has the word that emails() searches for, so a mail about it would raise the count.
  say('Bayram!')
  await mailNotifications(backend)
  expect(emails()).toHaveLength(1)
})

test("what somebody's bell says comes to nobody else, though his address is that of the company's mailbox", async () => {
  const { settings, emails } = personOf('manager').user
  const { user } = demo.tenant.email_settings!.auth
  const notifications = { ...settings.notifications, email: true }
  demo.transaction(() => {
    const changes = {
      settings: { ...settings, notifications },
      emails: [{ ...emails[0]!, address: user, verified: true }],
    }
    // The manager's verified address is now the one by which the company's mailbox logs in, so a
    // notice sent there could turn up among the company's mails.
    demo.change(Users, 'demoUsermanager', changes)
    ring(demo, 'demoUsermanager', {
      lng_key: 'actions.contact.del',
      type: 'contact',
      action: 'del',
      object: 'Novruzgülü',
    })
  })
  await mailNotifications(backend)
  const emailsOf = (key: string) => demo.entries(IncomingEmails).newest({ key, text: 'Novruzgülü' }, 0, 9)
  // Mails of the company are listed under the id of the tenant, private ones under that of their
  // user.
  expect(emailsOf(demoTenant)).toEqual([])
})

test("the journal says who has deleted how many of the company's mails, and nothing of private ones", async () => {
  const newest = (owner: string, count = 2) => demo.entries(IncomingEmails).newest({ key: owner }, 0, count)
  const emails = [...newest(demo.id), ...newest(demoTenant)].map(({ _id }) => _id)
  // Of five ids, two are private mails of demo and one is given twice, which leaves two for the
  // seller. The same list then gives demo his own two, as those of the company are gone.
  expect(callAs('seller', 'email.remove', [...emails, emails.at(-1)])).toBe(2)
  expect(callAs('demo', 'email.remove', emails)).toBe(2)
  const told = () =>
    demo.entries(Journal).newest({ read: entry => (entry.action === 'del' ? entry : undefined) }, 0, 1)[0]
  // Demo has deleted after the seller, yet the newest deletion in the journal is still the
  // seller's: private mails leave no entry.
  expect(told()).toMatchObject({ action_user: 'demoUserseller', object_type: 'email', count: 2 })
  // Has to be counted before the settings are deleted, as the mails go with them.
  const { length } = newest(demoTenant, 1_000)
  await callAs('demo', 'delete.companyEmail.settings', { deleteEmails: true })
  expect(told()).toMatchObject({ action_user: demo.id, count: length })
})
