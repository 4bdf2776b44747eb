/*
 * Checks the search panel on the lists of contacts, companies and leads: when a search starts,
 * what it finds, how it is shown and how it is taken back. Expected numbers are mostly counted in
 * the backend's store and compared with the total on the page, so they follow the demo data. The
 * panel and the page around it both have buttons named Search and Reset, so the helpers and tests
 * say which of the two they mean.
 */
import type { Page } from '@playwright/test'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { CustomFieldsOf } from 'backend/record/kinds'
import { expect, pager, rows, test, total } from './app'

const panel = (page: Page) => page.getByRole('dialog', { name: 'Search' })
const pageShown = (page: Page) => pager(page).locator('[aria-current]')
const openPanel = (page: Page) => page.getByRole('main').getByRole('button', { name: 'Search' }).click()

test('a category is searched for until a reset, also after a look at a record', async ({ app }) => {
  const partners = app.find(Contacts, { contactCategory: 'partner' }).length
  // A guard on the demo data: with few or no partners the checks of the rows below would prove
  // little.
  expect(partners).toBeGreaterThan(10)
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await page.getByRole('button', { name: 'Last page' }).click()
  // 420 contacts at 25 to a page fill 16 pages, and the remaining 20 stand on page 17. Starting
  // from the last page shows later that a search goes back to page 1.
  await expect(pageShown(page)).toHaveText('17')

  await openPanel(page)
  const category = panel(page).getByLabel('Categories')
  await category.selectOption('Partner')
  // Choosing a category does not search yet; the total changes after the button is pressed.
  await expect(total(page)).toHaveText('Contacts 420')
  await panel(page).getByRole('button', { name: 'Search' }).click()
  await expect(panel(page)).toBeHidden()
  await expect(total(page)).toHaveText(`Contacts ${partners}`)
  await expect(page.getByRole('main').getByText('Categories: Partner')).toBeVisible()
  await expect(pageShown(page)).toHaveText('1')
  // An array of patterns checks the number of rows as well as each row's text: 25 at most, or
  // fewer if there are fewer partners.
  await expect(rows(page)).toHaveText(Array(Math.min(25, partners)).fill(/Partner/))

  await rows(page).first().getByRole('link').first().click()
  await expect(page).toHaveURL(/\/contact\//)
  await page.goBack()
  await expect(total(page)).toHaveText(`Contacts ${partners}`)
  await openPanel(page)
  await expect(category.locator(':checked')).toHaveText('Partner')
  await panel(page).getByRole('button', { name: 'Reset' }).click()
  await expect(category.locator(':checked')).toHaveText('Choose category')
  await expect(total(page)).toHaveText('Contacts 420')
  // Reset in the panel leaves it open, whereas Search closes it.
  await expect(panel(page)).toBeVisible()
})

test('a name is looked for while it is typed, a company as soon as it is picked or taken away', async ({ app }) => {
  const [employer] = app.find(ClientCompanies, { companyname: 'Göyərçin Tikinti' })
  const colleagues = app.find(Contacts, { company: employer!._id }).length
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await openPanel(page)

  const name = panel(page).getByLabel('Contact name and surname')
  // Typed key by key and without pressing Search, since the list is expected to follow the typing.
  await name.pressSequentially('ruslan v')
  // Waits for the list to change from its full length before looking at the names in it.
  await expect(total(page)).not.toHaveText('Contacts 420')
  await expect(rows(page).filter({ hasNotText: 'Ruslan' })).toHaveCount(0)
  await name.clear()
  await expect(total(page)).toHaveText('Contacts 420')

  const company = panel(page).getByLabel('Company name')
  await company.pressSequentially('göyərçin t')
  await page.getByRole('option', { name: 'Göyərçin Tikinti' }).click()
  await expect(total(page)).toHaveText(`Contacts ${colleagues}`)
  // Emptying the field is enough to end the search by company; no button is pressed here either.
  await company.clear()
  await expect(total(page)).toHaveText('Contacts 420')
})

test('a name that was typed but not picked is no search: the panel stays and says so', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/companies')
  await openPanel(page)
  const contact = panel(page).getByLabel('Contact name')
  await contact.pressSequentially('Ruslan')
  await panel(page).getByRole('button', { name: 'Search' }).click()
  await expect(panel(page).getByText('Choose one from the list')).toBeVisible()
  await expect(contact).toHaveValue('Ruslan')
  // Once the unpicked text is gone the field is simply empty, and the same button closes the
  // panel.
  await contact.fill('')
  await panel(page).getByRole('button', { name: 'Search' }).click()
  await expect(panel(page)).toBeHidden()
})

test('whoever searches for nothing has the whole list, and nothing to take back', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/leads')
  // textContent reads once, as soon as the element exists. The filter makes it wait until the
  // total has a number in it.
  const all = await total(page).filter({ hasText: /\d/ }).textContent()
  await openPanel(page)
  await panel(page).getByLabel('Deal name').fill('Nobody')
  await page.keyboard.press('Enter')
  await expect(total(page)).not.toHaveText(all!)
  await openPanel(page)
  await panel(page).getByLabel('Deal name').clear()
  await page.keyboard.press('Enter')
  await expect(panel(page)).toBeHidden()
  await expect(total(page)).toHaveText(all!)
  // An empty search is no search, so the page offers no Reset for it.
  await expect(page.getByRole('main').getByRole('button', { name: 'Reset' })).toHaveCount(0)
})

test('an amount that is typed takes the place of the one that was searched for before', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/leads')
  for (const least of ['119', '20']) {
    await openPanel(page)
    // The second round finds 119 in the field. Keys are sent instead of using fill, which would
    // empty the field by itself; if the click merely placed the cursor, 20 would be mixed into the
    // old digits. The newline presses Enter and so starts the search.
    await page.locator('#lead_budgetStart').click()
    await page.keyboard.type(`${least}\n`)
    await expect(page.getByRole('main').getByText(`Total: ${least} –`)).toBeVisible()
  }
})

test('by keyboard: Enter opens, searches and closes; a tag and a date that stand typed count', async ({ app }) => {
  const vips = app.find(Contacts, ({ tagIds }) => tagIds.includes('vip'))
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  const opener = page.getByRole('main').getByRole('button', { name: 'Search' })
  await opener.focus()
  await page.keyboard.press('Enter')
  await expect(panel(page).getByLabel('Contact name and surname')).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(panel(page)).toBeHidden()
  await expect(opener).toBeFocused()

  // Works because the focus is back on the opener, as checked just above. The same holds for the
  // Enter that opens the panel a third time.
  await page.keyboard.press('Enter')
  await page.locator('#tags_contact').pressSequentially('VIP')
  // The tag was typed but not picked from the list; leaving the field and pressing Enter elsewhere
  // must still count it.
  await panel(page).getByLabel('Website').focus()
  await page.keyboard.press('Enter')
  await expect(panel(page)).toBeHidden()
  await expect(total(page)).toHaveText(`Contacts ${vips.length}`)

  await page.keyboard.press('Enter')
  await panel(page).getByLabel('Birthday (day and month)').fill('2.2')
  await page.keyboard.press('Enter')
  await expect(panel(page)).toBeHidden()
  // The tag is still in force when the birthday is added, so the expected people are taken from
  // the VIPs and not from all contacts. Typed as 2.2, the day is compared with the stored form
  // 02.02.
  const born = vips.filter(({ birthdayString }) => birthdayString === '02.02')
  await expect(total(page)).toHaveText(`Contacts ${born.length}`)
})

test('on a phone the panel fills the screen, its buttons always in reach', async ({ app }) => {
  const page = await app.signIn('demo', { width: 390, height: 844 })
  await page.goto('/contacts')
  await openPanel(page)
  await panel(page).getByLabel('Phone number').fill('(051) 014-24-20')
  await panel(page).getByRole('button', { name: 'Search' }).click()
  await expect(panel(page)).toBeHidden()
  await expect(total(page)).toHaveText('Contacts 1')
  await expect(page.getByRole('main').getByRole('listitem')).toContainText('Ruslan Vəliyev')
})

test('on a phone the window stays as wide as it is when the list of tags opens again', async ({ app }) => {
  // With isMobile, content that sticks out can widen the layout, which window.innerWidth would
  // then show as more than 390.
  const page = await app.signIn('demo', { width: 390, height: 844, isMobile: true })
  await page.goto('/leads')
  await page.getByRole('main').getByRole('button', { name: 'Search' }).tap()
  const tags = panel(page).getByRole('combobox', { name: 'Tags' })
  const suggestions = page.getByRole('listbox', { name: 'Tags' })
  await tags.tap()
  await expect(suggestions).toBeVisible()
  // No tag matches this text, so the list closes; Enter then brings it back, and a ratio of 1
  // demands that it lie wholly within the screen.
  await tags.fill('Called like no other')
  await expect(suggestions).toBeHidden()
  await tags.press('Enter')
  await expect(suggestions).toBeInViewport({ ratio: 1 })
  expect(await page.evaluate(() => window.innerWidth)).toBe(390)
})

test('a day clicked in the calendar counts from then on, clicked twice it is the whole period', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/leads')
  const ends = page.getByRole('textbox', { name: /^Added date/ })
  // One click sets the start and leaves the end empty; a double click on the same day sets both to
  // the 15th.
  for (const [clickCount, last] of [
    [1, ''],
    [2, /^15\./],
  ] as const) {
    await page.getByRole('button', { name: 'Search', exact: true }).click()
    await ends.first().click()
    await page.getByRole('table').getByRole('button', { name: /^15 / }).first().click({ clickCount })
    await expect(ends.first()).toHaveValue(/^15\./)
    await expect(ends.last()).toHaveValue(last)
    await page.reload()
  }
})

test('a search by a field that a colleague deletes shows nobody, until it is reset', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  const all = `Contacts ${app.find(Contacts).length}`
  await expect(total(page)).toHaveText(all)
  await openPanel(page)
  await panel(page).getByLabel('Şəhər').fill('Gəncə')
  await panel(page).getByRole('button', { name: 'Search' }).click()
  await expect(total(page)).not.toHaveText(all)
  const [fields] = app.find(CustomFieldsOf, { type: 'contact' })
  // Empties the contacts' custom fields directly in the store while the search by one of them is
  // on. The page is not reloaded, so the change has to reach it by itself.
  app.put(CustomFieldsOf, { ...fields!, settings: [] })
  await expect(page.getByText('This search looks for something that is gone')).toBeVisible()
  // A condition that cannot be met must not be dropped silently, which would show the whole list
  // as if it were the result.
  await expect(rows(page)).toHaveCount(0)
  await page.getByRole('status').getByRole('button', { name: 'Reset' }).click()
  await expect(total(page)).toHaveText(all)
})
