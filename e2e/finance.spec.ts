/*
 * Follows expenses, incomes and reports from the form to the store and back to the lists and
 * totals. Tests put their own records in where sums have to be exact, and otherwise use those of
 * the demo data. Some stop the backend or lose its answers, some move the clock of the page by
 * whole days, and some let two people work on one record. The clock of the test itself stays at
 * the real time, which gives the dates to compare with.
 */
import type { Locator, Page } from '@playwright/test'
import { Files } from 'backend/files/kinds'
import { ExpenseCategories, Expenses, Reports } from 'backend/finance/kinds'
import { Currencies } from 'backend/platform/kinds'
import { ExpenseRecord, FinanceCategoryRecord, ReportRecord } from 'model/finance/finance'
import { displaySimpleDate } from 'model/platform/dates'
import { clean } from 'model/platform/schema'
import { type App, expect, losingAnswers, test, total } from './app'

/**
 * Counted from the current year, so the records are of last year whenever the tests run.
 */
const date = new Date(`${new Date().getFullYear() - 1}-12-20`)
const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
const field = (page: Page, id: string) => page.locator(`#${id}`)
/**
 * Records refer to a currency by id, so its name has to be looked up first. A name that does not
 * exist fails right here.
 */
const currencyNamed = ({ backend }: App, name: string) =>
  backend.store.table(Currencies, '').lookUp('name', name)[0]!._id
const sums = (page: Page) => page.getByRole('list', { name: 'Total' })

/**
 * Fills in what an expense needs before it can be added. The category is chosen by position,
 * passing over the first option, so it does not matter which categories there are.
 */
async function fill(page: Page, name: string, amount: string) {
  await field(page, 'name').fill(name)
  await field(page, 'amount').fill(amount)
  await field(page, 'category').selectOption({ index: 1 })
}

test('an amount is what was typed, with comma or point, in list and totals; anything else is marked', async ({
  app,
}) => {
  // The totals below are to consist of nothing but what is typed here.
  app.remove(Expenses, app.find(Expenses))
  const page = await app.signIn('demo')
  await page.goto('/expenses/add')
  // What is offered for a name lies over the next fields, until somebody presses there.
  await field(page, 'name').fill('Taksi')
  // Playwright would refuse to press where something else lies on top; force makes it press all
  // the same, as a user does.
  await page.getByText('No such name yet').click({ force: true })
  await expect(page.getByText('No such name yet')).toBeHidden()
  await fill(page, 'Taksi', 'abc')
  await button(page, 'Add').click()
  await expect(field(page, 'amount')).toHaveAttribute('aria-invalid', 'true')
  // Once the field is marked the form has been checked, so an empty store shows that nothing was
  // sent on.
  expect(app.find(Expenses)).toEqual([])

  await field(page, 'amount').fill('11.950')
  // Leaving the field puts the amount into its usual form: the point with three digits behind it
  // is read as a decimal point, and 11.950 becomes 11.95.
  await field(page, 'name').focus()
  await expect(field(page, 'amount')).toHaveValue('11.95')
  // Wherever in a digit it begins, a press that slips a little marks the whole amount.
  for (const x of [12, 14, 16, 18]) {
    await field(page, 'amount').hover({ position: { x, y: 18 } })
    await page.mouse.down()
    // The mouse moves four pixels while pressed, which could mark just a digit or nothing. If the
    // whole amount is marked, typing leaves exactly 200 and no remains of the old one.
    await field(page, 'amount').hover({ position: { x: x + 4, y: 18 } })
    await page.mouse.up()
    await page.keyboard.type('200')
    await expect(field(page, 'amount')).toHaveValue('200')
    // Leaves the field, so that every round begins with a press into a field without the focus.
    await field(page, 'name').focus()
  }

  // A comma before two digits is a decimal comma, one before three digits separates thousands:
  // 12,50 is 12.50 and 1,234 is 1234.
  for (const amount of ['12,50', '12.50', '1,234']) {
    await fill(page, 'Taksi', amount)
    await button(page, 'Add and continue').click()
    // The emptied form shows that the expense was taken. Filling it in earlier could mix two
    // expenses.
    await expect(field(page, 'name')).toHaveValue('')
    await expect(field(page, 'name')).toBeFocused()
  }
  await page.goto('/expenses/all')
  await expect(total(page)).toHaveText('Expenses 3')
  // 12.50 + 12.50 + 1234 = 1259. The list below it begins with the amount typed last.
  await expect(sums(page)).toHaveText('1,259.00 AZN')
  await expect(page.locator('td[data-amount]')).toHaveText(['1,234.00', '12.50', '12.50'])
})

test('a report that is typed whole holds the expense; a word that is none is marked', async ({ app }) => {
  const [report] = app.find(Reports, { title: 'Gəncə sərgisi' })
  const page = await app.signIn('demo')
  await page.goto('/expenses/add')
  await fill(page, 'Taksi', '7')
  const reports = field(page, 'reports_select')
  await reports.fill('No such report')
  await button(page, 'Add').click()
  await expect(page.getByText('Choose one from the list')).toBeVisible()
  // The title is typed and not picked from the list. As it matches a report completely it counts
  // as chosen, and the expense stores that report's id.
  await reports.fill(report!.title)
  await button(page, 'Add').click()
  await expect(page).toHaveURL(/\/expenses\/all$/)
  expect(app.find(Expenses, { name: 'Taksi' }).at(-1)?.report).toEqual([report!._id])
})

test('what is left open overnight is of the new day, but for a date that somebody has typed', async ({ app }) => {
  const page = await app.signIn('demo')
  // Reckons with the real time of the test, which fastForward does not touch. After one night on
  // the page its date has to equal dayIn(1).
  const dayIn = (days: number) => displaySimpleDate(new Date(Date.now() + days * 86_400_000))
  // The clock has to be replaced before the page is opened, so that its timers run on the new one
  // from the start.
  await page.clock.install()
  await page.goto('/report/add')
  await field(page, 'title').fill('Gəncə')
  await field(page, 'startDate').fill('01.01.2026')
  const today = await field(page, 'endDate').inputValue()
  await page.clock.fastForward('24:00:00')
  await expect(field(page, 'endDate')).not.toHaveValue(today)
  // The untouched date has moved on with the night, while the typed start date stays.
  await expect(field(page, 'endDate')).toHaveValue(dayIn(1))
  await expect(field(page, 'startDate')).toHaveValue('01.01.2026')
  await expect(field(page, 'title')).toHaveValue('Gəncə')

  // What waits in a dialog until the next morning is of that day, whether it was closed after the night or before.
  await page.goto('/report/demoReportFair')
  const dialog = page.getByRole('dialog')
  async function open() {
    await button(page, 'Expense').click()
    // Waits until the dialog is ready, since the date is filled in right after.
    await expect(field(page, 'name')).toBeFocused()
  }
  await open()
  await field(page, 'date').fill('01.01.2026')
  // The second night, spent with the dialog open. On reopening, the typed date gives way to the
  // new day, unlike on the page above, where it stays.
  await page.clock.fastForward('24:00:00')
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
  await open()
  await expect(field(page, 'date')).toHaveValue(dayIn(2))
  await field(page, 'date').fill('01.01.2026')
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
  // The third night, this time with the dialog closed before it. The outcome has to be the same,
  // one day later.
  await page.clock.fastForward('24:00:00')
  await open()
  await expect(field(page, 'date')).toHaveValue(dayIn(3))
})

test('what gets lost in the evening is saved in the morning, on the day on which it was sent', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.clock.install()
  await page.goto('/report/add')
  await field(page, 'title').fill('Gəncə')
  // Stopped before the press, so the request cannot arrive until the backend is back.
  await app.stopBackend()
  await page.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(page.getByText(/The connection was lost/)).toBeVisible()
  // The night passes only in the browser. The backend and the test stay on the day of the press.
  await page.clock.fastForward('24:00:00')
  await app.startBackend(page)
  await expect.poll(() => app.find(Reports, { title: 'Gəncə' }).length).toBe(1)
  const [{ startDate } = {}] = app.find(Reports, { title: 'Gəncə' })
  // By its own clock the page is a day ahead. If it took the date when the request finally goes
  // through, the report would begin tomorrow.
  expect(displaySimpleDate(startDate)).toBe(displaySimpleDate(new Date()))
})

test('Escape closes the dialog on top and leaves the one below', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/report/demoReportFair')
  await button(page, 'Expense').click()
  const expense = page.getByRole('dialog', { name: 'Expense', exact: true })
  await field(page, 'name').fill('Taksi')
  for (const entry of ['Category', 'Merchant']) {
    await button(expense, `Add new: ${entry}`).click()
    // The count tells which dialog Escape has closed: two while the small one is open, then one,
    // with the expense below still there.
    await expect(page.getByRole('dialog')).toHaveCount(2)
    await page.keyboard.press('Escape')
    await expect(page.getByRole('dialog')).toHaveCount(1)
    // The focus goes back to the button that opened the dialog, so somebody at the keyboard can go
    // on from there.
    await expect(button(expense, `Add new: ${entry}`)).toBeFocused()
  }
  await page.keyboard.press('Escape')
  await expect(expense).toBeHidden()
})

test('money whose answer got lost is booked once, however often somebody presses', async ({ app }) => {
  const page = await app.signIn('demo')
  const lose = await losingAnswers(page)
  await page.goto('/expenses/add')
  await fill(page, 'Lost taxi', '7')
  lose(true)
  await button(page, 'Add').click()
  // The expense is booked now, though the page does not know it. Stopping the backend before this
  // would leave no booking that could be doubled.
  await expect.poll(() => app.find(Expenses, { name: 'Lost taxi' })).toHaveLength(1)
  await app.stopBackend()
  await expect(page.getByText(/The connection was lost/)).toBeVisible()
  // A second press while the first is still without an answer. It must not count as another
  // expense.
  await button(page, 'Add').click()
  // Answers have to get through again before the backend returns, or the page would go on waiting.
  lose(false)
  await app.startBackend(page)
  await expect(page).toHaveURL(/\/expenses\/all$/)
  // The page has moved on to the list, so both presses are settled when the expenses are counted.
  expect(app.find(Expenses, { name: 'Lost taxi' })).toHaveLength(1)
})

test('a receipt is photographed and seen on the edit page; taken away there, it stays until that is saved', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  await page.goto('/expenses/add')
  await fill(page, 'Dost Otel', '240')
  await page.locator('#image').setInputFiles('backend/demo/files/label.png')
  await expect(page.locator('img#imageHolder')).toBeVisible()
  await button(page, 'Add').click()
  await page.getByRole('link', { name: 'Dost Otel' }).first().click()

  const photo = page.locator('img#imageHolder')
  await expect(photo).toBeVisible()
  // Name and type say PNG but the content is none, so it takes a look at the content to refuse it.
  await page.locator('#image').setInputFiles({ name: 'fake.png', mimeType: 'image/png', buffer: Buffer.from('none') })
  await expect(page.getByText('Only PNG and JPG pictures are allowed')).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByText('Expense updated')).toBeVisible()
  // The refused picture has not pushed out the receipt, which outlasts the saving.
  expect(app.find(Files, { collection: 'expense_images', name: 'label.png' })).toHaveLength(1)
  await button(page, 'Delete: Photo of the receipt').click()
  await expect(photo).toBeHidden()
  // An alert may have a button of that name too.
  await button(page.locator('main'), 'Close').click()
  // The page is left without saving, so the photo that was taken away is there again when the
  // expense is reopened.
  await button(page, 'Leave').click()
  await page.getByRole('link', { name: 'Dost Otel' }).first().click()
  await expect(photo).toBeVisible()

  await button(page, 'Delete: Photo of the receipt').click()
  await button(page, 'Save').click()
  // Saving removes the file itself, not just the expense's reference to it.
  await expect.poll(() => app.find(Files, { collection: 'expense_images', name: 'label.png' })).toEqual([])
})

test('a report of last year shows its rows and what it comes to; what is taken out of it stays elsewhere', async ({
  app,
}) => {
  const azn = currencyNamed(app, 'AZN')
  const advances = [{ value: 60, currency: azn }]
  const report = (_id: string) => clean(ReportRecord, { _id, title: _id, advances, startDate: date, endDate: date })
  const spent = { name: 'Otel', amount: 100, currency: azn, date, category: 'travel' }
  app.put(Reports, report('Fair'), report('December'))
  // The expense belongs to two reports, so that taking it out of one can be seen to leave the
  // other alone.
  app.put(Expenses, clean(ExpenseRecord, { ...spent, _id: 'hotel', report: ['Fair', 'December'] }))
  const page = await app.signIn('demo')
  await page.goto('/report/Fair')

  await button(page, 'Income').click()
  const dialog = page.getByRole('dialog')
  await dialog.locator('#name').fill('Refund')
  await dialog.locator('#amount').fill('30')
  await button(dialog, 'Add').click()
  await expect(dialog).toBeHidden()
  const balance = page.getByLabel('AZN', { exact: true })
  // Spent 100, received 30 and given 60 in advance: 100 - 30 - 60 = 10 are still to be paid out.
  await expect(balance).toHaveText('To be paid out10.00 AZNTotal expense100.00Total income30.00Total advance60.00')

  await page.locator('#hotel').check()
  await button(page, 'Take out of the report').click()
  // Nothing is deleted here, so the question must not make anybody fear for the expense.
  await expect(page.getByRole('dialog')).not.toContainText(/delete/i)
  await page.locator('#removeExpenses').click()
  await expect(page.getByText('1 expense taken out of the report')).toBeVisible()
  // Without the expense the 30 received and the 60 advanced remain, which makes 90 left over.
  await expect(balance).toContainText('Left over90.00 AZN')
  expect(app.find(Expenses, { _id: 'hotel' })[0]?.report).toEqual(['December'])
})

test('two people change different fields of one expense: both changes stay, and both see them', async ({ app }) => {
  const [expense] = app.find(Expenses)
  const path = `/expenses/edit/${expense!._id}`
  const [page, colleague] = [await app.signIn('demo'), await app.signIn('manager')]
  await page.goto(path)
  await colleague.goto(path)
  await field(page, 'amount').fill('77,70')
  await field(colleague, 'name').fill('Airport taxi')
  // The second to save still has the amount from before the first one's change. It must not be
  // written back, so only the field that was changed may count.
  for (const each of [page, colleague]) {
    await button(each, 'Save').click()
    await expect(each.getByText('Expense updated')).toBeVisible()
  }
  // Neither page is reloaded: each form takes over the other's change by itself.
  await expect(field(colleague, 'amount')).toHaveValue('77.70')
  await expect(field(page, 'name')).toHaveValue('Airport taxi')
  expect(app.find(Expenses, { _id: expense!._id })).toMatchObject([{ name: 'Airport taxi', amount: 77.7 }])
})

test('what a colleague deletes while it is chosen is named and marked, and makes room for something else', async ({
  app,
}) => {
  const fair = clean(ReportRecord, { _id: 'fair', title: 'Fair', startDate: date, endDate: date })
  const tips = clean(FinanceCategoryRecord, { _id: 'tips', name: 'Tips' })
  app.put(Reports, fair)
  app.put(ExpenseCategories, tips)
  const page = await app.signIn('demo')
  await page.goto('/expenses/add')
  await fill(page, 'Taxi', '7')
  await field(page, 'category').selectOption('Tips')
  await field(page, 'reports_select').click()
  await page.locator('[data-combobox-option]', { hasText: 'Fair' }).click()
  // Both are removed after they were chosen, so the open form holds two choices that are no longer
  // in the store.
  app.remove(Reports, [fair])
  app.remove(ExpenseCategories, [tips])

  await expect(page.getByText('This choice no longer exists')).toHaveCount(2)
  // The name stays readable, so the user knows what has to be replaced.
  await expect(field(page, 'category').locator('option:checked')).toHaveText('Tips')
  await field(page, 'category').selectOption({ index: 2 })
  // In the report field, which holds several entries, Backspace takes the missing one out. The
  // category is replaced by another option instead.
  await field(page, 'reports_select').press('Backspace')
  await expect(page.getByText('This choice no longer exists')).toHaveCount(0)
  await button(page, 'Add').click()
  await expect(page).toHaveURL(/\/expenses\/all$/)
})

test('two people change the advances of one report, and both changes stay', async ({ app }) => {
  const azn = currencyNamed(app, 'AZN')
  const advances = [{ value: 60, currency: azn }]
  app.put(Reports, clean(ReportRecord, { _id: 'Fair', title: 'Fair', advances, startDate: date, endDate: date }))
  const [page, colleague] = [await app.signIn('demo'), await app.signIn('manager')]
  const amounts = (within: Page) => within.getByRole('textbox', { name: 'Advance' })
  for (const each of [page, colleague]) await each.goto('/report/edit/Fair')
  await amounts(page).fill('100')
  // One person changes the amount that is there while the other adds a second one, so both touch
  // the same list of advances.
  await button(colleague, 'Add one more').click()
  await amounts(colleague).last().fill('7,50')
  for (const each of [page, colleague]) {
    await button(each, 'Save').click()
    await expect(each.getByText('Report updated')).toBeVisible()
  }
  // The list is merged entry by entry. If the later one replaced it whole, the 100 would be back
  // at 60.
  expect(app.find(Reports, { _id: 'Fair' })[0]?.advances?.map(({ value }) => value)).toEqual([100, 7.5])
})

test('on a phone, totals in every currency stand under the title', async ({ app }) => {
  const [first, second] = app.find(Expenses)
  app.remove(Expenses, app.find(Expenses))
  // Two records are put back with amounts in different currencies, so there have to be two totals
  // and no common sum.
  app.put(Expenses, { ...first!, amount: 1200.5 }, { ...second!, amount: 40, currency: currencyNamed(app, 'USD') })
  // In Azerbaijani the point separates thousands and the comma decimals, so 1200.5 is shown as
  // 1.200,50.
  const page = await app.signIn('demo', { width: 390, height: 844, language: 'az' })
  await page.goto('/expenses/all')
  await expect(page.getByText('1.200,50 AZN').first()).toBeVisible()
  await expect(page.getByText('40,00 USD').first()).toBeVisible()
})
