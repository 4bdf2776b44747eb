/*
 * Checks that the statistics pages count correctly and that tabs, chart, table and list agree.
 * Tests cut the demo data down to a few records with known amounts, so that each total can be
 * worked out by hand. They then move through the pages by address, by choices and by reload. Table
 * rows are compared as text without gaps between the cells, so a count and an amount stand side by
 * side in the expected strings.
 */
import type { Page } from '@playwright/test'
import { Deals } from 'backend/deals/kinds'
import { Expenses, Incomes } from 'backend/finance/kinds'
import { Currencies, Users } from 'backend/platform/kinds'
import { Pipelines } from 'backend/staged/kinds'
import { showDate } from 'model/platform/dates'
import { type App, expect, pager, rows, test, total } from './app'

/**
 * The name must match exactly, as "Successful" is also a part of "Unsuccessful".
 */
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })
const view = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/** The places of the chart, as somebody finds them who comes by keyboard. */
const chart = (page: Page) => page.locator('#chart').getByRole('slider')
/**
 * The table follows the chart as a sibling, so it is looked for beside #chart and not inside.
 */
const line = (page: Page, name: string) => page.locator('#chart ~ *').getByRole('row', { name })

const today = () => new Date()
/**
 * Fails at once when no currency has this name, instead of storing records without one.
 */
const currencyNamed = ({ backend }: App, name: string) =>
  backend.store.table(Currencies, '').lookUp('name', name)[0]!._id

/** Three deals are all that there is, two of them won today. */
function foundDeals(app: App) {
  const [deal, ...others] = app.find(Deals)
  // Together with the first deal, two of the others stay; the rest are removed.
  app.remove(Deals, others.slice(2))
  const common = { createdAt: today(), endDay: today(), currency: currencyNamed(app, 'AZN') }
  const [first, second, third] = [deal!, ...others].map(record => ({ ...record, ...common }))
  const seller = { status: true, responsibleUser: 'demoUserseller' }
  // Won deals come to 100.10 + 200.20 = 300.30, and the open one brings all to 305.30. The tests
  // below rely on these sums.
  app.put(
    Deals,
    { ...first!, ...seller, leadname: 'Tea', budget: 100.1 },
    { ...second!, ...seller, leadname: 'Coffee', budget: 200.2 },
    { ...third!, status: null, endDay: undefined, leadname: 'Sugar', budget: 5, responsibleUser: 'demoUsermurad' },
  )
  // Tests that change a single deal afterwards need its id.
  return { tea: first!._id }
}

test('a figure, its chart and the list behind it say the same, and follow what happens', async ({ app }) => {
  const { tea } = foundDeals(app)
  // Whatever people are called is text.
  const [seller] = app.find(Users, { username: 'seller' })
  // Were the name put in as markup, the tags would be missing from the chart and the search for
  // this text would fail.
  const lastname = '<u>Bayramova</u>'
  app.put(Users, { ...seller!, profile: { ...seller!.profile, lastname } })
  const page = await app.signIn('demo')
  await page.goto('/statistic/contract')
  await expect(total(page)).toHaveText('Deals 3')
  await page.locator('#options').selectOption('by_users')
  // Reads as "All", 3 deals, 305.30.
  await expect(line(page, 'All')).toHaveText('All3305.30')
  await tab(page, 'Successful').click()
  await expect(total(page)).toHaveText('Deals 2')
  await expect(line(page, 'All')).toHaveText('All2300.30')

  await page.locator('#dataTypes').selectOption('budget')
  await chart(page).focus()
  await page.keyboard.press('Home')
  const day = showDate(today(), 'D MMM')
  // Home goes to the first of the month, and each press moves one day on. On the 14th, parseInt
  // takes 14 from the label and 13 presses follow.
  for (let step = 1; step < Number.parseInt(day, 10); step++) await page.keyboard.press('ArrowRight')
  await expect(chart(page)).toHaveAttribute('aria-valuetext', new RegExp(`^${day}: .* 300.30 · 2$`))

  await expect(page.locator('#chart').getByText(lastname)).toBeVisible()

  await view(page, 'List').click()
  await expect(rows(page)).toHaveCount(2)
  await expect(rows(page).filter({ hasText: 'Tea' })).toContainText('100.10 AZN')
  // The list behind a figure is there to be read, with nothing to tick.
  await expect(page.getByRole('checkbox')).toHaveCount(0)

  // Opening a won deal again must take it out of the list and the total while the page stays open.
  app.put(Deals, { ...app.find(Deals, { _id: tea })[0]!, status: null, endDay: undefined })
  await expect(rows(page)).toHaveCount(1)
  await expect(total(page)).toHaveText('Deals 1')
})

test('what is chosen stands in the address: a reload and a link of a dashboard show the same', async ({ app }) => {
  foundDeals(app)
  const page = await app.signIn('demo')
  // Tab and person come from the address alone; both won deals belong to this seller.
  await page.goto('/statistic/contract?path=2&user=demoUserseller')
  await expect(tab(page, 'Successful')).toHaveAttribute('aria-selected', 'true')
  await expect(rows(page)).toHaveCount(2)

  await page.locator('#users').selectOption('')
  await view(page, 'Chart').click()
  await tab(page, 'Unsuccessful').click()
  await expect(page.getByText('Nothing to show yet')).toBeVisible()
  await tab(page, 'Added').click()
  await page.locator('#options').selectOption('by_users')
  await page.locator('#search-daterangeStart').fill('01.01.2020')
  await expect(total(page)).toHaveText('Deals 3')
  // The address has to hold the date before the reload, or there would be nothing to restore it
  // from.
  await expect(page).toHaveURL(/01\.01\.2020/)
  await page.reload()
  await expect(page.locator('#options')).toHaveValue('by_users')
  await expect(page.locator('#search-daterangeStart')).toHaveValue('01.01.2020')
  await expect(line(page, 'All')).toHaveText('All3305.30')

  // A name takes its line out of the chart, never out of the total.
  const murad = page.getByRole('button', { name: 'Murad Orucov' })
  await murad.click()
  await expect(murad).toHaveAttribute('aria-pressed', 'false')
  // The hidden person has one deal of 5.00, and the total still includes it.
  await expect(line(page, 'All')).toHaveText('All3305.30')
  await expect(chart(page)).not.toHaveAttribute('aria-valuetext', /Murad/)
})

test('parts of a whole: sources and stages have each its share, and their list has as many rows', async ({ app }) => {
  const { tea } = foundDeals(app)
  // One deal gets a source and passes to the user who signs in, so that it can be told from the
  // other two.
  app.put(Deals, { ...app.find(Deals, { _id: tea })[0]!, contactSource: 'fb', responsibleUser: 'demoUserdemo' })
  const page = await app.signIn('demo')
  await page.goto('/statistic/sources?path=2&main=true')
  // At first only the deal of the signed-in user is listed; with the choice of person cleared, all
  // three are.
  await expect(rows(page)).toHaveCount(1)
  await page.locator('#setUser').selectOption('')
  await expect(rows(page)).toHaveCount(3)
  await view(page, 'Chart').click()
  // Reads as "Facebook", 1 deal, 33%: one of three, rounded.
  await expect(line(page, 'Facebook')).toHaveText('Facebook133%')
  await expect(page.getByRole('img', { name: /^Contact sources, Deal, .*: 3$/ })).toBeVisible()

  await page.goto('/statistic/funnel?path=2')
  const stages = page.locator('#chart').getByRole('listitem')
  // The closing line sums up the two won deals: 2 and 300.30 AZN.
  await expect(stages.last()).toHaveText('All2300.30 AZN')
  const { pipe, line: stage } = app.find(Deals, { _id: tea })[0]!
  await page.locator('#pipelines').selectOption(pipe!)
  // The deal keeps the pipeline and stage of the demo record it was made from, so the name of the
  // stage is looked up and not written down here.
  const name = app.find(Pipelines, { _id: pipe! })[0]!.lines.find(({ _id }) => _id === stage)!.name
  await expect(stages.filter({ hasText: name })).toContainText('100.10 AZN')
})

test('the figures of one person: another section keeps him, another person keeps section and tab', async ({ app }) => {
  foundDeals(app)
  const page = await app.signIn('demo')
  await page.goto('/statistic/employees?user=demoUserseller')
  await page.locator('#choose_section').selectOption({ label: 'Deals' })
  await tab(page, 'Successful').click()
  await expect(line(page, 'All')).toHaveText('All2300.30')
  // With one person chosen there is nobody to divide the figures by.
  await expect(page.locator('#options')).not.toContainText('By responsible user')
  await page.locator('#choose_user').selectOption('demoUsermurad')
  // This person has no won deal. The empty page shows that the section and the Successful tab were
  // kept.
  await expect(page.getByText('Nothing to show yet')).toBeVisible()
  await tab(page, 'Open').click()
  // Reads as 1 deal and 5.00, not as 15.00.
  await expect(line(page, 'All')).toHaveText('All15.00')
  await page.reload()
  await expect(line(page, 'All')).toHaveText('All15.00')
})

test('incomes beside expenses: two lines, or two rings with their totals', async ({ app }) => {
  // One income and two expenses are taken as patterns before everything is removed, and are then
  // stored again with known amounts.
  const [income] = app.find(Incomes)
  const [expense, other] = app.find(Expenses)
  app.remove(Incomes, app.find(Incomes))
  app.remove(Expenses, app.find(Expenses))
  const common = { date: today(), currency: currencyNamed(app, 'AZN') }
  app.put(Incomes, { ...income!, ...common, amount: 70.1 })
  app.put(
    Expenses,
    { ...expense!, ...common, amount: 20.2 },
    { ...other!, ...common, amount: 0.1, category: undefined },
  )
  const page = await app.signIn('demo')
  await page.goto('/statistic/inc-exp?dataType=budget')
  await expect(total(page)).toHaveText('Income 1')
  await tab(page, 'Incomes and expenses').click()
  // Two expenses, 20.20 + 0.10 = 20.30.
  await expect(line(page, 'Expense')).toHaveText('Expense220.30')
  await page.locator('#options').selectOption('by_category')
  await expect(page.getByText('Total income: 70.10 AZN')).toBeVisible()
  await expect(page.getByText('Total expense: 20.30 AZN')).toBeVisible()
  // Reads as 1 expense, 0.10 and 0%: 0.10 of 20.30 is about 0.5%, just below one half, and is
  // rounded down.
  await expect(page.getByRole('row', { name: 'Without category' })).toHaveText('Without category10.100%')
})

test('calls: how many, how long and how long on average; missed ones have no length', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/statistic/calls')
  await page.locator('#options1').selectOption('call_duration')
  await expect(chart(page)).toHaveAttribute('aria-valuetext', /: Call duration \d\d:\d\d:\d\d$/)
  await tab(page, 'Missed').click()
  // Missed calls have no duration, so the chart falls back to counting them.
  await expect(chart(page)).toHaveAttribute('aria-valuetext', /: Call count \d+$/)
  await tab(page, 'All').click()
  // The fallback stays: returning to all calls does not bring the duration back.
  await expect(page.locator('#options1')).toHaveValue('call_count')
})

test('whoever opens a record from the second page of a list comes back to that page', async ({ app }) => {
  const page = await app.signIn('demo')
  // The long interval lets the list run to a second page.
  await page.goto('/statistic/contract?path=0&dateInterval=01.01.2020 - 31.12.2099')
  // Looked up anew at each use, so it means the first deal of whichever page is shown.
  const deal = rows(page).first().locator('a[href^="/lead/"]').first()
  const turned = pager(page).locator('[aria-current]')
  await pager(page).getByRole('button', { name: '2', exact: true }).click()
  // The name may be read only after the page has turned, or it would be that of a deal on the
  // first page.
  await expect(turned).toHaveText('2')
  const name = await deal.innerText()
  await deal.click()
  await expect(total(page)).toContainText(name)
  await page.goBack()
  await expect(turned).toHaveText('2')
  await expect(deal).toHaveText(name)
})
