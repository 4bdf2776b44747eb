import type { Page } from '@playwright/test'
import { Notifications } from 'backend/activity/kinds'
import { Tasks } from 'backend/tasks/kinds'
import { delayingAnswers, expect, test } from './app'

/** Presses a place as a mouse does or, on a phone, a finger. */
async function pressing(page: Page, isTouch: boolean) {
  if (!isTouch) return (x: number, y: number) => page.mouse.click(x, y)
  const device = await page.context().newCDPSession(page)
  await device.send('Emulation.setTouchEmulationEnabled', { enabled: true })
  return async (x: number, y: number) => {
    await device.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] })
    await device.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }
}

const drawn = (page: Page) =>
  page.evaluate(() => new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done))))

for (const [device, width] of [
  ['a mouse', 1440],
  ['a finger', 390],
] as const)
  test(`whoever ticks one task after the other with ${device} finishes those that he aims at`, async ({ app }) => {
    const page = await app.signIn('demo', { width, height: 900 })
    const delayAnswers = await delayingAnswers(page)
    const press = await pressing(page, width === 390)
    const done = () => app.find(Tasks, { done: true }).map(({ _id }) => _id)
    const before = done()
    await page.goto('/task')
    const marks = page.locator('[data-state=open][id], [data-state=late][id]')
    await marks.nth(4).waitFor()
    const wanted = await marks.evaluateAll(marks => marks.slice(0, 5).map(({ id }) => id))
    for (const id of wanted) {
      const { x, y, width, height } = (await page.locator(`[id="${id}"]`).boundingBox())!
      // What became of the last one comes while the hand is on its way.
      await delayAnswers(true)
      await drawn(page)
      await press(x + width / 2, y + height / 2)
    }
    await delayAnswers(false)
    await expect
      .poll(() =>
        done()
          .filter(id => !before.includes(id))
          .toSorted(),
      )
      .toEqual(wanted.toSorted())
    // Once he has stopped, the open ones come first again.
    await expect(page.locator('main [id][data-state]').first()).not.toHaveAttribute('data-state', 'done')
  })

test('what is deleted or comes in from above moves nothing under the hand', async ({ app }) => {
  app.remove(Notifications, app.find(Notifications))
  const add = (object: string, day: number) =>
    app.put(Notifications, {
      _id: object,
      userId: 'demoUserdemo',
      lng_key: 'actions.contact.del',
      user: 'Kənan',
      object,
      read: false,
      createdAt: new Date(2026, 0, day),
    })
  for (const [index, name] of ['Tural', 'Leyla', 'Rauf', 'Nigar'].entries()) add(name, index + 1)
  const page = await app.signIn('demo')
  await page.goto('/notifications')
  const bin = (name: string) => page.getByRole('button', { name: `Delete notification: ${name}` })
  const { x, y } = (await bin('Leyla').boundingBox())!
  await bin('Nigar').click()
  add('Emil', 9)
  await expect(page.locator('main li[inert]')).toContainText('Nigar')
  await page.mouse.click(x + 5, y + 5)
  await expect(bin('Emil')).toBeVisible()
  await expect(bin('Nigar')).toHaveCount(0)
  const left = app.find(Notifications).map(({ _id }) => _id)
  expect(left.toSorted()).toEqual(['Emil', 'Rauf', 'Tural'])
})
