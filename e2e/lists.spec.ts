/*
 * Exercises the record lists: paging, sorting, columns, ticking and deleting, rights, and the
 * narrow layout for phones. Most tests rely on the size of the demo data, 420 contacts and 160
 * companies, and derive page numbers and totals from it. Small helpers find headers, turn pages
 * and measure widths; a second page or a direct change in the store shows whether an open list
 * keeps up. Locators are looked up anew at each use, so one constant can describe a row before and
 * after a change.
 */
import type { Locator, Page } from '@playwright/test'
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import { expect, pager, password, rows, test, total } from './app'

const header = (page: Page, name: string) => page.getByRole('columnheader', { name, exact: true })
const titles = (page: Page) => page.locator('thead th')
/**
 * The match is exact, since "1" would otherwise also fit 15, 16 and 17. It works only for a number
 * the pager shows at that moment.
 */
const turnTo = (page: Page, number: number) =>
  pager(page)
    .getByRole('button', { name: `${number}`, exact: true })
    .click()

/**
 * Rounded, because a laid-out width may be a fraction of a pixel and the tests compare whole
 * numbers.
 */
async function widthOf(cell: Locator) {
  return Math.round((await cell.boundingBox())!.width)
}

/**
 * Needs at least one ticked row, whose toolbar offers the deletion. It waits until the
 * confirmation has gone, so that the next step does not meet it; the new total is for the caller
 * to await.
 */
async function deleteTicked(page: Page) {
  await page.getByRole('toolbar').getByRole('button', { name: 'Delete' }).click()
  await page.locator('#deleteItems').click()
  await expect(page.locator('#deleteItems')).toHaveCount(0)
}

test('a page has 25 rows until the person wants more, also after a reload', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await expect(total(page)).toHaveText('Contacts 420')
  await expect(rows(page)).toHaveCount(25)
  // The page numbers 1, 2 and 3 read without spaces between them.
  await expect(pager(page)).toHaveText('123')

  // Page 4 has no button at first. Page 3 has to be opened before the pager moves on far enough to
  // offer it.
  await turnTo(page, 3)
  await turnTo(page, 4)
  await expect(pager(page)).toHaveText('345')
  // Page 4 at 25 rows begins after 3 × 25 = 75 records.
  await expect(page.getByText('76–100 of 420')).toBeVisible()
  await page.locator('#search-limit').getByText('50').click()
  await expect(rows(page)).toHaveCount(50)
  // Another page size moves the borders of the pages, so the list starts again from page 1.
  await expect(pager(page).locator('[aria-current]')).toHaveText('1')

  await page.reload()
  await expect(rows(page)).toHaveCount(50)
})

test('a click on a header sorts, a second one turns the order round and keeps the page', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  const name = header(page, 'Contact name and surname')
  const first = rows(page).first().getByRole('link').first()
  await name.click()
  await expect(name).toHaveAttribute('aria-sort', 'ascending')
  await expect(first).toHaveText(/^A/)
  await turnTo(page, 2)
  await name.click()
  await expect(name).toHaveAttribute('aria-sort', 'descending')
  // Still on page 2, which now holds names from the other end of the alphabet.
  await expect(first).toHaveText(/^Y/)
  await expect(pager(page).locator('[aria-current]')).toHaveText('2')
})

test('each person arranges the columns, and finds them so again', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await page.locator('#hide-fields').click()
  const entry = (field: string) => page.locator(`.hide-fields-drop [data-id="${field}"]`)
  await entry('emails').getByRole('checkbox').uncheck()
  await expect(header(page, 'E-mail')).toHaveCount(0)
  // Dropping an entry on another puts it in front of that one, so Tag comes before the column
  // without a title.
  await entry('tagIds').dragTo(entry('action'))
  await expect(titles(page).first()).toHaveText('Tag')
  await entry('company').getByRole('button').focus()
  // The first step leads past the hidden column.
  await page.keyboard.press('ArrowUp')
  // This second step passes the phone numbers, a visible column, and brings the company to index
  // 3, after Tag, the untitled column and the name.
  await page.keyboard.press('ArrowUp')
  await expect(titles(page).nth(3)).toHaveText('Company name')
  await page.keyboard.press('Escape')

  const phones = header(page, 'Phone numbers')
  const others = await widthOf(header(page, 'Category'))
  const edge = (await phones.locator('.grip').boundingBox())!
  // Four pixels into the grip, so that the press lands on it and not on its border.
  await page.mouse.move(edge.x + 4, edge.y + 4)
  await page.mouse.down()
  await page.mouse.move(edge.x - 60, edge.y + 4)
  // Far more than the column can give: the width has to stop at 80 instead of following the
  // pointer.
  await page.mouse.move(edge.x - 400, edge.y + 4)
  await page.mouse.up()
  await expect.poll(() => widthOf(phones)).toBe(80)

  await page.reload()
  // One comparison covers the hidden e-mail column, the dragged Tag and the company moved by
  // keyboard. It also waits until the table is drawn again, so the widths after it can be read
  // without polling.
  await expect(titles(page)).toHaveText([
    'Tag',
    '',
    'Contact name and surname',
    'Company name',
    'Phone numbers',
    'Category',
    'Responsible user',
    'Added date',
  ])
  expect(await widthOf(phones)).toBe(80)
  expect(await widthOf(header(page, 'Category'))).toBe(others)
})

test('a wide window shows e-mail addresses whole; from the first pull on each column stays as it is', async ({
  app,
}) => {
  const page = await app.signIn('demo', { width: 1920 })
  await page.goto('/contacts')
  const address = rows(page).getByRole('link', { name: 'ruslan.veliyev@' }).locator('span')
  // Text that is cut off has a scrollWidth greater than its clientWidth; a difference of 0 means
  // the address is shown in full.
  await expect.poll(() => address.evaluate(text => text.scrollWidth - text.clientWidth)).toBe(0)

  const emails = header(page, 'E-mail')
  const drawn = await widthOf(emails)
  const edge = (await header(page, 'Phone numbers').locator('.grip').boundingBox())!
  await page.mouse.move(edge.x + 4, edge.y + 4)
  await page.mouse.down()
  await page.mouse.move(edge.x - 26, edge.y + 4)
  // Measured while the button is still down: the pointer has gone 30 pixels left, from edge.x + 4
  // to edge.x - 26, and the neighbour must not take up the freed space.
  expect(await widthOf(emails)).toBe(drawn)
  await page.mouse.up()
  await page.reload()
  await expect.poll(() => widthOf(header(page, 'Phone numbers'))).toBe(138)
  // The e-mail column was never pulled itself, so its drawn width has to be kept along with that
  // of the pulled one.
  expect(await widthOf(emails)).toBe(drawn)
})

test('a click anywhere in its cell ticks a row, the whole height of the name opens it', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  const row = rows(page).first()
  // A point near the corner of the cell, not on the checkbox itself, has to tick the row.
  await row
    .locator('td')
    .first()
    .click({ position: { x: 3, y: 3 } })
  await expect(row.getByRole('checkbox')).toBeChecked()
  // Three pixels below the upper edge is above the text of the name, so the link has to fill the
  // height of its cell.
  await row
    .locator('td')
    .nth(1)
    .click({ position: { x: 20, y: 3 } })
  await expect(page).toHaveURL(/\/contact\//)
})

test('a list without records offers to add the first one', async ({ app }) => {
  app.remove(Contacts, app.find(Contacts))
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await expect(page.getByText('No contacts yet')).toBeVisible()
  await page.locator('#c-button--slide-right').click()
  await page.getByLabel('Contact name and surname').fill('aysel')
  // The form looks for contacts like the typed name. With the store emptied it has to say that
  // there are none.
  await expect(page.getByText('Nothing found')).toBeVisible()
})

test("a field of the company's own can be a column too", async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await page.locator('#hide-fields').click()
  await page.getByRole('checkbox', { name: 'Şəhər' }).check()
  await expect(titles(page).last()).toHaveText('Şəhər')
  // Not each contact needs a city. The negated count waits until at least one cell of the last
  // column shows one of the three.
  await expect(
    rows(page)
      .locator('td:last-child')
      .filter({ hasText: /Bakı|Gəncə|Şəki/ }),
  ).not.toHaveCount(0)
  await page.reload()
  await expect(titles(page).last()).toHaveText('Şəhər')
})

test('the last column cannot be hidden', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/companies')
  await page.locator('#hide-fields').click()
  const shown = page.locator('.hide-fields-drop :checked')
  // count() does not wait: before the menu is drawn it would give 0 and the loop would end without
  // hiding anything.
  await shown.first().waitFor()
  // The locator matches only checked boxes, so after each uncheck the last match is another one,
  // until a single box is left.
  while ((await shown.count()) > 1) await shown.last().uncheck()
  await expect(shown).toBeDisabled()
  await expect(titles(page)).toHaveCount(1)
})

test('ticked rows are deleted for everybody who looks', async ({ app }) => {
  const page = await app.signIn('demo')
  const other = await app.signIn('demo')
  await Promise.all([page.goto('/contacts'), other.goto('/contacts')])
  const kept = rows(page).nth(3).getByRole('link').first()
  // The name is read now, because after the deletion the same locator would point at a different
  // row.
  const name = (await kept.textContent())!

  await page.getByRole('checkbox', { name: 'Select all' }).check()
  await rows(page).nth(3).getByRole('checkbox').uncheck()
  // 25 rows on the page less the one unticked again.
  await expect(page.getByText('24 selected')).toBeVisible()
  await deleteTicked(page)
  await expect(page.getByText('24 contacts deleted')).toBeVisible()
  await expect(total(page)).toHaveText('Contacts 396')
  // The three rows above the kept one are gone, so it moves from fourth to first place, and the
  // page fills up to 25 from the following records.
  await expect(rows(page).first()).toContainText(name)
  await expect(rows(page)).toHaveCount(25)
  await expect(page.locator('tbody :checked')).toHaveCount(0)
  // The other window has done nothing and was not reloaded; it has to learn of the deletion by
  // itself.
  await expect(total(other)).toHaveText('Contacts 396')
  await expect(rows(other).first()).toContainText(name)

  // No row of this page moves with the oldest contact.
  const age = ({ createdAt }: { createdAt: Date }) => createdAt.getTime()
  // Taken from the store directly, not through a page. Only the total can show the change, from
  // 396 to 395.
  app.remove(Contacts, [app.find(Contacts).reduce((a, b) => (age(a) < age(b) ? a : b))])
  await expect(total(other)).toHaveText('Contacts 395')
})

test('whoever may only look finds no way to change anything', async ({ app }) => {
  app.refuse('sellers', 'contacts', 'add', 'edit', 'delete', 'export')
  const numbers = app.find(Contacts).flatMap(({ phones }) => phones.map(({ number }) => number))

  const page = await app.signIn('seller')
  const received: string[] = []
  // Has to be set up before the list is opened, so that the frames that bring its records are
  // collected from the start.
  page.on('websocket', socket => socket.on('framereceived', ({ payload }) => received.push(String(payload))))
  await page.goto('/contacts')
  await expect(rows(page)).toHaveCount(25)
  await rows(page).first().getByRole('checkbox').check()
  await expect(page.getByText('1 selected')).toBeVisible()
  const main = page.getByRole('main')
  for (const name of ['New', 'Export', 'Import', 'Delete']) {
    // An action may be drawn as a button or as a link, so both are ruled out. The ticked row
    // matters for Delete, which is offered once something is selected.
    await expect(main.getByRole('button', { name })).toHaveCount(0)
    await expect(main.getByRole('link', { name, exact: true })).toHaveCount(0)
  }

  await page.locator('#hide-fields').click()
  await expect(page.locator('.hide-fields-drop')).toContainText('E-mail')
  // The menu of columns is open here, so the phone numbers must not even be offered.
  await expect(page.getByText('Phone numbers')).toHaveCount(0)
  // This check and the one for "contactname" guard the last line: without numbers to look for, or
  // without contact records in the traffic, it would pass and prove nothing.
  expect(numbers.length).toBeGreaterThan(400)
  const all = received.join()
  expect(all).toContain('contactname')
  // It is not enough that the page hides the numbers; they must not be sent to the browser at all.
  // Comparing with an empty list names those that were.
  expect(numbers.filter(number => all.includes(number))).toEqual([])
})

test('a name with markup stands there as it was typed, and leads to its card', async ({ app }) => {
  const contactname = '<b>x</b>'
  // A copy of an existing contact has the fields a list row needs; the new id and the present time
  // make it a separate, newest record.
  app.put(Contacts, { ...app.find(Contacts)[0]!, _id: 'marked', contactname, createdAt: new Date() })
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await expect(page.getByRole('link', { name: contactname, exact: true })).toHaveAttribute('href', '/contact/marked')
})

test('the list opens where it was left, or at the last page that still has rows', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await page.getByRole('button', { name: 'Last page' }).click()
  // 420 contacts at 25 a page make 17 pages, the last with 20 rows.
  await expect(pager(page)).toHaveText('151617')
  const menu = page.getByRole('navigation', { name: 'Menu' })
  await menu.getByRole('link', { name: 'Companies' }).click()
  await expect(total(page)).toHaveText('Companies 160')
  await menu.getByRole('link', { name: 'Contacts' }).click()
  await expect(page.getByText('401–420 of 420')).toBeVisible()
  await menu.getByRole('link', { name: 'Companies' }).click()

  const other = await app.signIn('demo')
  await other.goto('/contacts')
  // Each round deletes a full page of 25 while the first window shows the companies. Awaiting the
  // total keeps the second round from ticking rows that are about to go.
  for (const left of [395, 370]) {
    await other.getByRole('checkbox', { name: 'Select all' }).check()
    await deleteTicked(other)
    await expect(total(other)).toHaveText(`Contacts ${left}`)
  }
  await menu.getByRole('link', { name: 'Contacts' }).click()
  // The remembered page 17 no longer exists. 370 records fill 14 pages and 20 rows of a fifteenth,
  // so the list opens there instead of empty.
  await expect(page.getByText('351–370 of 370')).toBeVisible()
  await expect(rows(page)).toHaveCount(20)
})

test('whoever signs in next begins with a list of his own', async ({ app }) => {
  const page = await app.signIn('demo')
  // Found by its address, which does not depend on the language of whoever is signed in.
  const contacts = page.locator('nav a[href="/contacts"]')
  await contacts.click()
  await turnTo(page, 3)
  await expect(page.getByText('51–75 of 420')).toBeVisible()
  await page.locator('.logout').click()
  // The second person signs in by the form in the same window, without a page load by the test, so
  // a page number kept in memory would still be there to leak into this list.
  await page.locator('#user').fill('manager')
  await page.locator('#password').fill(password)
  await page.locator('#submit_form').click()
  await contacts.click()
  await expect(pager(page).locator('[aria-current]')).toHaveText('1')
})

test('the list stands where it was scrolled to', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  // With 50 rows a page there is a row of index 40, far enough down to need scrolling.
  await page.locator('#search-limit').getByText('50').click()
  const menu = page.getByRole('navigation', { name: 'Menu' })
  await rows(page).nth(40).scrollIntoViewIfNeeded()
  await menu.getByRole('link', { name: 'Companies' }).click()
  await expect(total(page)).toHaveText('Companies 160')
  await menu.getByRole('link', { name: 'Contacts' }).click()
  await expect(rows(page).nth(40)).toBeInViewport()
})

test('on a phone the list has two lines a record and a way to call', async ({ app }) => {
  const page = await app.signIn('demo', { width: 390, height: 844 })
  await page.goto('/contacts')
  const item = page.getByRole('main').getByRole('listitem').filter({ hasText: 'Ruslan Vəliyev' })
  await expect(item).toContainText('Göyərçin Tikinti · +994 51 014 24 20')
  // The number is shown in groups, but the link has to carry it without spaces.
  await expect(item.getByRole('link', { name: 'Call' })).toHaveAttribute('href', 'tel:+994510142420')
})

test('on a phone, too, deals say how they have ended', async ({ app }) => {
  // An open deal serves as the pattern for three new ones. Its status tells the outcome: true for
  // won, false for lost, null for undecided.
  const [open] = app.find(Deals, { status: null })
  const outcomes = { 'Won deal': true, 'Lost deal': false, 'Open deal': null }
  for (const [leadname, status] of Object.entries(outcomes))
    app.put(Deals, { ...open!, _id: leadname, leadname, status, createdAt: new Date() })
  const page = await app.signIn('demo', { width: 390, height: 844 })
  await page.goto('/leads')
  const item = (name: string) => page.getByRole('main').getByRole('listitem').filter({ hasText: name })
  // A plain string is compared with regard to case, so "Unsuccessful" would not satisfy this. The
  // pattern for the open deal ignores case and thereby excludes both words.
  await expect(item('Won deal')).toContainText('Successful')
  await expect(item('Lost deal')).toContainText('Unsuccessful')
  await expect(item('Open deal')).not.toContainText(/successful/i)
})

test('the keyboard gets past a table, and from there to what can be done with ticked rows', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await rows(page).first().getByRole('checkbox').check()
  const skip = page.getByRole('button', { name: 'Skip the table' })
  await skip.focus()
  // Without pressing the skip button, Tab goes on to the toolbar, which is there because a row is
  // ticked. Pressed, the button moves the place from which Tab continues behind the table, to the
  // choice of page size.
  await page.keyboard.press('Tab')
  await expect(page.getByRole('toolbar').locator(':focus')).toHaveCount(1)
  await skip.press('Enter')
  await page.keyboard.press('Tab')
  await expect(page.locator('#search-limit :focus')).toHaveCount(1)
})
