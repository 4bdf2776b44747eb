/*
 * Two browser tests drive the pages for stores and suppliers, and check the outcome both on the
 * screen and in the stored records, which `app.find` reads and `app.put` changes without the page.
 * The first follows one store from its form through a change of branch to its inactive state, and
 * on the way tries to delete another that holds goods. The second adds a supplier from within a
 * product that is not saved yet. The steps of a test build on one another, because later ones use
 * the records that earlier ones have saved.
 */
import { Branches, Stores, Suppliers } from 'backend/organisation/kinds'
import { expect, rows, test, total } from './app'

test('a store is added with its branch, changed and found in the list; one that holds goods is not deleted', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  await page.goto('/stores')
  await page.getByRole('link', { name: 'New', exact: true }).click()
  await page.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(page.getByText('Name is required')).toBeVisible()
  await page.locator('#name_store').fill('Şəki anbarı')
  await page.getByRole('combobox', { name: 'Branches' }).selectOption({ label: 'Bakı ofisi' })
  await page.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(page).toHaveURL(/\/store\//)

  const [store] = app.find(Stores, { name: 'Şəki anbarı' })
  expect(store?.settings.active).toBe(true)
  await page.getByRole('combobox', { name: 'Branches' }).selectOption({ label: 'Gəncə filialı' })
  // Meanwhile a colleague links another one.
  const [branch] = app.find(Branches, { _id: 'bakuBranch' })
  // This is written while the page still shows its older state, so the save below has to move the
  // store between two branches without dropping a link that the page was never told of.
  app.put(Branches, { ...branch!, _id: 'third', name: 'Lənkəran ofisi', settings: { stores: [store!._id] } })
  await page.locator('#cpname_store').fill('Nigar')
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Saved')).toBeVisible()
  // All branches are searched, so exactly two names prove three things: the old branch lost the
  // store, the chosen one got it, and the colleague's link survived.
  const linked = app.find(Branches).filter(({ settings }) => settings.stores?.includes(store!._id))
  expect(linked.map(({ name }) => name).sort()).toEqual(['Gəncə filialı', 'Lənkəran ofisi'])

  await page.goto('/stores')
  await expect(rows(page).filter({ hasText: 'Şəki anbarı' })).toContainText('Gəncə filialı')
  await page.getByRole('link', { name: 'Bakı mərkəzi anbarı' }).click()
  await page.getByRole('button', { name: 'Delete' }).click()
  await page.locator('#deleteButton').click()
  await expect(page.getByText('There are still products in this store')).toBeVisible()
  // The message alone would not prove that the record is still there.
  expect(app.find(Stores, { _id: 'centralStore' })).toHaveLength(1)

  // One that has left its branches can still be looked into, and says that nothing is sold from it.
  app.put(Branches, ...linked.map(branch => ({ ...branch, settings: { ...branch.settings, stores: [] } })))
  app.put(Stores, { ...store!, settings: { active: false } })
  await page.goto('/stores')
  await expect(page.getByRole('link', { name: 'Şəki anbarı (Inactive)' })).toBeVisible()
  await page.goto('/products')
  await page.getByRole('button', { name: 'Search' }).click()
  await page.getByRole('combobox', { name: 'Branch and store' }).selectOption('Şəki anbarı')
  await page.getByRole('dialog').getByRole('button', { name: 'Search' }).click()
  await expect(total(page)).toHaveText('Products and services 0')
})

test('a supplier who is missing is added over the form of a product, which chooses him', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/productadd')
  await page.locator('#productName').fill('Vedrə')
  // The selector takes the div two levels above the field, so that an "Add new" elsewhere in the
  // form is not pressed.
  await page.locator('div:has(> div > #supplier)').last().getByRole('button', { name: 'Add new' }).click()
  const dialog = page.locator('#supplierAddModal')
  await dialog.locator('#suppliername').fill('Sumqayıt Plastik')
  await expect(dialog.locator('#swift')).toBeHidden()
  await dialog.getByRole('button', { name: 'Bank details' }).click()
  await dialog.locator('#swift').fill('AIIBAZ2X')
  await dialog.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(dialog).toBeHidden()
  await expect(page.locator('#supplier option:checked')).toHaveText('Sumqayıt Plastik')
  // The product has not been saved, so its name would be gone if adding the supplier had reloaded
  // the page.
  await expect(page.locator('#productName')).toHaveValue('Vedrə')
  expect(app.find(Suppliers, { name: 'Sumqayıt Plastik' })).toMatchObject([{ bankRequisite: { swift: 'AIIBAZ2X' } }])
})
