import type { Locator, Page } from '@playwright/test'
import { Deals, Tasks } from 'backend/platform/kinds'
import { expect, rows, test } from './app'

/** As a hand does it: the second click comes to the same place, once the first one has done its work. */
async function clickTwice(page: Page, wanted: Locator, firstHasWorked: () => Promise<unknown>) {
  const { x, y, width, height } = (await wanted.boundingBox())!
  await page.mouse.click(x + width / 2, y + height / 2)
  await firstHasWorked()
  await page.mouse.down({ clickCount: 2 })
  await page.mouse.up({ clickCount: 2 })
}

test('a second click is for what the first one has hit, not for what lies there by then', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/leads')
  const deals = app.find(Deals)
  const stages = page.locator('.leadStages')
  await clickTwice(page, rows(page).first().getByRole('rowheader').getByRole('link'), () => stages.waitFor())

  await page.goto('/task')
  const marks = page.locator('.doneTaskTable')
  const open = app.find(Tasks, { done: false })
  const first = await marks.first().getAttribute('id')
  await clickTwice(page, marks.first(), () => expect(page.locator(`#${first}.doneTaskTable`)).toHaveCount(0))

  // What the second clicks have done would be here by now.
  await page.reload()
  await marks.first().waitFor()
  expect(app.find(Tasks, { done: false })).toHaveLength(open.length - 1)
  expect(app.find(Deals)).toEqual(deals)
})
