/*
 * Drives the form routes through fastify's inject and then reads the records they leave in one
 * demo backend. A typical test opens a page, takes the signed mark out of it, posts fields with
 * that mark and looks up the newest deal of the form. The backend and the count of answers per
 * address are shared by all tests here, so their order matters: stages are archived, pipelines
 * removed and people deactivated towards the end, and each accepted answer uses up some of the
 * allowance that the last tests exhaust.
 */
import { Notes, Notifications } from 'backend/activity/kinds'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import { writeViews } from 'backend/integrations/formViews'
import { WebForms } from 'backend/integrations/kinds'
import { Users } from 'backend/platform/kinds'
import { SentForms } from 'backend/record/kinds'
import { Pipelines } from 'backend/staged/kinds'
import { openDemo } from 'backend/testing'
import fastify from 'fastify'
import { beforeAll, expect, test } from 'vitest'
import { serveWebForms } from './webForm'

const { backend, callAs, personOf } = await openDemo()
const me = personOf('demo')
const http = fastify()
beforeAll(() => http.register(serveWebForms, { backend }))

/**
 * The form may carry a query too, as in orderForm?embeded=1. Opening an active form also notes a
 * view.
 */
const open = (form: string) => http.inject(`/form/${form}`)
/**
 * The mark is the id of the answer, a dot and its signature. A page without a form has no such
 * field, and the call then throws.
 */
const markIn = (page: string) => /name="answer" value="([^"]+)"/.exec(page)![1]!

/** What a browser sends when somebody presses the button; with the same mark it is the same answer. */
async function answer(form: string, given: Record<string, string | string[]>, answer?: string) {
  // Without a mark a fresh page is opened first, so the answer gets an id of its own and the form
  // one more view.
  const fields = Object.entries({ answer: answer ?? markIn((await open(form)).body), ...given })
  // A list becomes one entry per value under the same name, as ticked boxes are sent: interests of
  // a and b give interests=a&interests=b. A single string passes through the same path as a list
  // of one.
  const payload = new URLSearchParams(fields.flatMap(([name, value]) => [value].flat().map(one => [name, one])))
  const headers = { 'content-type': 'application/x-www-form-urlencoded' }
  return http.inject({ method: 'POST', url: `/form/${form}`, headers, payload: payload.toString() })
}
/**
 * Newest first, so that the first element is the deal of the answer just sent.
 */
const dealsOf = (form: string) => me.lookUp(Deals, 'webform', form).sort((a, b) => +b.createdAt - +a.createdAt)
const notesOf = (field: string, id?: string) => me.lookUp(Notes, field, id).map(({ text }) => text)

test('an answer becomes a contact and a deal with their notes, once, and colleagues hear of it', async () => {
  const mark = markIn((await open('siteForm')).body)
  const given = { name: 'Şamil Cəfərov', mobile: '+994 50 987 65 43', email: '', interests: ['teaInterest'] }
  // Counted before sending: both rounds below carry one mark, and together they may add a single
  // deal.
  const before = dealsOf('siteForm').length
  for (let time = 0; time < 2; time++) {
    const { statusCode, body } = await answer('siteForm', { ...given, message: 'Ayda 40 qutu <b>çay</b>' }, mark)
    expect([statusCode, body]).toEqual([200, expect.stringContaining('Təşəkkür edirik!')])
  }
  const [deal, ...others] = dealsOf('siteForm')
  expect(others).toHaveLength(before)
  expect(deal).toMatchObject({ leadname: 'Şamil Cəfərov', line: 'newRequest', responsibleUser: 'demoUserseller' })
  // The tags are kept as typed, since escaping belongs to showing a text and not to storing it.
  expect(notesOf('lead_id', deal!._id)).toEqual(['Ayda 40 qutu <b>çay</b>'])
  expect(me.get(Contacts, deal!.contacts!)).toMatchObject({
    contactname: 'Şamil Cəfərov',
    contactSource: 'website',
    contactCategory: 'possibleClient',
    customFields: { checkbox: [{ _id: 'contactInterests', ids: ['teaInterest'] }] },
  })
  const told = me.lookUp(Notifications, 'main_link', deal!._id)
  expect(told.map(({ userId, user }) => [userId, user]).sort()).toEqual([
    ['demoUsermanager', 'Sayt müraciəti'],
    ['demoUserseller', 'Sayt müraciəti'],
  ])
})

test('somebody whose number is known stays as he is, and nothing of his answer is lost', async () => {
  // The number has to belong to a stored company, because the answer is matched by it although the
  // name differs.
  const company = me.find(ClientCompanies).find(({ phones }) => phones.length > 0)!
  await answer('orderForm', { name: 'Başqa ad', mobile: company.phones[0]!.number, email: 'new@firm.example' })
  const [deal] = dealsOf('orderForm')
  expect(deal).toMatchObject({ company: company._id, leadname: 'Topdan: Başqa ad', budget: 2000 })
  expect(me.get(ClientCompanies, company._id)).toEqual(company)
  // The address is not written into the known company, so the note of the deal is where it
  // survives.
  expect(notesOf('lead_id', deal!._id)[0]).toContain('E-poçt: new@firm.example')
})

test('who answers again is found by his address, and his company by its name', async () => {
  const fields = (['contact name', 'contact formEmail', 'company name'] as const).map(id => {
    // The id carries both halves: "contact formEmail" gives the type contact and the content
    // formEmail, and is also the name under which the answer is sent.
    const [type, content] = id.split(' ') as ['contact' | 'company', string]
    return { _id: id, required: false, type, content, value: id }
  })
  const { fields: before } = me.get(WebForms, 'orderForm')!
  me.transaction(() => me.change(WebForms, 'orderForm', { fields }))
  // The second round differs from the first in case alone. The dotted İ matters: plain toLowerCase
  // turns it into i with a combining dot, which does not equal i. The third has another address
  // but names the same company.
  for (const [address, company] of [
    ['ilk@poct.example', 'Lalə İstixana'],
    ['İlk@Poct.example', 'LALƏ İSTİXANA'],
    ['basqa@poct.example', 'Lalə İstixana'],
  ] as const)
    await answer('orderForm', { 'contact name': 'İlkin', 'contact formEmail': address, 'company name': company })
  // Put back before anything is expected, so that a failure below does not leave later tests with
  // these questions.
  me.transaction(() => me.change(WebForms, 'orderForm', { fields: before }))
  // The reverse of the order of sending: the stranger was last.
  const [stranger, again, first] = dealsOf('orderForm')
  expect([again!.contacts, again!.company]).toEqual([first!.contacts, first!.company])
  expect(me.get(Contacts, first!.contacts!)?.company).toBe(first!.company)
  // Naming a company is not enough to be joined to it; the stranger's deal must not point at the
  // first one's.
  expect([stranger!.contacts, stranger!.company]).not.toContain(first!.company)
  expect(stranger!.contacts).not.toBe(first!.contacts)
})

test('a known company keeps its people when a stranger names it', async () => {
  const fields = (['company', 'contact'] as const).flatMap(type =>
    ['name', 'mobile'].map(content => ({ _id: `${type} ${content}`, required: false, type, content, value: content })),
  )
  const { fields: before } = me.get(WebForms, 'orderForm')!
  me.transaction(() => me.change(WebForms, 'orderForm', { fields }))
  const company = me.find(ClientCompanies).find(({ phones }) => phones.length > 0)!
  // The company's name is left out, so its number alone has to find it.
  const given = {
    'company mobile': company.phones[0]!.number,
    'contact name': 'Yad',
    'contact mobile': '050 987 65 60',
  }
  await answer('orderForm', given)
  me.transaction(() => me.change(WebForms, 'orderForm', { fields: before }))
  const [deal] = dealsOf('orderForm')
  expect([deal!.company, me.get(Contacts, deal!.contacts!)?.contactname]).toEqual([company._id, 'Yad'])
  expect(me.get(ClientCompanies, company._id)).toEqual(company)
})

test('what somebody sends again from one page changes no record: other words are another answer', async () => {
  const mark = markIn((await open('orderForm')).body)
  const names = () => dealsOf('orderForm').map(({ leadname }) => leadname)
  const before = names().length
  await answer('orderForm', { name: 'Birinci', mobile: '050 987 65 50' }, mark)
  await answer('orderForm', { name: 'İkinci', mobile: '050 987 65 51' }, mark)
  // A browser that opens its pages again may send the first one days later.
  for (const { _id } of me.find(SentForms)) me.transaction(() => me.remove(SentForms, _id))
  // The record of sent forms is gone by now, so the repeat has to be recognised without it. Two
  // deals were added before, and a third would break the count.
  const { statusCode } = await answer('orderForm', { name: 'Birinci', mobile: '050 987 65 50' }, mark)
  expect([statusCode, names().length]).toEqual([200, before + 2])
  expect(names().sort()).toEqual(expect.arrayContaining(['Topdan: Birinci', 'Topdan: İkinci']))
})

test('what is wrong stands under its question, and what was typed stays', async () => {
  // The name tries to close its attribute and open a script. The number is too short, which is
  // what brings the page back with 422.
  const { statusCode, body } = await answer('siteForm', { name: '"><script>', mobile: '050 123', message: 'Salam' })
  expect(statusCode).toBe(422)
  expect(body).toContain('Telefon nömrəsini yoxlayın')
  expect(body).toContain('value="&quot;&gt;&lt;script&gt;"')
  expect(body).toMatch(/<textarea[^>]*>Salam</)
})

test('nobody is refused because the company has changed its stages and people', async () => {
  me.transaction(() => {
    const { lines, ...sales } = me.get(Pipelines, 'sales')!
    me.change(Pipelines, 'sales', {
      ...sales,
      lines: lines.map(line => ({ ...line, archive: line._id === 'newRequest' })),
    })
    me.change(WebForms, 'siteForm', { respon: 'gone', source: 'gone', groupId: 'gone', tagIds: ['gone'] })
  })
  // This question fills a custom field that is deleted right after, so its answer has no place
  // left on the contact and must end up in the note.
  const city = { _id: 'city', type: 'contact', content: 'contactCity', value: 'Şəhəriniz', required: false }
  callAs('demo', 'edit.webForm', { fields: [...me.get(WebForms, 'siteForm')!.fields, city] }, 'siteForm')
  await callAs('demo', 'delete_user_custom_field', 'contactCity', 'contact')
  const withoutTea = { name: 'Maraqları', options: [], removed: ['teaInterest'] }
  callAs('demo', 'editCustomField', 'contact', 'contactInterests', withoutTea, { group_data: [], groups_id: [] })
  // One option never existed and the other was removed after the page could have been opened: the
  // first is dropped, the second kept.
  const given = { name: 'Nigar', mobile: '050 987 65 40', interests: ['gone', 'teaInterest'], city: 'Quba' }
  expect((await answer('siteForm', given)).statusCode).toBe(200)
  expect(me.get(Contacts, dealsOf('siteForm')[0]!.contacts!)?.customFields).toMatchObject({
    checkbox: [{ ids: ['teaInterest'] }],
  })
  expect(notesOf('lead_id', dealsOf('siteForm')[0]!._id)).toEqual(['Şəhəriniz: Quba'])
  expect(dealsOf('siteForm')[0]).toMatchObject({
    leadname: 'Nigar',
    line: 'meeting',
    responsibleUser: 'demoUserdemo',
    groupId: 'none',
    tagIds: [],
  })
  // Now not even a fallback stage is open, and the answer must still be stored.
  me.transaction(() => {
    for (const { _id } of me.find(Pipelines)) me.change(Pipelines, _id, { archive: true })
  })
  expect((await answer('siteForm', { ...given, name: 'Nərgiz' })).statusCode).toBe(200)
  expect(dealsOf('siteForm').map(({ leadname }) => leadname)).toContain('Nərgiz')
})

test('answers reach somebody who works here, whoever has left, and a company without a stage gets one', async () => {
  const deactivate = (...names: string[]) =>
    me.transaction(() => {
      for (const user of me.colleagues().filter(({ username }) => names.includes(username)))
        me.change(Users, user._id, { profile: { ...user.profile, isActive: false } })
    })
  const given = { name: 'Könül', mobile: '050 987 65 30' }
  // The deal is found by its name, so each call needs a name not used before on this form.
  const takes = async (name: string) => {
    expect((await answer('siteForm', { ...given, name })).statusCode).toBe(200)
    return dealsOf('siteForm').find(({ leadname }) => leadname === name)!
  }
  me.transaction(() => {
    // Sets up the order of fallback: the responsible seller first, then the author, then somebody
    // else who is still active.
    me.change(WebForms, 'siteForm', { respon: 'demoUserseller', author: 'demoUsermanager' })
    for (const { _id } of me.find(Pipelines)) me.remove(Pipelines, _id)
  })
  deactivate('seller')
  const first = await takes('Könül')
  const [pipeline, ...others] = me.find(Pipelines)
  expect([pipeline?.lines, others]).toEqual([[expect.objectContaining({ _id: first.line, name: 'Yeni müraciət' })], []])
  expect(first.responsibleUser).toBe('demoUsermanager')
  deactivate('manager')
  const second = await takes('Lamiyə')
  // The stage made for the first answer is used again instead of a second pipeline being made.
  expect([second.line, second.responsibleUser]).toEqual([first.line, 'demoUserdemo'])
  expect(me.lookUp(Notifications, 'main_link', second._id).map(({ userId }) => userId)).toContain('demoUserdemo')
})

test('only a form that is there and switched on is shown, on any site, and counts who saw it', async () => {
  const seen = () => me.get(WebForms, 'orderForm')!.seenBy
  // Writes out the views noted by earlier tests, which would otherwise be added to the two counted
  // here.
  writeViews(backend)
  const before = seen()
  const { headers, body } = await open('orderForm')
  expect(headers['content-security-policy']).not.toContain('frame-ancestors')
  expect(body).toContain('<h1>Topdan sifariş</h1>')
  expect((await open('orderForm?embeded=1')).body).toContain('<h1 class="heard">Topdan sifariş</h1>')
  writeViews(backend)
  expect(seen()).toBe(before + 2)
  expect((await open('fairForm')).body).toContain('Bu forma aktiv deyil.')
  expect((await open('none')).statusCode).toBe(404)
})

test('long words of a customer arrive whole, and nobody holds others up with ever more of them', async () => {
  // Each piece is 5 signs, so 20,000 in all, but 14 once encoded: about 56,000 on the way. That is
  // over the usual 20,000, so one such answer counts as three.
  const message = 'Çay\r\n'.repeat(4_000)
  const given = { name: 'Uzun', mobile: '050 987 65 42', message }
  expect((await answer('siteForm', given)).statusCode).toBe(200)
  expect(notesOf('lead_id', dealsOf('siteForm').find(({ leadname }) => leadname === 'Uzun')!._id)).toEqual([
    message.trim(),
  ])
  const states = []
  // Name and number are missing, so the first gets 422. Long answers are counted before they are
  // read, even wrong ones: at three each, ten use up 30.
  for (let number = 0; number < 15; number++) states.push((await answer('siteForm', { message })).statusCode)
  expect([states[0], states.at(-1)]).toEqual([422, 429])
})

test('an answer needs a page of ours, and no machine sends without end', async () => {
  const given = { name: 'Robot', mobile: '050 987 65 41' }
  // The signature does not fit the id, which is refused before the answer is counted.
  expect((await answer('orderForm', given, 'demoDeal1.guessed')).statusCode).toBe(422)
  const answers = []
  // Each round opens its own page, so these are separate answers, one more than the 30 an address
  // may send.
  for (let number = 0; number < 31; number++) answers.push((await answer('orderForm', given)).statusCode)
  expect(answers.at(-1)).toBe(429)
})
