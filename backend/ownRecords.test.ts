/*
 * Has a manager add one record of each kind in the table of forms for the group sellers, and
 * checks that he can still open it. The forms are keyed by the name of the kind, which leads from
 * the method that adds a record to the table where it lands. A last check compares the forms with
 * the guarded kinds, so that a new one cannot be forgotten.
 */
import type { Document } from 'live/selector'
import { defaultCurrencyId } from 'model/platform/codes'
import { expect, test } from 'vitest'
import { allKinds } from './platform/kinds'
import { openDemo } from './testing'

const { callAs, personOf } = await openDemo()

const date = new Date()
const place = { contactPerson: {}, settings: {}, legalRequisite: {}, bankRequisite: {} }
const sold = { budget: 1, currency: defaultCurrencyId }
const customer = { contactCategory: 'supplier', contactSource: 'exhibition' }
const money = { name: 'Taksi', amount: 1, currency: defaultCurrencyId, date }

/** How the records of each kind that groups keep to themselves are added, and with which fields. */
const forms: Record<string, [method: string, fields: object, ...more: unknown[]]> = {
  branches: ['add.branch', { ...place, name: 'Bakı' }],
  companies: ['addCompanies', { ...customer, companyname: 'Çay evi' }],
  contact: ['addContact', { ...customer, contactname: 'Aysel' }],
  expense: ['addExpense', { ...money, category: 'travel' }],
  filters: ['add.filter', { name: 'Satış', type: 'contact' }],
  income: ['addIncome', money],
  leads: ['addLead', { ...sold, leadname: 'Çay', contactSource: 'exhibition', line: 'enquiry' }],
  legalEntity: ['add.legalEntity', { ...place, companyName: 'Çay evi' }],
  products: ['addProduct', { name: 'Çay' }],
  projects: ['addProject', { ...sold, projectname: 'Çay evi', line: 'planning' }],
  report: ['addReport', { title: 'Sərgi', startDate: date, endDate: date }, [], []],
  stores: ['add.store', { ...place, name: 'Anbar' }],
  suppliers: ['add.supplier', { ...place, name: 'Çay evi' }],
}

test('whatever somebody adds for another group, he can open', async () => {
  const manager = personOf('manager')
  for (const [name, [method, fields, ...more]] of Object.entries(forms)) {
    // The id comes from the kind, such as "for others: stores", so the record can be found again
    // without the answer of the call. With nobody responsible, the manager cannot owe his view to
    // that field.
    const theirs = { _id: `for others: ${name}`, groupId: 'sellers', responsibleUser: 'none' }
    // Spread last, these fields win over any of the same name in the form.
    await callAs('manager', method, { ...fields, ...theirs }, ...more)
    const kind = allKinds.find(kind => kind.name === name)!
    // First the stored group is checked: had the method put the record elsewhere, opening it would
    // prove nothing about other groups.
    expect(manager.table<Document>(kind).get(theirs._id), method).toMatchObject({ groupId: 'sellers' })
    expect(manager.get(kind, theirs._id), `${method} has to store its author.`).toBeDefined()
  }
  // A guarded kind without a form ends up in this list and fails the test until somebody adds one.
  const others = allKinds.filter(({ name, guarded }) => guarded === true && !forms[name]).map(({ name }) => name)
  // Nobody adds what is gone.
  expect(others, 'Say in `forms` how it is added.').toEqual(['former'])
})
