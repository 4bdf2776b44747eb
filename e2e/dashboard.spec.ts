/*
 * Playwright runs these scenarios in a real browser against an app whose records the tests change
 * directly. A test first sets up its data with app.find, app.put and app.remove, then signs in and
 * reads the cards, lists and statistics. Many expectations are met without a reload, because a
 * change made in storage or on another page has to reach the open one. Figures are checked as text
 * in which a count and a sum run together, so a wrong number of deals fails just as a wrong amount
 * does.
 */
import type { Page } from '@playwright/test'
import { Deals } from 'backend/deals/kinds'
import { Pipelines } from 'backend/staged/kinds'
import { defaultCurrencyId } from 'model/platform/codes'
import { type App, expect, rows, test, total } from './app'

/**
 * Finds a card by its data-id, not by its place or title. The locator is looked up anew at each
 * use, so it stays valid when cards are moved or the page is left and entered again.
 */
const card = (page: Page, id: string) => page.locator(`.sortableElement[data-id="${id}"]`)

/** Three deals were won today, and nothing else ever happened. */
function foundDeals(app: App) {
  // The first three stored deals are reused and the rest removed, so the sample data must hold at
  // least three. With fewer, deals[index] would be undefined and the new record would lack an _id.
  const deals = app.find(Deals)
  app.remove(Deals, deals.slice(3))
  const common = { status: true, createdAt: new Date(), endDay: new Date(), currency: defaultCurrencyId }
  const won = [
    { leadname: 'Tea', budget: 100.1, responsibleUser: 'demoUserseller' },
    { leadname: 'Coffee', budget: 200.2, responsibleUser: 'demoUserseller' },
    { leadname: 'Sugar', budget: 5, responsibleUser: 'demoUsermurad' },
  ]
  // The order of the spreads matters: the old deal gives the _id and whatever else is not named
  // here, then the common values and the deal's own ones replace the rest. The budgets add up to
  // 100.10 + 200.20 + 5 = 305.30.
  app.put(Deals, ...won.map((deal, index) => ({ ...deals[index]!, ...common, ...deal })))
}

test('a figure leads to its records, and from there one comes back to the same place with the same filter', async ({
  app,
}) => {
  foundDeals(app)
  const page = await app.signIn('demo')
  const won = card(page, 'wonLeadsWidget')
  // The card's text has the count directly before the sum: 3 deals and 305.30 read as 3305.30AZN.
  await expect(won).toContainText('3305.30AZN')
  await page.locator('#responsibleUser').selectOption('demoUserseller')
  // The filter drops Sugar, which belongs to somebody else. Two deals with 100.10 + 200.20 =
  // 300.30 remain, hence 2300.30AZN.
  await expect(won).toContainText('2300.30AZN')
  await won.getByRole('link').click()
  await expect(total(page)).toHaveText('Successfully completed 2')
  await rows(page).getByRole('link', { name: 'Coffee' }).click()
  await expect(total(page)).toContainText('Coffee')

  // This returns from the deal to the list, not yet to the cards. Both the two rows and the chosen
  // person must have survived the visit to the deal.
  await page.goBack()
  await expect(rows(page)).toHaveCount(2)
  await expect(page.locator('#responsibleUser')).toHaveValue('demoUserseller')
  // What happens meanwhile changes figure and list together.
  const [tea] = app.find(Deals, { leadname: 'Tea' })
  // Without status and end day Tea no longer counts as won. The list is still open and is not
  // reloaded before the next check, so the row has to vanish by itself.
  app.put(Deals, { ...tea!, status: null, endDay: undefined })
  await expect(rows(page)).toHaveCount(1)
  await expect(total(page)).toHaveText('Successfully completed 1')
  await page.reload()
  await expect(rows(page)).toHaveCount(1)
  // Back at the cards, only Coffee is left: 1 deal and 200.20 read as 1200.20AZN.
  await page.goBack()
  await expect(won).toContainText('1200.20AZN')
  await expect(page.locator('#responsibleUser')).toHaveValue('demoUserseller')
})

test('an administrator arranges his cards and adds one, by mouse and keyboard, and finds all of it elsewhere', async ({
  app,
}) => {
  foundDeals(app)
  const [deal] = app.find(Deals, { leadname: 'Tea' })
  // Tea alone is moved to this stage, so that the card added further down has exactly one deal to
  // count.
  app.put(Deals, { ...deal!, pipe: 'wholesale', line: 'samples', lineDates: [] })
  const page = await app.signIn('demo')
  // The same user signs in a second time. What is arranged on the first page is checked here,
  // which shows that the order belongs to the user and arrives without a reload.
  const elsewhere = await app.signIn('demo')
  // Reads the ids in document order. evaluateAll takes what is there at that moment and does not
  // wait, which is why the calls below are wrapped in expect.poll.
  const order = (page: Page) =>
    page.locator('.sortableElement').evaluateAll(cards => cards.map(card => (card as HTMLElement).dataset.id))
  const menu = async (entry: string) => {
    await page.getByRole('button', { name: 'Actions' }).click()
    await page.getByRole('menuitem', { name: entry }).click()
  }
  await menu('Arrange cards')
  // Dropping the expense card on the first one puts it in front and shifts the others back by one
  // place.
  await card(page, 'expenseAmount').dragTo(card(page, 'wonLeadsWidget'))
  const first = ['expenseAmount', 'wonLeadsWidget', 'incomeAmount', 'lostLeadsWidget']
  await expect.poll(async () => (await order(elsewhere)).slice(0, 4)).toEqual(first)
  // Pressing a key on the button also focuses it. One step to the right swaps the first two cards.
  await page.getByRole('button', { name: 'Expense: ' }).press('ArrowRight')
  await expect.poll(async () => (await order(elsewhere)).slice(0, 2)).toEqual(['wonLeadsWidget', 'expenseAmount'])
  // This key goes to whatever has the focus, so the button must have kept it while its card moved.
  // The card goes from index 1 to at least 8; a lost card would give -1 and fail as well.
  await page.keyboard.press('ArrowDown')
  await expect.poll(async () => (await order(elsewhere)).indexOf('expenseAmount')).toBeGreaterThan(7)

  await page.getByRole('button', { name: 'Add a card' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('Title').fill('Samples')
  // With a title but no pipeline the dialog must stay open and say what is missing. The title is
  // not typed again afterwards, so it has to be kept too.
  await dialog.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(dialog.getByText('Choose something here')).toBeVisible()
  await dialog.getByLabel('Pipeline').selectOption('Topdan')
  await dialog.getByLabel('Stage').selectOption('Nümunə göndərilib')
  await dialog.getByRole('button', { name: 'Add', exact: true }).click()
  const samples = elsewhere.locator('.sortableElement').filter({ hasText: 'Samples' })
  // One deal, Tea with 100.10, reads as 1100.10AZN.
  await expect(samples).toContainText('1100.10AZN')
  await samples.getByRole('link').click()
  await expect(rows(elsewhere)).toHaveCount(1)
  await elsewhere.getByRole('button', { name: 'Pipeline' }).click()
  await expect(elsewhere.getByRole('region', { name: 'Nümunə göndərilib' }).getByText('Tea')).toBeVisible()

  // A card that is gone leads back to the others.
  await page.getByRole('button', { name: 'Delete: Samples' }).click()
  // The second page is still showing the list behind this card when the card is deleted.
  await page.locator('#deleteButtonWidget').click()
  await expect(elsewhere.getByText('no longer exists')).toBeVisible()
  await expect(card(elsewhere, 'wonLeadsWidget')).toBeVisible()
  // The dialog has to be gone before Escape is pressed, or the key could close the dialog instead
  // of ending the arranging.
  await expect(dialog).toHaveCount(0)
  await page.keyboard.press('Escape')
  await expect(page.getByRole('button', { name: 'Add a card' })).toHaveCount(0)
})

test("the company's page follows its filter and leads to the statistics; whoever may not see it gets his own profile", async ({
  app,
}) => {
  foundDeals(app)
  const page = await app.signIn('demo')
  await page.goto('/dashboard')
  // The name must match exactly: by default Playwright looks for a part of it in any case, and
  // "Deals" would also find "All open deals".
  const part = (name: string) => page.getByRole('region', { name, exact: true })
  const won = part('Deals').getByRole('listitem').filter({ hasText: 'Successful deals' })
  await expect(won).toContainText('3305.30 AZN')
  await page.locator('#responsibleUser').selectOption('demoUserseller')
  await expect(won).toContainText('2300.30 AZN')
  await expect(part('Money from deals all pipelines')).toContainText('Debt')
  await won.getByRole('link').click()
  await expect(rows(page)).toHaveCount(2)
  await page.goBack()
  await expect(page.locator('#responsibleUser')).toHaveValue('demoUserseller')
  await part('All open deals').getByRole('link').first().click()
  await expect(page.getByRole('main').getByText('Deal status: Open, Responsible user: Sevinc Bayramova')).toBeVisible()
  await page.goBack()

  // Statistics count what the part has counted, though they choose no pipeline themselves.
  const [pipe, other] = app.find(Pipelines)
  // Tea goes to the first pipeline and the other two deals to the second, each to the first stage
  // there. Choosing the first pipeline must therefore leave 1 deal with 100.10.
  for (const deal of app.find(Deals)) {
    const { _id, lines } = deal.leadname === 'Tea' ? pipe! : other!
    app.put(Deals, { ...deal, pipe: _id, line: lines[0]!._id })
  }
  await page.locator('#pipelineSearch').selectOption(pipe!._id)
  await expect(won).toContainText('1100.10 AZN')
  await won.getByRole('link').click()
  await expect(rows(page)).toHaveCount(1)
  await expect(page.locator('#pipelines')).toHaveValue(pipe!._id)
  await page.goBack()
  const ofDeals = part(`Money from deals ${pipe!.pipe}`)
  await ofDeals.getByRole('link', { name: 'Incomes' }).click()
  await expect(page.locator('#leadStatus')).toHaveValue('true')
  await expect(page.locator('#pipelines')).toHaveValue(pipe!._id)

  const seller = await app.signIn('seller')
  await seller.goto('/dashboard')
  // Waiting for the profile first gives the next check its meaning, since a page that has not
  // loaded yet has no pipeline filter either.
  await expect(total(seller)).toContainText('Sevinc Bayramova')
  await expect(seller.locator('#pipelineSearch')).toHaveCount(0)
})

test('the chosen time goes along from one page of figures to the next, also when its days were typed the other way round', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  await page.goto('/dashboard')
  const days = page.locator('.input-daterange input')
  // The later day is typed into the first field and the earlier one into the last, both with short
  // years. After Enter the first field must hold the earlier day, written in full as 01.11.2026.
  await days.first().fill('30.11.26')
  await days.last().fill('1.11.26')
  await days.last().press('Enter')
  await expect(days.first()).toHaveValue('01.11.2026')
  const menu = page.getByRole('navigation', { name: 'Menu' })
  await menu.getByRole('button', { name: 'Analytic' }).click()
  await menu.getByRole('link', { name: 'Pipeline' }).click()
  await expect(page.locator('#search-daterangeStart')).toHaveValue('01.11.2026')
  await menu.getByRole('link', { name: 'Main page', exact: true }).click()
  await expect(page.locator('#search-daterange-dashboardV2Start')).toHaveValue('01.11.2026')

  // Between the main pages, currency and pipeline do so too.
  const company = menu.getByRole('link', { name: /^Main page ?By company/ })
  // Reads the label of the chosen option, because the value of a select may be an id that differs
  // from the label.
  const chosen = (id: string) => page.locator(`#${id} option:checked`)
  await company.click()
  await page.locator('#pipelineSearch').selectOption('Topdan')
  await page.locator('#currency').selectOption('USD')
  await menu.getByRole('link', { name: 'Main page', exact: true }).click()
  // Both pages have a currency field, so the test waits for something that tells this page from
  // the last one. Otherwise the next check could pass on the page being left.
  await expect(page.locator('#search-daterange-dashboardV2Start')).toBeVisible()
  await expect(chosen('currency')).toHaveText('USD')
  await company.click()
  await expect(chosen('pipelineSearch')).toHaveText('Topdan')
})

test('a screen on the wall says which time it shows, and that it has lost the back-end', async ({ app }) => {
  const page = await app.signIn('demo')
  // Time and person come from the address alone; nothing is chosen on the page. The heading must
  // then show the person's name instead of the id.
  await page.goto('/dashboard?dateInterval=01.02.2026 - 28.02.2026&user=demoUserseller')
  await page.getByRole('button', { name: 'Full screen' }).click()
  await expect(total(page)).toHaveText('Main page 01.02.2026 – 28.02.2026, Sevinc Bayramova')
  await app.stopBackend()
  // The message is looked for inside the full-screen container, since one elsewhere on the page
  // would not be seen on such a screen.
  await expect(page.locator('#fullscreenContainer').getByText('Connection lost')).toBeVisible()
})

test('sums that somebody may not see are no zeros, and numbers of payments no sums', async ({ app }) => {
  const page = await app.signIn('manager')
  await page.goto('/dashboard')
  await expect(page.getByText('Profit', { exact: true })).toHaveCount(2)
  // The right is withdrawn while the page is open. Both places that showed a profit must switch to
  // the notice, with no profit left beside it.
  app.refuse('managers', 'incomes', 'amount')
  await expect(page.getByText('Content hidden')).toHaveCount(2)
  await expect(page.getByText('Profit', { exact: true })).toHaveCount(0)
  await page.goto('/dashboardV2')
  await expect(card(page, 'incomeAmount')).toContainText('Count')
})
