/*
 * Checks the offers of a deal in the browser: sums with tax, limits of stock, the search for
 * products, editing by two people, deletion and the PDF. The tests choose fitting deals, offers
 * and products among the records that the store already has, reshape some of them with `app.put`
 * and then open the deal's "Offers" tab. Records put while a page is open stand for the work of
 * others and have to show up there without a reload. Expected sums and names therefore depend on
 * the records that the app starts with.
 */
import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { Deals, Offers } from 'backend/deals/kinds'
import { demoTenant } from 'backend/demo/people'
import { Stores } from 'backend/organisation/kinds'
import { Currencies, Tenants, UserGroups } from 'backend/platform/kinds'
import { Products } from 'backend/products/kinds'
import { type App, expect, test } from './app'

const pistachios = 'Püstə, 250 q'

/** An open deal without an offer. */
function freeDeal(app: App) {
  // Collects the deals that have an offer, then takes the first open one outside this set. If each
  // open deal had an offer, the result would be undefined in spite of the `!`, and the test would
  // stop at `_id`.
  const offered = new Set(app.find(Offers).map(({ lead }) => lead))
  return app.find(Deals, { status: null }).find(({ _id }) => !offered.has(_id))!
}

/** The store where the next line will come from has so many. */
function stock(app: App, name: string, count: number) {
  const product = app.find(Products, { name })[0]!
  // Sets the count in each of the product's stores, so it does not matter which one the page picks
  // for the line. Callers get the object that was read, not the one put here.
  app.put(Products, { ...product, stores: product.stores!.map(row => ({ ...row, count })) })
  return product
}

async function openOffers(page: Page, deal: string) {
  await page.goto(`/lead/${deal}`)
  await page.getByRole('tab', { name: 'Offers' }).click()
}

async function pick(page: Page, name: string) {
  await page.locator('#product_name').fill(name)
  // A string given as `name` also matches part of an option's name. The text must therefore fit
  // one option only, or Playwright refuses the click.
  await page.getByRole('option', { name }).click()
}

test('a product costs what it says with its tax, and no more of it are sold than there are', async ({ app }) => {
  const { _id } = stock(app, pistachios, 7)
  const deal = freeDeal(app)
  const page = await app.signIn('demo')
  await openOffers(page, deal._id)
  await page.getByRole('button', { name: 'New offer' }).click()
  await pick(page, pistachios)
  const count = page.locator(`#${_id}count`)
  const total = page.locator('#budget')
  await expect(count).toBeFocused()
  await expect(total).toHaveText('11.09')
  // The field has got the focus by itself: whoever presses into it means the whole number all the same.
  await count.click()
  await page.keyboard.type('3')
  // Three times the 11.09 shown before would be 33.27. The sum is thus rounded after multiplying,
  // not before.
  await expect(total).toHaveText('33.28')

  await count.press('Tab')
  // There are 7, so 8 is refused when the field is left: the last valid count, 3, returns and so
  // does the focus.
  await count.fill('8')
  await count.press('Tab')
  await expect(page.getByText('Only 7 in this store. The count is 3 again.')).toBeVisible()
  await expect(count).toHaveValue('3')
  await expect(count).toBeFocused()

  // Too small a count is raised to 1 instead of going back to the previous 3. The 3 is typed again
  // afterwards because the steps below build on it.
  await count.fill('0.5')
  await count.press('Tab')
  await expect(page.getByText('Less than 1 cannot be offered. The count is 1 now.')).toBeVisible()
  await expect(count).toHaveValue('1')
  await count.fill('3')
  await count.press('Tab')

  // The press that leaves the field does not save what was put back.
  await count.fill('9')
  await page.locator('.offerAdd').click()
  await expect(page.getByText('Please, fill the fields correctly')).toBeVisible()
  // The message has appeared by now, so the press has been dealt with and the store must still be
  // empty. Only the second press, with the 3 back in the field, saves the offer.
  expect(app.find(Offers, { lead: deal._id })).toEqual([])
  await page.locator('.offerAdd').click()
  await expect(page.getByText('33.28 AZN')).toBeVisible()
  // Else the head slips aside where the lines are copied to.
  const cells = (rows: HTMLTableRowElement[]) => rows.map(row => row.cells.length)
  expect(await page.locator('article tr').evaluateAll(cells)).toEqual([5, 5])
  const stored = () => app.find(Offers, { lead: deal._id })
  await expect.poll(stored).toMatchObject([{ total: 33.28, products: [{ count: 3 }] }])

  // Colleagues sell, too.
  stock(app, pistachios, 2)
  // The stock falls to 2 below an offer that is already saved with 3. The warning has to show both
  // while reading the offer and, after the next click, while editing it.
  await expect(page.getByText('2 left in Bakı mərkəzi anbarı, 3 wanted')).toBeVisible()
  await page.locator('.editData').click()
  await expect(page.getByText('2 left in Bakı mərkəzi anbarı, 3 wanted')).toBeVisible()

  // Removing the line is an unsaved change, so "Cancel" asks first. After "Leave" the offer is
  // back in its reading view.
  await page.locator('.deleteChoosen').click()
  await page.getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('dialog', { name: 'Leave without saving?' }).getByRole('button', { name: 'Leave' }).click()
  await expect(page.locator('.editData')).toBeVisible()
})

test('the barcode of a variant, and its name, put this one into the offer', async ({ app }) => {
  const thermos = app.find(Products, { name: 'Termos' })[0]!
  // Needs a product with at least three variants. The first is passed over, so that merely taking
  // the first one would not pass.
  const [, second, third] = thermos.variants!
  const page = await app.signIn('demo')
  await openOffers(page, freeDeal(app)._id)
  await page.getByRole('button', { name: 'New offer' }).click()
  for (const [typed, variant] of [
    [second!.barcode, second!],
    [`Termos/${third!.name}`, third!],
  ] as const) {
    await page.locator('#product_name').fill(typed)
    // The locator must find a single entry, so the search has to have narrowed down to this
    // variant. Waiting for it also ensures that Enter meets the right hit.
    await expect(page.locator('.search_li_product')).toHaveText(new RegExp(`^Termos/${variant.name}`))
    await page.locator('#product_name').press('Enter')
    await expect(page.getByRole('group', { name: `Termos/${variant.name}` })).toBeVisible()
  }
})

test('barcodes are scanned one after the other, also where answers are slower than the scanner', async ({ app }) => {
  // Both are renamed and given barcodes of which one begins the other: 7700 is also the start of
  // 77001.
  const [first, second] = app.find(Products, { multiVariant: false })
  const [short, long] = [
    { ...first!, name: 'Zəfəran', barcode: '7700' },
    { ...second!, name: 'Aran narı', barcode: '77001' },
  ]
  app.put(Products, short, long)
  const page = await app.signIn('demo')
  // Holds back each message from the back-end for 100 ms, while those of the page pass at once,
  // because a handler is set for one direction only. Routing touches only sockets opened later,
  // and the `goto` in `openOffers` opens a new one.
  await page.routeWebSocket(/\/live/, socket => {
    const backend = socket.connectToServer()
    backend.onMessage(message => void setTimeout(() => socket.send(message), 100))
  })
  await openOffers(page, freeDeal(app)._id)
  await page.getByRole('button', { name: 'New offer' }).click()
  await page.locator('#product_name').pressSequentially('770')
  await expect(page.locator('.search_li_product')).toHaveCount(2)
  // Completes 7700 and presses Enter at once, before the delayed answer can be there. Both
  // products still fit what was typed, and the one whose barcode is exactly this must be taken.
  await page.keyboard.type('0\n')
  await expect(page.getByRole('group', { name: short.name })).toBeVisible()
  // No click comes before the typing, so the field has to have kept the focus after the last scan.
  // The same goes for the next code, which "unknown" must not be left standing in front of.
  await page.keyboard.type('unknown\n')
  await expect(page.getByText('There is no product with this name.')).toBeVisible()
  await page.keyboard.type(`${long.barcode}\n`)
  await expect(page.getByRole('group', { name: long.name })).toBeVisible()
})

test('a price in another currency does not count, and stops the offer until it is typed anew', async ({ app }) => {
  const [dollar] = app.backend.store.table(Currencies, '').find({ name: 'USD' })
  const product = stock(app, pistachios, 7)
  app.put(Products, { ...product, currency: dollar!._id })
  const deal = freeDeal(app)
  const page = await app.signIn('demo')
  await openOffers(page, deal._id)
  await page.getByRole('button', { name: 'New offer' }).click()
  await pick(page, 'Çatdırılma, Bakı')
  await pick(page, pistachios)
  await expect(page.getByText('This price is in USD')).toBeVisible()
  // Only the delivery counts, with 10.00; the line in USD adds nothing as long as its price is not
  // typed anew.
  await expect(page.locator('#budget')).toHaveText('10.00')
  await page.locator('.offerAdd').click()
  const price = page.locator(`#${product._id}amount`)
  // Instead of saving, the press leads to the price that stands in the way.
  await expect(price).toBeFocused()
  await price.fill('16')
  // 16 with 18 percent tax is 18.88, and the 10.00 for the delivery makes 28.88.
  await expect(page.locator('#budget')).toHaveText('28.88')
  await page.locator('.offerAdd').click()
  await expect(page.getByRole('button', { name: 'New offer' })).toBeVisible()
})

test('an open offer follows what a colleague makes of it; whoever has touched the same line reads that and keeps his own', async ({
  app,
}) => {
  const open = new Set(app.find(Deals, { status: null }).map(({ _id }) => _id))
  // Two lines are needed at least: one that both people change and one that only the first of them
  // touches.
  const offer = app.find(Offers).find(({ lead, products }) => open.has(lead) && products.length > 1)!
  const [first, second] = [await app.signIn('demo'), await app.signIn('manager')]
  // Both forms are open before either is changed, so the two people start from the same state of
  // the offer.
  for (const page of [first, second]) {
    await openOffers(page, offer.lead)
    await page.locator('.editData').click()
  }
  const counts = (page: Page) => page.locator('.productCount input')
  const price = second.locator('.productPrice input').first()
  // The second user changes count and price of line one; the first then changes the counts of
  // lines one and two. Only line one is disputed.
  await counts(second).nth(0).fill('4')
  await price.fill('7')
  await counts(first).nth(0).fill('2')
  await counts(first).nth(1).fill('3')
  await first.locator('.saveData').click()
  await expect(first.locator('.editData')).toBeVisible()

  await expect(second.getByText('A colleague has made it 2 ×')).toBeVisible()
  // Leaving the field turns 7 into 7.00. The message about the colleague has to survive that, as
  // it does not concern the price.
  await price.press('Tab')
  await expect(price).toHaveValue('7.00')
  await expect(second.getByText('A colleague has made it 2 ×')).toBeVisible()
  // Line one keeps his own 4 beside the message about the 2. Line two, which he has not touched,
  // takes over the colleague's 3.
  await expect(counts(second).nth(0)).toHaveValue('4')
  await expect(counts(second).nth(1)).toHaveValue('3')
  const total = await second.locator('#budget_edit').textContent()
  await second.locator('.saveData').click()
  await expect(second.locator('.editData')).toBeFocused()
  const [stored] = app.find(Offers, { _id: offer._id })
  expect(stored!.products.slice(0, 2)).toMatchObject([{ count: 4 }, { count: 3 }])
  // The total was read from the form before saving. Its thousands separators have to go first,
  // since `Number('1,234.50')` is NaN.
  expect(stored!.total).toBe(Number(total!.replaceAll(',', '')))
})

test('the offer that somebody reads stays while colleagues add others, and it is the one that he deletes', async ({
  app,
}) => {
  const deal = freeDeal(app)
  const [any] = app.find(Offers)
  // Copies an existing offer and overrides what tells the offers apart. The note doubles as id, so
  // the ids left over can be read as names below; day 1 gives a total of 100 and day 2 one of 200.
  // Noon as start leaves hours on either side before a difference of time zones would turn the
  // date.
  const put = (note: string, day: number) =>
    app.put(Offers, {
      ...any!,
      ...{ _id: note, lead: deal._id, groupId: deal.groupId, name: '0001', note, total: day * 100 },
      ...{ startDate: new Date(2026, 0, day, 12), createdAt: new Date(2026, 0, day) },
    })
  put('First', 1)
  put('Second', 2)
  const page = await app.signIn('demo')
  await openOffers(page, deal._id)
  await page.getByRole('button', { name: 'Last page' }).click()
  await expect(page.getByText('First')).toBeVisible()
  put('Third', 3)
  const current = page.locator('.table-pagination [aria-current]')
  // Each page shows one offer, the newest first. "First" was on page 2 of 2; "Third" moves it to
  // page 3, and the reader has to move along with it.
  await expect(current).toHaveText('3')
  await page.getByRole('article').getByRole('button', { name: 'Delete' }).click()
  const question = page.getByRole('dialog')
  await expect(question).toContainText('“0001, 01.01.2026, 100.00 AZN”')
  // Now the order is Fourth, Third, Second, First, and position 3 belongs to "Second". The
  // deletion must hit the offer that the question named, not whatever has taken its place.
  put('Fourth', 4)
  await question.getByRole('button', { name: 'Delete' }).click()
  await expect(question).toBeHidden()
  await expect(page.getByText('Second')).toBeVisible()
  const left = app.find(Offers, { lead: deal._id }).map(({ _id }) => _id)
  expect(left.sort()).toEqual(['Fourth', 'Second', 'Third'])

  // One's own is shown at once.
  await page.getByRole('button', { name: 'New offer' }).click()
  await page.locator('#offer_note').fill('Fifth')
  await page.locator('.offerAdd').click()
  await expect(page.getByText('Fifth')).toBeVisible()
  await expect(current).toHaveText('1')
})

test('what was typed over an offer stays when it cannot be saved, and goes out once it can', async ({ app }) => {
  const open = new Set(app.find(Deals, { status: null }).map(({ _id }) => _id))
  const offer = app.find(Offers).find(({ lead }) => open.has(lead))!
  const page = await app.signIn('demo')
  await openOffers(page, offer.lead)
  await page.locator('.editData').click()
  await page.locator('#offer_note_edit').fill('In two parts')
  await app.stopBackend()
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.locator('.toast--danger')).toBeVisible()
  await expect(page.locator('#offer_note_edit')).toHaveValue('In two parts')
  await app.startBackend(page)
  // Nothing is pressed after the restart: the failed save has to be made up for by the page
  // itself, hence the polling of the store.
  await expect.poll(() => app.find(Offers, { _id: offer._id })[0]!.note).toBe('In two parts')
})

test('whoever loses the right to edit an offer reads why it is not saved; without its total he has no paper', async ({
  app,
}) => {
  const open = new Set(app.find(Deals, { status: null }).map(({ _id }) => _id))
  const offer = app.find(Offers).find(({ lead }) => open.has(lead))!
  const page = await app.signIn('manager')
  await openOffers(page, offer.lead)
  const paper = page.getByRole('button', { name: 'Download as PDF' })
  await expect(paper).toBeVisible()
  // Refuses the right to all groups, so it does not matter which one the user is in. The button
  // has to vanish from a page that is already open.
  for (const { _id } of app.find(UserGroups)) app.refuse(_id, 'offers', 'total')
  await expect(paper).toBeHidden()
  await page.locator('.editData').click()
  const note = page.locator('#offer_note_edit')
  await note.fill('In two parts')
  // Withdrawn only after the form was opened and filled in, so that the refusal comes at saving
  // and the typed text is at stake.
  for (const { _id } of app.find(UserGroups)) app.refuse(_id, 'offers', 'edit')
  await page.locator('.saveData').click()
  await expect(page.getByText('You do not have permission for this')).toBeVisible()
  await expect(note).toHaveValue('In two parts')
})

test('an offer is downloaded as PDF, also where the logo cannot be had; letters that its font lacks are drawn', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  const [offer] = app.find(Offers)
  await openOffers(page, offer!.lead)
  // The first round lets the logo through, the second aborts its request. A PDF has to come in
  // both.
  for (const logo of ['there', 'missing']) {
    if (logo === 'missing') await page.route('**/profile_images/**', route => route.abort())
    const download = page.waitForEvent('download')
    await page.getByRole('button', { name: 'Download as PDF' }).click()
    // Whom it is for tells it from others with the same number.
    expect((await download).suggestedFilename().split(', ')).toEqual([offer!.name, expect.stringMatching(/.+\.pdf$/)])
  }
  // Waits until the page shows the new note, as the PDF is made from there on. Reading as `latin1`
  // turns each byte into one character, so binary parts do no harm and the entry that marks an
  // image in a PDF can be searched for as text.
  const hasPicture = async (note: string) => {
    app.put(Offers, { ...offer!, note })
    await expect(page.getByText(note)).toBeVisible()
    const download = page.waitForEvent('download')
    await page.getByRole('button', { name: 'Download as PDF' }).click()
    return readFileSync(await (await download).path(), 'latin1').includes('/Subtype /Image')
  }
  // The logo's request is still being aborted here, so an image in the file comes from the
  // letters. Latin and Cyrillic ones need none; the Georgian ones below do.
  expect(await hasPicture('Çay, чай')).toBe(false)
  expect(await hasPicture('ჩაი')).toBe(true)
})

test('the offer of a closed deal names the places and has the logo of that day', async ({ app }) => {
  const closed = new Set(app.find(Deals, { status: true }).map(({ _id }) => _id))
  // Besides the closed deal, the first line must name a store, because it is the store's old name
  // that is looked for.
  const offer = app.find(Offers).find(({ lead, products }) => closed.has(lead) && products[0]?.store)!
  const [store] = app.find(Stores, { _id: offer.products[0]!.store! })
  app.put(Stores, { ...store!, name: 'Renamed' })
  const [company] = app.find(Tenants, { _id: demoTenant })
  // Store and logo change only after the deal was closed. `store` and `company` keep the earlier
  // values, with which the page and the PDF are compared.
  app.put(Tenants, { ...company!, profile: { ...company!.profile, logo: undefined } })
  const page = await app.signIn('demo')
  await openOffers(page, offer.lead)
  await expect(page.getByRole('link', { name: store!.name }).first()).toBeVisible()
  // Set up before the click and awaited after it. If the PDF did without the former logo, the wait
  // would run out and the test fail.
  const logo = page.waitForRequest(`**/profile_images/**${company!.profile.logo}**`)
  await page.getByRole('button', { name: 'Download as PDF' }).click()
  await logo
})
