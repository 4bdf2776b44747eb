import { demoTenant } from 'backend/demo/people'
import { Expenses } from 'backend/platform/kinds'
import { openDemo } from 'backend/testing'
import { sumsOf } from 'model/finance/money'
import { expect, test } from 'vitest'

const { backend, personOf, publishTo } = await openDemo()
const { database } = backend.store
const table = backend.store.table(Expenses, demoTenant)
const first = table.find().slice(0, 40)

test('totals that are kept while expenses change are those of all that each person finds', () => {
  const change = (place: number) => {
    const expense = first[place % first.length]!
    if (place % 5 === 0) database.remove(table, expense._id)
    else {
      const groupId = ['none', 'sellers', 'managers'][place % 3]!
      const currency = place % 4 ? 'usd' : expense.currency
      database.put(table, { ...expense, amount: place / 10, currency, groupId, responsibleUser: `demoUser${groupId}` })
    }
  }
  // Now and then so many at once that nobody can follow them.
  for (const [round, changes] of [1, 3, 20, 2500, 0, 7].entries()) {
    database.transaction(() => {
      for (let place = 0; place < changes; place++) change(round * 13 + place)
    })
    for (const who of ['demo', 'manager', 'murad'])
      for (const name of ['', 'Taksi']) {
        const found = personOf(who)
          .find(Expenses)
          .filter(expense => expense.name.includes(name))
        const asked = () => publishTo(who, 'expenseCount', { name })
        if (who === 'murad') expect(asked).toThrow()
        else
          expect(asked()).toEqual({ expense_count: [{ _id: 'expense', count: found.length, expenses: sumsOf(found) }] })
      }
  }
})

test('what somebody finds with a filter leaves the total of all as it is', () => {
  const condition = { customField: true, field: 'x', condition: 'included', customFieldType: 'input', queryValue: 'z' }
  const count = (search: object) => publishTo('demo', 'expenseCount', search).expense_count![0]
  expect(count({ filterSearch: true, allConditions: [condition] })).toMatchObject({ count: 0 })
  expect(count({})).toMatchObject({ count: personOf('demo').find(Expenses).length })
})
