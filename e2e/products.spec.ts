/*
 * Tests the product card, its variants, pictures, stock and prices, and the product list, by
 * filling in the pages like a user. What the page shows is often compared with the records in the
 * store, since a form can look right while something else was saved. Records are also put in or
 * removed directly to create a clash in the middle of a form. Rights are withdrawn before signing
 * in, so that the page is drawn without them from the beginning.
 */
import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { demoTenant } from 'backend/demo/people'
import { Files } from 'backend/files/kinds'
import { Expenses } from 'backend/finance/kinds'
import { Products, StockMovements } from 'backend/products/kinds'
import { Taxes } from 'backend/record/kinds'
import type { ProductRecord, StockRow } from 'model/products/products'
import { expect, losingAnswers, rows, test } from './app'

/**
 * Gives the same real PNG under whatever name is asked for, so that uploads pass the check of
 * their content and can still be told apart by name. The path is resolved from this module and not
 * from the working directory.
 */
const picture = (name: string) => ({
  name,
  mimeType: 'image/png',
  buffer: readFileSync(new URL('../backend/demo/files/label.png', import.meta.url)),
})
/**
 * The name must match in full, because 'Add' would otherwise also find a button such as 'Add one
 * more'.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Flips the switch, whatever its state: a second call would turn it off again.
 */
const tick = (page: Page, name: string) => page.getByRole('switch', { name }).click()

test('the price with tax follows price and tax, but never takes the place of what was typed', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/productadd')
  await page.locator('#productName').fill('Kuzə')
  await page.locator('#tax_type').selectOption({ label: 'No tax' })
  await page.locator('#productAmount').fill('1.15')
  // As long as nobody has typed a price with tax, it is derived: 1.15 without tax stays 1.15, and
  // choosing the tax raises it to 1.36, rounded to two decimals.
  await expect(page.locator('#retail')).toHaveValue('1.15')
  await page.locator('#tax_type').selectOption('vat')
  await expect(page.locator('#retail')).toHaveValue('1.36')
  await page.locator('#retail').fill('1,30')
  // Walks through the fields without changing them. Taking and leaving the focus must not count as
  // a change that calculates the price with tax again, or the typed 1.30 would give way to 1.36.
  for (const id of ['productAmount', 'tax_type', 'lowSalePrice', 'retail']) {
    await page.locator(`#${id}`).focus()
    await page.locator(`#${id}`).press('Tab')
  }
  await button(page, 'Add').click()
  await expect(page).toHaveURL(/\/product\//)
  await expect(page.locator('#retail')).toHaveValue('1.30')

  // What is emptied stays empty, and what nobody touched is as it was.
  const [before] = app.find(Products, { name: 'Kuzə' })
  await page.locator('#tax_type').selectOption('')
  await page.locator('#retail').fill('1.15')
  await button(page, 'Save').click()
  await expect(page.getByText('The product was changed')).toBeVisible()
  await page.reload()
  await expect(page.locator('#tax_type')).toHaveValue('')
  const [after] = app.find(Products, { name: 'Kuzə' })
  // Compares the whole record, so a field that the save touched unasked makes this fail. toEqual
  // treats undefined like a missing key, which is why the emptied tax may be stored either way.
  expect(after).toEqual({ ...before, tax_type: undefined, sale_price: 1.15 })
})

test('on a phone the second tap into a price places the cursor, a double one marks it', async ({ app }) => {
  const page = await app.signIn('demo', { width: 390, height: 844, isMobile: true })
  await page.goto('/productadd')
  const price = page.locator('#productAmount')
  await price.fill('119')
  await page.locator('#productName').tap()
  await expect(price).toHaveValue('119.00')
  const { width } = (await price.boundingBox())!
  // Each turn starts from 119.00 and taps twice near the right end. With half a second in between,
  // the second tap sets the cursor at the end, and Backspace leaves 119.0. Without the pause the
  // two taps mark the whole price, and Backspace leaves nothing.
  for (const left of ['119.0', '']) {
    await price.tap({ position: { x: width - 10, y: 20 } })
    // Else it is a double tap.
    if (left) await page.waitForTimeout(500)
    await price.tap({ position: { x: width - 10, y: 20 } })
    await page.keyboard.press('Backspace')
    await expect(price).toHaveValue(left)
    // Leaves the field, so that the first tap of the next turn is again one that enters it.
    await page.locator('#productName').tap()
  }
})

test('two people change one product: both changes stay, and the history explains the stock', async ({ app }) => {
  const [one, other] = [await app.signIn('demo'), await app.signIn('manager')]
  // Both open the card before either changes it; only then does the second save come from a form
  // that was loaded with the old name.
  for (const page of [one, other]) await page.goto('/product/demoProduct3')
  const count = (page: Page) => page.getByRole('textbox', { name: 'Quantity, Bakı mərkəzi anbarı' })
  const before = Number(await count(other).inputValue())
  await one.locator('#productName').fill('Çay, 1 kq')
  await count(other).click()
  // Typing after the click has to replace the number: if 20 are in stock, 28 is typed and must not
  // become 2028 or 2820.
  await other.keyboard.type(String(before + 8))
  await button(one, 'Save').click()
  // The new name reaches the other page while a quantity typed there is still unsaved. Waiting for
  // it before the second save shows that the update did not wipe out the open input.
  await expect(other.getByRole('heading', { name: 'Çay, 1 kq' })).toBeVisible()
  await button(other, 'Save').click()
  await expect(count(one)).toHaveValue(String(before + 8))
  await expect(one.locator('#productName')).toHaveValue('Çay, 1 kq')

  await one.getByRole('link', { name: 'Stock history' }).click()
  await expect(rows(one).first()).toContainText('Changed by hand')
  // The history records the difference and not the new total, so it reads +8 whatever the stock
  // was before.
  await expect(rows(one).first()).toContainText('+8')
})

test('variants that are made again keep their prices, and a taken barcode is marked where it stands', async ({
  app,
}) => {
  // A copy of an existing product under another id, whose only task is to occupy the barcode that
  // a variant is given later.
  app.put(Products, { ...app.find(Products)[0]!, _id: 'hidden', barcode: '4711', groupId: 'managers' })
  const page = await app.signIn('demo')
  await page.goto('/productadd')
  await page.locator('#productName').fill('Papaq')
  await tick(page, 'Product with variants')
  const dialog = page.locator('#variantModal')
  const variants = page.getByRole('heading', { level: 3 })
  // Fills one row of the dialog. An empty option leaves the one already chosen and only adds
  // values. The values are looked up on the page and not in the dialog, and Tab leaves the list so
  // that it does not lie over the next step.
  const choose = async (index: number, option: string, ...values: string[]) => {
    if (option)
      await dialog.getByRole('combobox', { name: 'Option', exact: true }).nth(index).selectOption({ label: option })
    await dialog.getByLabel('Values').nth(index).click()
    for (const value of values) await page.getByRole('option', { name: value, exact: true }).click()
    await page.keyboard.press('Tab')
  }
  // Two buttons are called 'Add' now: the first opens the dialog of variants, the last saves the
  // product.
  await button(page, 'Add').first().click()
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog.getByText('Choose something here').first()).toBeVisible()
  await choose(0, 'Colour', 'Golden', 'Blue')
  await dialog.locator('#addMoreOption').click()
  await choose(1, 'Size', 'S', 'M', 'L')
  await dialog.getByRole('button', { name: 'Save' }).click()
  // Two colours times three sizes make six variants, and the order counts: the first option
  // changes slowest, so all sizes of Golden come before Blue.
  await expect(variants).toHaveText(['Golden/S', 'Golden/M', 'Golden/L', 'Blue/S', 'Blue/M', 'Blue/L'])

  await page.getByRole('button', { name: 'Price, Golden/M: 0' }).click()
  await page.locator('#pricingModal').getByLabel('Sale price', { exact: true }).fill('12')
  await page.locator('#pricingModal').getByRole('button', { name: 'Close' }).last().click()
  await button(page, 'Add').first().click()
  // With XL there are two times four, so eight variants. The list is built anew, and the price of
  // 12 has to find its way back to Golden/M.
  await choose(1, '', 'XL')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(variants).toHaveCount(8)
  await expect(page.getByRole('button', { name: 'Price, Golden/M: 12' })).toBeVisible()

  const barcode = page.getByLabel('Barcode').nth(2)
  await barcode.fill('4711')
  await button(page, 'Add').last().click()
  await expect(page.getByText('Another product has this barcode').first()).toBeVisible()
  // The refused barcode stays in its field, where it can be corrected, and emptying it is enough
  // for the save to pass.
  await expect(barcode).toHaveValue('4711')
  await barcode.fill('')
  await button(page, 'Add').last().click()
  await expect(page).toHaveURL(/\/product\//)
  expect(app.find<ProductRecord>(Products, { name: 'Papaq' })[0]?.variants).toHaveLength(8)
})

test('whoever fills in rows by keyboard goes on from where he is', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/productadd')
  await tick(page, 'Product with variants')
  await button(page, 'Add').first().click()
  const dialog = page.locator('#variantModal')
  const options = dialog.getByRole('combobox', { name: 'Option', exact: true })
  const add = dialog.locator('#addMoreOption')
  // Works only while there is a single row: Playwright refuses to act on a locator that matches
  // several elements, so from the second row on nth is needed.
  await options.focus()
  await options.selectOption({ index: 1 })
  await expect(options).toBeFocused()
  await add.press('Enter')
  await expect(options.nth(1)).toBeFocused()
  // The third row is the last that fits, so the button hides. Deleting a row brings it back and
  // gives it the focus, which would otherwise be lost together with the deleted row.
  await add.press('Enter')
  await expect(add).toBeHidden()
  await dialog.getByRole('button', { name: 'Delete' }).last().press('Enter')
  await expect(add).toBeFocused()
})

test('a gallery takes five pictures; those of a form that is left go with it', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/productadd')
  // Asks the store at each call, so that the same function serves for a count now and for polling
  // later.
  const pictures = () => app.find(Files, { collection: 'product_images', user_id: 'demoUserdemo' })
  const gallery = page.locator('#galleryInput')
  await gallery.setInputFiles({ name: 'fake.png', mimeType: 'image/png', buffer: Buffer.from('no picture') })
  await expect(page.getByText(/Only PNG and JPG/).first()).toBeVisible()
  await gallery.setInputFiles(['1', '2', '3', '4'].map(name => picture(`${name}.png`)))
  await expect(page.getByText('4 of 5')).toBeVisible()
  // Four are there, and two more would make six, so both are refused. Had one of them been taken,
  // the gallery would be full and its input gone, and the next upload could not happen.
  await gallery.setInputFiles([picture('5.png'), picture('6.png')])
  await expect(page.getByText('At most 5 pictures can stand in the gallery')).toBeVisible()
  await expect(page.getByRole('link', { name: '4.png' })).toBeVisible()
  await gallery.setInputFiles(picture('5.png'))
  await expect(page.getByRole('link', { name: '5.png' })).toBeVisible()
  await expect(gallery).toHaveCount(0)

  await page.getByRole('link', { name: '1.png' }).click()
  await page.getByRole('button', { name: 'Next picture' }).click()
  await expect(page.getByText('2 / 5')).toBeVisible()
  await page.keyboard.press('Escape')
  // The pictures are stored although the product has not been saved yet. That is why leaving the
  // form has to remove them, or they would belong to nothing.
  expect(pictures()).toHaveLength(5)
  await page.getByRole('link', { name: 'Contacts' }).first().click()
  await page.getByRole('button', { name: 'Leave' }).click()
  // Polled, because the files are removed some time after the click and not within it.
  await expect.poll(pictures).toEqual([])
})

test('on a phone a product whose answer got lost is there once, with its picture and stock', async ({ app }) => {
  const page = await app.signIn('demo', { width: 390, height: 844 })
  // Set up before the page is opened, and switched on only for the one save that is to lose its
  // answer.
  const lose = await losingAnswers(page)
  await page.goto('/productadd')
  await page.locator('#productName').fill('Sini')
  await page.locator('#imageInput').setInputFiles(picture('tray.png'))
  await expect(page.getByRole('link', { name: 'tray.png' })).toBeVisible()
  await tick(page, 'Track stock')
  await button(page, 'Add').click()
  await expect(page.getByText('Choose the store where the product is kept')).toBeVisible()
  await page.getByLabel('Choose a store').selectOption('centralStore')
  await page.getByRole('textbox', { name: 'Quantity, Bakı mərkəzi anbarı' }).fill('5')
  lose(true)
  await button(page, 'Add').click()
  // The record in the store proves that the request arrived and only the answer is missing.
  // Letting answers through or stopping the backend earlier could cut off the save itself, which
  // would be another case.
  await expect.poll(() => app.find(Products, { name: 'Sini' })).toHaveLength(1)
  lose(false)
  await app.stopBackend()
  await app.startBackend(page)
  await expect(page).toHaveURL(/\/product\//)
  // A repeated save that made a second product would show up in others.
  const [tray, ...others] = app.find<ProductRecord>(Products, { name: 'Sini' })
  expect(others).toEqual([])
  expect(tray).toMatchObject({ count: 5, images: expect.any(String) })
  // One movement for the stock of 5: had the save been carried out twice, the product could still
  // be single while its stock was booked double.
  expect(app.backend.store.entries(StockMovements, demoTenant).lookUp(tray!._id)).toHaveLength(1)
})

test('what a new product has cost becomes an expense with the same save', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/productadd')
  await page.locator('#productName').fill('Səbət')
  await page.locator('#buyPrice').fill('12,50')
  await tick(page, 'Book the purchase as an expense')
  await button(page, 'Add').click()
  await expect(page.getByText('Choose a category').last()).toBeVisible()
  // The missing category holds back the product too. Were it saved alone, the next attempt would
  // create a second one or leave the purchase without its expense.
  expect(app.find(Products, { name: 'Səbət' })).toEqual([])
  await page.locator('#category').selectOption({ index: 1 })
  await button(page, 'Add').click()
  await expect(page).toHaveURL(/\/product\//)
  const [basket] = app.find(Products, { name: 'Səbət' })
  expect(app.find(Expenses, { product: basket!._id })).toMatchObject([{ name: 'Səbət', amount: 12.5 }])
})

test('whoever may only look reads the card and finds no way to change it', async ({ app }) => {
  // Missing rights show in two ways: without 'edit' a field is there but disabled, while without
  // 'price' the amount is not on the page at all.
  app.refuse('sellers', 'products', 'add', 'edit', 'export', 'price')
  const page = await app.signIn('seller')
  await page.goto('/product/demoProduct1')
  await expect(page.locator('#productName')).toBeDisabled()
  await expect(page.locator('#productName')).toHaveValue('Qara çay, 100 q')
  await expect(page.locator('#productAmount')).toHaveCount(0)
  await expect(page.locator('select#currency > button')).toBeVisible()
  for (const name of ['Save', 'Delete', 'Upload', 'Add one more'])
    await expect(page.getByRole('main').getByRole('button', { name })).toHaveCount(0)
  await page.goto('/productadd')
  await expect(page.getByText('Page not found')).toBeVisible()
})

test('whoever may only look reads what a variant costs, and in which store it lies', async ({ app }) => {
  app.refuse('sellers', 'products', 'edit')
  const page = await app.signIn('seller')
  const product = app.find(Products, { multiVariant: true })[0]!
  // Relies on the demo data having a product with variants whose first variant lies in some store;
  // the expected values come from the record and are not written down here.
  const { price, stores } = product.variants![0]!
  await page.goto(`/product/${product._id}`)
  await page.locator('.pricingModalButton').first().click()
  const prices = page.getByRole('dialog')
  await expect(prices.getByLabel('Sale price', { exact: true })).toHaveValue(price.toFixed(2))
  await expect(prices.getByLabel('Sale price', { exact: true })).toBeDisabled()
  // With its fields disabled the dialog still has to answer the keyboard, so that a reader can
  // close it without a mouse.
  await page.keyboard.press('Enter')
  await expect(prices).toBeHidden()
  await page.locator('.storeModalButton').first().press('Enter')
  const [{ store, count }] = stores as [StockRow]
  await expect(page.getByRole('dialog').locator(`#productCount${store}`)).toHaveValue(`${count}`)
})

test('a tax that is deleted while somebody has chosen it is marked in the form, and all else stays', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  await page.goto('/productadd')
  await page.locator('#productName').fill('Ləyən')
  await page.locator('#tax_type').selectOption('vat')
  // Removed behind the back of the open form, which still has the tax chosen. The save has to find
  // that out, mark the field and put the cursor into it, while the name that was typed stays.
  app.remove(Taxes, app.find(Taxes, { _id: 'vat' }))
  await button(page, 'Add').click()
  await expect(page.getByText('This choice no longer exists')).toBeVisible()
  await expect(page.locator('#tax_type')).toBeFocused()
  await page.locator('#tax_type').selectOption('')
  await button(page, 'Add').click()
  await expect(page).toHaveURL(/\/product\//)
  expect(app.find(Products, { name: 'Ləyən' })).toHaveLength(1)
})

test('the list shows the lowest price of variants, and sorts by it', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/products')
  const from = page.getByRole('cell', { name: 'from 9.00', exact: true })
  await page.getByRole('columnheader', { name: 'Price', exact: true }).getByRole('button').click()
  // Sorted by price, the product may lie on a later page, so this turns at most four pages.
  // isVisible answers at once without waiting, hence the two waits below: after turn 0 page 2 must
  // be the current one and its rows loaded, or the next look would still see the old page.
  for (let turns = 0; turns < 4 && !(await from.isVisible()); turns++) {
    await page.getByRole('button', { name: 'Next page' }).click()
    await expect(page.getByRole('button', { name: String(turns + 2), exact: true })).toHaveAttribute(
      'aria-current',
      'page',
    )
    await expect(page.locator('[data-loading]')).toHaveCount(0)
  }
  const prices = await rows(page)
    .getByRole('cell', { name: /^(from )?[\d.,]+$/ })
    .allTextContents()
  expect(prices.some(text => text.startsWith('from 9.00'))).toBe(true)
})
