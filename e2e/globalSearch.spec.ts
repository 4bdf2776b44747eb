import type { Page } from '@playwright/test'
import { demoTenant } from 'backend/demo/people'
import { ClientCompanies, Contacts } from 'backend/kinds'
import { expect, test } from './app'

const cards = (page: Page) => page.getByRole('main').getByRole('listitem')
const total = (page: Page) => page.getByRole('main').getByRole('heading', { level: 2 }).last()
const name = (page: Page) => page.locator('#contact_name_table_simple_search')
const pager = (page: Page) => page.locator('.table-pagination')

test('cards appear while one types, ten more with each page; another letter starts again at the first', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  await page.goto('/search')
  await expect(page.getByText('No information')).toBeVisible()
  await name(page).pressSequentially('əl')
  await expect(cards(page)).toHaveCount(10)
  await expect(cards(page).first().getByRole('link').first()).toHaveAttribute('href', /^\/contact\/demoContact\d+$/)
  await pager(page).getByRole('button', { name: '2', exact: true }).click()
  await expect(cards(page)).toHaveCount(20)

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
  const { store } = app.backend
  const companies = store.table(ClientCompanies, demoTenant)
  const company = companies.find().find(({ contacts, phones }) => contacts.length > 1 && phones.length > 0)!
  const people = store.table(Contacts, demoTenant).lookUp('company', company._id)

  const page = await app.signIn('demo')
  await page.goto('/search')
  const picker = page.locator('#company_name')
  await picker.pressSequentially(company.companyname)
  // A click on the second line of a suggestion picks it too.
  await page.locator(`.search_li2[data-id="${company._id}"]`).getByText(company.phones[0]!.number).click()
  await expect(total(page)).toHaveText(`Contact${people.length}`)
  for (const { contactname } of people) await expect(page.getByRole('link', { name: contactname })).toBeVisible()

  await picker.fill('')
  await expect(total(page)).toHaveText('Contact420')
})

test('capital letters find small ones, and another kind of record starts with an empty form', async ({ app }) => {
  const { store } = app.backend
  const companies = store.table(ClientCompanies, demoTenant)
  const seki = { ...companies.find()[0]!, _id: 'seki', companyname: 'Şəki MMC' }
  store.database.transaction(() => store.database.put(companies, seki))

  const page = await app.signIn('demo')
  await page.goto('/search')
  await name(page).fill('a')
  // Before the search for contacts has begun.
  await page.getByLabel('Companies', { exact: true }).check()
  await expect(page.getByText('No information')).toBeVisible()
  await page.locator('#company_name').fill('ŞƏKİ MMC')
  await expect(cards(page)).toHaveCount(1)
  await expect(page.getByRole('link', { name: 'Şəki MMC' })).toHaveAttribute('href', '/company/seki')

  await page.getByLabel('Deals').check()
  await page.locator('#lead_status').selectOption('Successful')
  await expect(cards(page)).toHaveCount(10)
  await expect(cards(page).first().getByRole('link')).toHaveAttribute('href', /^\/lead\//)
})
