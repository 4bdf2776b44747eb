/*
 * Tests web forms through the calls and lists that clients use: their figures, edits by two people
 * at once, the rules for questions, and how forms are added. The tests share one demo company and
 * run in order, so later ones find the forms as earlier ones left them. `root` reads and changes
 * records directly where a test needs a state that no call here brings about.
 */
import { Deals } from 'backend/deals/kinds'
import { Tags } from 'backend/record/kinds'
import { Pipelines } from 'backend/staged/kinds'
import { openDemo } from 'backend/testing'
import type { WebFormRow } from 'model/integrations/webFormMethods'
import { expect, test } from 'vitest'
import { WebForms } from './kinds'

const { callAs, personOf, publishTo } = await openDemo()
const root = personOf('demo')
const rowOf = (id: string, username = 'demo') =>
  (publishTo(username, 'webForms').webforms as WebFormRow[]).find(({ _id }) => _id === id)
const question = { _id: 'name', required: true, type: 'contact', content: 'name', value: 'Ad' }

test('the figures of a form follow its deals, also those that the person does not see, and begin anew', async () => {
  const deals = root.lookUp(Deals, 'webform', 'siteForm')
  const count = (status: boolean | null) => deals.filter(deal => deal.status === status).length
  const brought = {
    leadsCount: deals.length,
    openLeads: count(null),
    successfulLeads: count(true),
    failedLeads: count(false),
  }
  expect(rowOf('siteForm')).toMatchObject(brought)
  const open = deals.find(({ status }) => status === null)!
  // The deal is won and also moved to another group with nobody responsible. The manager's row
  // must still count it, because `formRows` totals the deals of the whole company: one fewer open,
  // one more successful, the same sum.
  root.transaction(() => root.change(Deals, open._id, { status: true, groupId: 'sellers', responsibleUser: 'none' }))
  expect(rowOf('siteForm', 'manager')).toMatchObject({
    leadsCount: deals.length,
    openLeads: brought.openLeads - 1,
    successfulLeads: brought.successfulLeads + 1,
  })

  await callAs('demo', 'resetWebFormStatistica', 'siteForm')
  expect(rowOf('siteForm')).toMatchObject({ leadsCount: 0, seenBy: 0 })
  // Only the counting begins anew: `countedFrom` leaves out the older deals, which themselves
  // stay.
  expect(root.lookUp(Deals, 'webform', 'siteForm')).toHaveLength(deals.length)
})

test('two people edit and switch one form; what one of them did not touch stays', async () => {
  const before = root.get(WebForms, 'orderForm')
  await callAs('demo', 'edit.webForm', { prefix: 'Sayt:' }, 'orderForm')
  await callAs('manager', 'edit.webForm', { tagIds: ['#Topdan'], fields: [question] }, 'orderForm')
  // Both saw the form active, so each call sets `active` to false. A plain toggle would have
  // switched it on again with the second call.
  for (const username of ['demo', 'manager']) await callAs(username, 'changeStatus.webForm', 'orderForm', 'active')
  const [tag] = root.find(Tags, { name: 'Topdan' })
  expect(root.get(WebForms, 'orderForm')).toEqual({
    ...before,
    prefix: 'Sayt:',
    tagIds: [tag!._id],
    fields: [question],
    active: false,
    updatedAt: expect.any(Date),
  })
})

test('two people change the questions of one form: each keeps his own, and none is asked twice', async () => {
  const one = (content: string, value: string, _id = content) => ({ ...question, _id, content, value })
  const [name, mobile] = [one('name', 'Ad'), one('mobile', 'Nömrə')]
  await callAs('demo', 'edit.webForm', { fields: [name, mobile] }, 'siteForm')
  // Both edits below pass this as what was open on the screen, as if both people had opened the
  // form before either of them saved.
  const seen = { fields: [name, mobile], tagIds: root.get(WebForms, 'siteForm')!.tagIds }
  const edit = (fields: object[], tags: string[]) =>
    callAs('demo', 'edit.webForm', { fields, tagIds: [...seen.tagIds, ...tags] }, 'siteForm', seen)
  await edit([name, { ...mobile, value: 'Telefon' }, one('note', 'Mesaj', 'first')], ['#Bir'])
  // The second person leaves the mobile question as he saw it, so "Telefon" from the first edit
  // stays. Both added a note under different ids, but type and content are the same, so the later
  // "Sual" replaces "Mesaj" and four questions remain.
  await edit([one('name', 'Adınız'), mobile, one('formEmail', 'E-poçt'), one('note', 'Sual', 'second')], ['#İki'])
  const { fields, tagIds } = root.get(WebForms, 'siteForm')!
  expect(fields.map(({ value }) => value)).toEqual(['Adınız', 'Telefon', 'E-poçt', 'Sual'])
  expect(tagIds.map(id => root.get(Tags, id)?.name)).toEqual(expect.arrayContaining(['Bir', 'İki']))
})

test('no two questions ask for the same, and none says nothing', () => {
  // Gives back a function, since `toThrow` has to make the call itself.
  const edit = (other: object) => () =>
    callAs('demo', 'edit.webForm', { fields: [question, { ...question, _id: 'other', ...other }] }, 'siteForm')
  expect(edit({})).toThrow()
  expect(edit({ content: 'mobile', value: ' ' })).toThrow()
  // Type and content count together: a name asked for the company is another question than a name
  // asked for the contact.
  expect(edit({ type: 'company' })).not.toThrow()
})

test('no company takes the place of a form on the site of another one, and none makes a form whose deals stand nowhere', () => {
  const form = { _id: 'siteForm', name: 'Yad', fields: [question] }
  const ids = () => (publishTo('neighbour', 'webForms').webforms as WebFormRow[]).map(({ _id }) => _id)
  // The id is a hash of the company and the id that was sent, so the repeated call arrives at the
  // same form and the list shows one.
  for (const _ of ['pressed', 'again, since the answer got lost']) callAs('neighbour', 'add.webForm', form)
  expect(ids()).toEqual([expect.not.stringMatching('siteForm')])

  // Stands last, since without any stage this company can neither add nor edit forms.
  root.transaction(() => {
    for (const { _id } of root.find(Pipelines)) root.change(Pipelines, _id, { lines: [] })
  })
  expect(() => callAs('demo', 'add.webForm', form)).toThrow('board.noPipeline')
})
