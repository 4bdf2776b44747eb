/*
 * Checks the settings of a company in the browser: its branches, stores, legal entities, and its
 * own name, currency and logo. Forms are filled in as a user would, and the result is compared
 * with the records in the store, some of which are known by fixed ids. Where two people are signed
 * in, both pages are open before anything is saved, so that what one saves has to reach the other
 * without a reload.
 */
import { demoTenant } from 'backend/demo/people'
import { Branches, LegalEntities, Stores } from 'backend/organisation/kinds'
import { Tenants } from 'backend/platform/kinds'
import { defaultCurrencyId } from 'model/platform/codes'
import { expect, rows, test } from './app'

const addNew = { name: 'Add new' }

test('what a branch lacks is added out of its half-filled form, which chooses it and loses nothing', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  await page.goto('/settings/sales?path=branch')
  await page.getByRole('link', { name: 'New', exact: true }).click()
  await page.locator('#name').fill('Ağdam filialı')
  // The form has several buttons of this name, told apart by position: the first one adds a legal
  // entity, and the last one, further down, a store for the newest row.
  await page.getByRole('button', addNew).first().click()
  const entity = page.locator('#LegalEntityAddModal')
  // Tried without a name first: the dialog must complain and stay open, with the half-filled
  // branch behind it.
  await entity.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(entity.getByText('Name is required')).toBeVisible()
  await entity.locator('#companyName').fill('Qarabağ Ticarət MMC')
  await entity.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(entity).toBeHidden()
  await expect(page.locator('#legalEntity option:checked')).toHaveText('Qarabağ Ticarət MMC')

  await page.getByRole('combobox', { name: 'Stores' }).selectOption({ label: 'Gəncə anbarı' })
  // Makes a second choice of store, which `last()` then means. The first keeps "Gəncə anbarı".
  await page.getByRole('button', { name: 'Add one more' }).click()
  await page.getByRole('button', addNew).last().click()
  const store = page.locator('#storeAddModal')
  await store.locator('#name_store').fill('Ağdam anbarı')
  await store.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(page.getByRole('combobox', { name: 'Stores' }).last().locator('option:checked')).toHaveText(
    'Ağdam anbarı',
  )
  await page.locator('#submit_form').click()
  // The name was typed before both dialogs were opened, so this heading shows that neither of them
  // cost the form its contents.
  await expect(page.getByRole('heading', { level: 1, name: 'Ağdam filialı' })).toBeVisible()
  const [added] = app.find(Stores, { name: 'Ağdam anbarı' })
  const [firm] = app.find(LegalEntities, { companyName: 'Qarabağ Ticarət MMC' })
  // The stores are listed in the order in which they were chosen, the new one second. `active` is
  // true although the test never sets it.
  expect(app.find(Branches, { name: 'Ağdam filialı' })).toMatchObject([
    { settings: { legalEntity: firm!._id, stores: ['ganjaStore', added!._id], active: true } },
  ])
})

test('two people change one branch: each sees what the other saves and keeps what he types', async ({ app }) => {
  const [one, other] = [await app.signIn('demo'), await app.signIn('manager', { language: 'en' })]
  for (const page of [one, other]) await page.goto('/branch/bakuBranch')
  // Each fills in another field before either of them saves, so both forms hold something unsaved
  // that the other's save could wipe out.
  await one.locator('#phoneB').fill('012 014 99 99')
  await other.locator('#address').fill('Bakı, Nizami küçəsi 1')
  await other.getByRole('button', { name: 'Save' }).click()
  await expect(one.locator('#address')).toHaveValue('Bakı, Nizami küçəsi 1')
  await one.getByRole('button', { name: 'Save' }).click()
  await expect(other.locator('#phoneB')).toHaveValue('012 014 99 99')
  // Whoever saves last must not bring back the old address from the time when the form was opened.
  // The stores, which nobody touched, stay as they were.
  expect(app.find(Branches, { _id: 'bakuBranch' })).toMatchObject([
    { phone: '012 014 99 99', address: 'Bakı, Nizami küçəsi 1', settings: { stores: ['centralStore', 'oldStore'] } },
  ])
})

test('before a legal entity is deleted one reads what becomes of its branches', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/legalentity/retailEntity')
  await page.getByRole('button', { name: 'Delete' }).click()
  await expect(page.getByText('7 branches name it. They will have none.')).toBeVisible()
  await page.locator('#deleteButton').click()
  await expect(page).toHaveURL('/settings/sales?path=legalEntity')
  await expect(rows(page).filter({ hasText: 'Xəzər Ticarət MMC' })).toBeVisible()
  await expect(rows(page).filter({ hasText: 'Xəzər Pərakəndə MMC' })).toBeHidden()
  // What the warning announced is checked in the store: no branch names the deleted entity any
  // more.
  expect(app.find(Branches).filter(({ settings }) => settings.legalEntity === 'retailEntity')).toEqual([])
})

test('name, currency and logo of the company reach browsers that are open', async ({ app }) => {
  const [root, seller] = [await app.signIn('demo'), await app.signIn('seller', { language: 'en' })]
  await seller.goto('/leadadd')
  await root.goto('/settings/company')
  // A space alone counts as no name.
  await root.locator('#companyname').fill(' ')
  await root.getByRole('button', { name: 'Save' }).click()
  await expect(root.getByText('Company name is required')).toBeVisible()
  await root.locator('#companyname').fill('Xəzər Evi')
  await root.locator('#currency').selectOption({ label: 'USD' })
  const picture = Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  )
  // Read before saving, as only a comparison shows that the logo has been replaced.
  const [before] = app.find(Tenants, { _id: demoTenant })
  await root.locator('#companyLogo').setInputFiles({ name: 'logo.png', mimeType: 'image/png', buffer: picture })
  // Until it is saved, the picture goes by the name of its file; afterwards the logo goes by the
  // name of the company.
  await expect(root.getByRole('img', { name: 'logo.png' })).toBeVisible()
  await root.getByRole('button', { name: 'Save' }).click()
  await expect(root.getByRole('img', { name: 'Xəzər Evi' })).toBeVisible()
  const [company] = app.find(Tenants, { _id: demoTenant })
  expect(company?.currency).not.toBe(defaultCurrencyId)
  expect(company?.profile.logo).not.toBe(before?.profile.logo)
  // The seller's form has been open since before the change, so its currency has to switch without
  // a reload.
  await expect(seller.locator('#currency option:checked')).toHaveText('USD')
})
