import type { Locator, Page } from '@playwright/test'
import { Deals } from 'backend/deals/kinds'
import { Tasks } from 'backend/tasks/kinds'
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

test('taps of an impatient finger do not reach the page behind a dialog', async ({ app }) => {
  const page = await app.signIn('demo', { width: 390, height: 844 })
  const device = await page.context().newCDPSession(page)
  await device.send('Emulation.setTouchEmulationEnabled', { enabled: true })
  await page.goto('/contact/demoContact258')
  await page.getByRole('button', { name: 'Delete' }).click()
  const cancel = page.getByRole('button', { name: 'Cancel' })
  // The dialog has risen.
  await cancel.hover()
  const { x, y, width, height } = (await cancel.boundingBox())!
  const start = Date.now() / 1000
  // So far apart that the browser takes each for a single one, as phones do.
  for (const [tap, aside] of [0, 22, 0].entries()) {
    const touchPoints = [{ x: x + width / 2 + aside, y: y + height / 2 }]
    const timestamp = start + tap * 0.45
    await device.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp })
    await device.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp })
    // It can be reached where the button was.
    await page.getByRole('link', { name: 'Tasks' }).hover()
  }
  await page.getByRole('button', { name: 'Activity' }).click()
  await expect(page.getByRole('tab', { name: 'Note', exact: true })).toBeVisible()
  await expect(page).toHaveURL(/demoContact258$/)
})
