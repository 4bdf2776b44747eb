/*
 * Tests the search page, where results appear as cards while a form is filled in. The small
 * locator helpers name its parts: cards, total, invitation, buttons for the record kinds and the
 * name field. Expected results are either read from storage through `app.find` or are fixed
 * numbers that depend on the seeded data. The later tests leave the page and come back, to see
 * what of a search is kept and for whom.
 */
import type { Page } from '@playwright/test'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { expect, pager, password, test } from './app'

/**
 * The counts below hold only as long as results are the sole list items in the main area.
 */
const cards = (page: Page) => page.getByRole('main').getByRole('listitem')
/**
 * Title and number stand in one heading with nothing between them, so three contacts read
 * "Contacts3".
 */
const total = (page: Page) => page.getByRole('main').getByRole('heading', { level: 2 }).last()
const invitation = (page: Page) => page.getByText('Fill in any field, and matching records appear here.')
const kind = (page: Page, title: string) => page.getByRole('button', { name: title, exact: true })
const name = (page: Page) => page.locator('#contact_name_table_simple_search')

test('cards appear while one types, ten more with each page; another letter starts again at the first', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  await page.goto('/search')
  await expect(invitation(page)).toBeVisible()
  await expect(page.getByText('No information')).toBeHidden()
  // `pressSequentially` sends one key after the other as a person would, whereas `fill` sets the
  // whole value at once.
  await name(page).pressSequentially('əl')
  await expect(cards(page)).toHaveCount(10)
  await expect(cards(page).first().getByRole('link').first()).toHaveAttribute('href', /^\/contact\/demoContact\d+$/)
  await pager(page).getByRole('button', { name: '2', exact: true }).click()
  // The second page is added below the first and does not replace it, so 10 cards become 20.
  await expect(cards(page)).toHaveCount(20)

  // The click on the pager took the focus away. End makes sure that the letter lands behind "əl"
  // and gives "əli".
  await name(page).press('End')
  await name(page).pressSequentially('i')
  await expect(cards(page)).toHaveCount(10)
  await expect(pager(page).locator('[aria-current]')).toHaveText('1')
  for (const link of await cards(page).getByRole('link').and(page.locator('[href^="/contact/"]')).all())
    await expect(link).toHaveText(/əli/i)

  await name(page).fill('nobody is called so')
  await expect(page.getByText('No information')).toBeVisible()
})

test('a picked company leaves its contacts; once it is emptied the others are back', async ({ app }) => {
  // The test needs several contacts to compare and a phone number to click on, so it looks for a
  // company that has both.
  const company = app.find(ClientCompanies).find(({ contacts, phones }) => contacts.length > 1 && phones.length > 0)!
  const people = app.find(Contacts, { company: company._id })

  const page = await app.signIn('demo')
  await page.goto('/search')
  const picker = page.locator('#company_name')
  await picker.pressSequentially(company.companyname)
  // A click on the second line of a suggestion picks it too.
  await page.locator(`.search_li2[data-id="${company._id}"]`).getByText(company.phones[0]!.number).click()
  await expect(total(page)).toHaveText(`Contacts${people.length}`)
  for (const { contactname } of people) await expect(page.getByRole('link', { name: contactname })).toBeVisible()

  await picker.fill('')
  // The number of all seeded contacts; it has to change along with the seed.
  await expect(total(page)).toHaveText('Contacts420')
})

test('capital letters find small ones, and another kind of record starts with an empty form', async ({ app }) => {
  const [seki] = app.find(ClientCompanies, { companyname: 'Şəki MMC' })
  const page = await app.signIn('demo')
  await page.goto('/search')
  await name(page).fill('a')
  // Before the search for contacts has begun.
  await kind(page, 'Companies').click()
  await expect(invitation(page)).toBeVisible()
  // Plain `toLowerCase` turns "İ" into an i followed by a combining dot, which does not equal the
  // i in the stored name. These capitals therefore show whether the search folds letters properly.
  await page.locator('#company_name').fill('ŞƏKİ MMC')
  await expect(cards(page)).toHaveCount(1)
  await expect(page.getByRole('link', { name: 'Şəki MMC' })).toHaveAttribute('href', `/company/${seki!._id}`)

  await kind(page, 'Deals').click()
  await page.locator('#lead_status').selectOption('Successful')
  await expect(cards(page)).toHaveCount(10)
  await expect(cards(page).first().getByRole('link')).toHaveAttribute('href', /^\/lead\//)
})

test('on a phone, one tap leads from the long form to what was found', async ({ app }) => {
  const page = await app.signIn('demo', { width: 390, height: 844 })
  await page.goto('/search')
  await expect(page.locator('#gender_contact')).toBeHidden()
  await page.getByRole('button', { name: 'More fields' }).click()
  await page.locator('#gender_contact').selectOption('Female')
  await expect(cards(page)).toHaveCount(10)
  // The results are there but lie below the form, which is what makes the button necessary.
  await expect(cards(page).first()).not.toBeInViewport()
  await page.getByRole('button', { name: 'Show results' }).click()
  await expect(cards(page).first()).toBeInViewport()
})

// Makes two tests. The empty size keeps the default window and, as `width` is undefined, the
// shorter title.
for (const size of [{}, { width: 390, height: 844 }])
  test(`whoever steps back from a result finds the search as it was${size.width ? ', on a phone too' : ''}`, async ({
    app,
  }) => {
    const page = await app.signIn('demo', size)
    await page.goto('/search')
    await kind(page, 'Companies').click()
    // The spaces are deliberate: they must not spoil the search, and the field has to show them
    // again after the step back.
    await page.locator('#company_name').fill(' MMC ')
    await pager(page).getByRole('button', { name: '3', exact: true }).click()
    await expect(cards(page)).toHaveCount(30)
    // Index 28 is the 29th card and belongs to the third page. After the step back it exists only
    // if all three pages are restored.
    const wanted = cards(page).nth(28)
    const found = await wanted.innerText()
    await wanted.getByRole('link').first().click()
    await expect(page).toHaveURL(/\/company\//)

    await page.goBack()
    await expect(wanted).toBeInViewport()
    // The text was taken with `innerText`, so it has to be compared in the same way; `textContent`
    // may differ in white space.
    await expect(wanted).toHaveText(found, { useInnerText: true })
    await expect(kind(page, 'Companies')).toHaveAttribute('aria-pressed', 'true')
    await expect(page.locator('#company_name')).toHaveValue(' MMC ')
    await expect(pager(page).locator('[aria-current]')).toHaveText('3')
  })

test('the next person at this browser does not find the search of the one before', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/search')
  await name(page).fill('aysel')
  await cards(page).first().getByRole('link').first().click()
  await expect(page).toHaveURL(/\/contact\//)
  await page.locator('.logout').click()
  await page.locator('#user').fill('manager')
  await page.locator('#password').fill(password)
  await page.keyboard.press('Enter')
  await expect(page.locator('.body')).toBeVisible()
  // How many steps lie between here and the search is left open. Each attempt goes back once more,
  // and the short timeout ends a failed one quickly.
  await expect(async () => {
    await page.goBack()
    await expect(page).toHaveURL(/\/search$/, { timeout: 500 })
  }).toPass()
  await expect(name(page)).toHaveValue('')
  await expect(cards(page)).toHaveCount(0)
})
