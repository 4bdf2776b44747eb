/*
 * Drives the board views of deals and projects in a real browser and compares them with the
 * records of the test's own back-end. Tests sign in through the app fixture, open the board with
 * openBoard, and move cards by raw mouse steps or by keys. The outcome is then read in two ways:
 * expectations on locators wait until the page shows it, while app.find reads the store at that
 * very moment. app.put stands in for a colleague, as its changes reach pages that are already
 * open.
 */
import type { Locator, Page } from '@playwright/test'
import { Deals } from 'backend/deals/kinds'
import { Currencies } from 'backend/platform/kinds'
import { Projects } from 'backend/projects/kinds'
import { Pipelines } from 'backend/staged/kinds'
import { expect, test, total } from './app'

/**
 * Locators are looked up afresh at each use, so after a move names(page, 'meeting').nth(1) is
 * whatever card stands second by then. Texts needed later must be read before the move.
 */
const cards = (page: Page, stage: string) => page.locator(`.kanban-board[data-id="${stage}"] .kanban-item`)
const names = (page: Page, stage: string) => cards(page, stage).locator('.name_lead')

/**
 * Needs at least one card in the board, since the wait for the first one would otherwise run into
 * its timeout.
 */
async function openBoard(page: Page, path: string) {
  await page.goto(path)
  await page.locator('#pipeline').click()
  await page.locator('.kanban-item').first().waitFor()
}

/** Picks up a card, and lets it go over something that may only be there meanwhile. */
async function drag(page: Page, card: Locator, target: Locator, grip = card) {
  // Raw mouse moves neither scroll nor wait as a locator's click does, so the grip must already be
  // in view. The press falls 60 pixels in and 12 down from the corner of the grip, which may be a
  // part of the card; data-held is expected on the card itself.
  const from = (await grip.boundingBox())!
  await page.mouse.move(from.x + 60, from.y + 12)
  await page.mouse.down()
  // The press alone is not enough: the pointer travels 10 pixels right and 8 down before the card
  // counts as held. The target is measured only after that, because its box may not exist, or may
  // lie elsewhere, before.
  await page.mouse.move(from.x + 70, from.y + 20, { steps: 4 })
  await expect(card).toHaveAttribute('data-held')
  const to = (await target.boundingBox())!
  // Ends 4 pixels below the upper edge of the target, so that the card lands before it and not
  // after it: dropped on the second card, it becomes the second.
  await page.mouse.move(to.x + 60, to.y + 6, { steps: 4 })
  await page.mouse.move(to.x + 62, to.y + 4, { steps: 2 })
  await page.mouse.up()
}

test('a card that is dragged stands in its place for everybody; without the back-end it goes back', async ({ app }) => {
  const [page, other] = [await app.signIn('demo'), await app.signIn('manager')]
  await openBoard(page, '/leads')
  await openBoard(other, '/leads')
  const name = (await names(page, 'newRequest').first().textContent())!
  const [first, second] = await names(page, 'meeting').allTextContents()
  const card = cards(page, 'newRequest').first()
  // Nothing that stands on it is dragged in its place.
  await drag(page, card, cards(page, 'meeting').nth(1), card.locator('[data-phone]').first())
  // The column began as first, second; with the card dropped on the second it must read first,
  // name, second. The other page has done nothing but stay open, so it can only know this from the
  // back-end.
  for (const one of [page, other]) {
    await expect(names(one, 'meeting').nth(1)).toHaveText(name)
    await expect(names(one, 'meeting').nth(0)).toHaveText(first!)
    await expect(names(one, 'meeting').nth(2)).toHaveText(second!)
  }

  // The page is still open but can store nothing now. The card must return to the top of its
  // column, and a message must say why.
  await app.stopBackend()
  await drag(page, cards(page, 'meeting').first(), cards(page, 'offerSent').first())
  await expect(page.locator('.toast')).toContainText('connection')
  await expect(names(page, 'meeting').first()).toHaveText(first!)
})

test('a board that is pulled sideways in one go carries no card away', async ({ app }) => {
  const page = await app.signIn('demo')
  await openBoard(page, '/leads')
  const before = app.find(Deals)
  const board = page.locator('.kanban-container')
  const { x, y, width } = (await page.locator('.kanban-board[data-id=offerSent]').boundingBox())!
  // Starts 4 pixels to the right of the column, beside its cards. The pointer then jumps left to
  // 14, 28, 200 and 400 pixels from there, with no small steps between.
  await page.mouse.move(x + width + 4, y + 160)
  await page.mouse.down()
  for (const way of [14, 28, 200, 400]) await page.mouse.move(x + width + 4 - way, y + 160)
  await page.mouse.up()
  // Both checks are needed: unchanged deals alone would also be found if the pull had done nothing
  // at all.
  expect(await board.evaluate(({ scrollLeft }) => scrollLeft)).toBeGreaterThan(100)
  expect(app.find(Deals)).toEqual(before)
})

test('the keyboard moves a card, and keeps it in hand', async ({ app }) => {
  const page = await app.signIn('demo')
  await openBoard(page, '/leads')
  const card = names(page, 'newRequest').first()
  const name = (await card.textContent())!
  await card.focus()
  // Space picks the card up, the arrows take it one column on and one place down, from the top of
  // newRequest to place 2 of the next column. Places are announced from 1, so this is nth(1)
  // below.
  for (const key of [' ', 'ArrowRight', 'ArrowDown']) await page.keyboard.press(key)
  await expect(page.getByRole('status').filter({ hasText: 'place 2' })).toContainText('Görüş')
  await page.keyboard.press(' ')
  await expect(names(page, 'meeting').nth(1)).toHaveText(name)
  // The card now stands in another column, and the focus must have gone with it, or the next key
  // would go nowhere useful.
  await expect(names(page, 'meeting').nth(1)).toBeFocused()
})

test('a card on the place for won deals asks for the day; closed, it stands where it was', async ({ app }) => {
  const page = await app.signIn('demo')
  await openBoard(page, '/leads')
  const name = (await names(page, 'newRequest').first().textContent())!
  await drag(page, cards(page, 'newRequest').first(), page.locator('#won-lead'))
  const dialog = page.getByRole('dialog')
  await expect(dialog.locator('#createdAtDateInput')).toBeVisible()
  await dialog.getByRole('button', { name: 'Close' }).first().click()
  await expect(names(page, 'newRequest').first()).toHaveText(name)
  // The store is asked as well, since a card back in its place would not prove that the deal
  // stayed open.
  expect(app.find(Deals, { leadname: name, status: true })).toEqual([])
})

test('what a colleague closes while somebody holds it does not vanish without a word', async ({ app }) => {
  const page = await app.signIn('demo')
  await openBoard(page, '/leads')
  const card = cards(page, 'newRequest').first()
  const [deal] = app.find(Deals, { _id: (await card.getAttribute('data-eid'))! })
  // Both boxes are taken before the press, as the card will be gone by the time of the drop. The
  // steps of drag are written out here because the colleague's change has to come between holding
  // and letting go.
  const [from, to] = [(await card.boundingBox())!, (await cards(page, 'meeting').first().boundingBox())!]
  await page.mouse.move(from.x + 60, from.y + 12)
  await page.mouse.down()
  await page.mouse.move(to.x + 60, to.y + 20, { steps: 6 })
  await expect(card).toHaveAttribute('data-held')
  app.put(Deals, { ...deal!, status: true, endDay: new Date() })
  // Waits until the page has heard of the change; only then is the card let go, so that the drop
  // concerns a deal that is already closed.
  await expect(page.locator(`[data-eid="${deal!._id}"]`)).toHaveCount(0)
  await page.mouse.move(to.x + 60, to.y + 24, { steps: 2 })
  await page.mouse.up()
  await expect(page.locator('.toast')).toContainText('already been completed')
})

test('a board says what was searched for, and one click brings the other cards back', async ({ app }) => {
  const page = await app.signIn('demo')
  await openBoard(page, '/leads')
  const all = await total(page).textContent()
  const name = (await names(page, 'meeting').first().textContent())!
  await page.getByRole('main').getByRole('button', { name: 'Search' }).click()
  await page.keyboard.type(name)
  await page.keyboard.press('Enter')
  // A list of one text demands exactly one card in the column, not merely one that matches.
  await expect(names(page, 'meeting')).toHaveText([name])
  await expect(page.getByText(`“${name}”`)).toBeVisible()
  await page.getByRole('main').getByRole('button', { name: 'Reset' }).click()
  await expect(total(page)).toHaveText(all!)
})

test('the heading counts what the columns show', async ({ app }) => {
  const page = await app.signIn('demo')
  await openBoard(page, '/leads')
  const before = await total(page).textContent()
  const [pipeline] = app.find(Pipelines, { _id: 'sales' })
  const [first, ...lines] = pipeline!.lines
  // Archives the first stage and leaves the others in their order. Its column goes, and with it
  // the deals the heading had counted.
  app.put(Pipelines, { ...pipeline!, lines: [{ ...first!, archive: true }, ...lines] })
  await expect(page.locator(`[data-id="${first!._id}"]`)).toHaveCount(0)
  await expect(total(page)).not.toHaveText(before!)
  // count() does not wait, so it has to follow the two expectations that do; earlier it could
  // still count the old columns.
  const shown = await page.locator('.kanban-item').count()
  await expect(total(page)).toContainText(`${shown} · `)

  // One in another currency has left the board, which says where it is.
  const [deal] = app.find(Deals, { line: lines[0]!._id, status: null })
  const [euro] = app.find(Currencies, { name: 'EUR' })
  app.put(Deals, { ...deal!, currency: euro!._id })
  await expect(page.locator('#currency')).toContainText('EUR (1)')
})

test('whoever comes back from a deal finds the board as he left it', async ({ app }) => {
  const page = await app.signIn('demo', { width: 1024 })
  await openBoard(page, '/leads')
  await page.locator('#responsibleUser').selectOption({ label: 'Sevinc Bayramova' })
  const board = page.locator('#kanban')
  // The click on a card in the last column may scroll the board further by itself, so what is
  // checked after the return is more than 300, not exactly 400.
  await board.evaluate(element => element.scrollTo(400, 0))
  await page.locator('.kanban-board').last().locator('.name_lead').first().click()
  await expect(board).toHaveCount(0)
  await page.goBack()
  await expect(page.locator('#responsibleUser option:checked')).toHaveText('Sevinc Bayramova')
  await expect.poll(() => board.evaluate(({ scrollLeft }) => scrollLeft)).toBeGreaterThan(300)
})

test('a project that was not started asks for its days before it moves', async ({ app }) => {
  const [project] = app.find(Projects, { status: null, started: false, pipe: 'fitting', line: 'purchase' })
  const page = await app.signIn('demo')
  await openBoard(page, '/projects')
  const card = page.locator(`[data-eid="${project!._id}"]`)
  const dialog = page.getByRole('dialog')
  // Planning is the column to the left of purchase. Dropping there only opens the dialog, and
  // closing it must leave the project where it was.
  await drag(page, card, cards(page, 'planning').first())
  await dialog.getByRole('button', { name: 'Close' }).first().click()
  await expect(page.locator(`[data-id="purchase"] [data-eid="${project!._id}"]`)).toBeVisible()

  await card.locator('.name_lead').focus()
  for (const key of [' ', 'ArrowLeft', ' ']) await page.keyboard.press(key)
  await expect(dialog).toBeVisible()
  await page.keyboard.press('Escape')
  // Leaving the dialog by Escape must give the focus back to the card from which the keyboard
  // came.
  await expect(page.locator('[data-id="purchase"]').locator(card).locator('.name_lead')).toBeFocused()

  await drag(page, card, cards(page, 'planning').first())
  await dialog.locator('.startProjectWithDate').click()
  await expect(page.locator(`[data-id="planning"] [data-eid="${project!._id}"]`)).toBeVisible()
  const stored = () => app.find(Projects, { _id: project!._id })
  // Asked repeatedly, since the page may show the move before it is stored. The start and the new
  // stage must both have arrived.
  await expect.poll(stored).toMatchObject([{ started: true, line: 'planning' }])
})

test('the choice of the board is found again elsewhere; a phone and a link from a dashboard show the list', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  await openBoard(page, '/leads')
  // The same person in a second browser with nothing but a login token, so the choice of the board
  // can only come from the back-end.
  const elsewhere = await app.signIn('demo')
  await elsewhere.goto('/leads')
  await expect(elsewhere.locator('.kanban-item').first()).toBeVisible()
  await elsewhere.goto('/leads?type=dash&pipe=wholesale')
  await expect(elsewhere.locator('tbody tr').first()).toBeVisible()
  const open = app.find(Deals, { status: null, pipe: 'wholesale' }).length
  await expect(total(elsewhere)).toHaveText(`Deals ${open}`)
  const phone = await app.signIn('demo', { width: 390, height: 844 })
  await phone.goto('/leads')
  await expect(phone.locator('main li').first()).toBeVisible()
  // Checked after a list entry is visible, because a page that is still empty has no cards either.
  await expect(phone.locator('.kanban-item')).toHaveCount(0)
})
