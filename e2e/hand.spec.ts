/*
 * Checks that a press hits what the person aimed at, even when a list changes at that very moment.
 * The tests take positions or ids from the page, stop its clock with `holdTime`, change records
 * through `app` and then press, letting time pass only by `runFor`. The outcome is mostly read
 * from storage, because that shows which record was really changed. The clock has to be installed
 * before the page loads and paused only once the list is there.
 */
import type { Page } from '@playwright/test'
import { Notifications } from 'backend/activity/kinds'
import { Tasks } from 'backend/tasks/kinds'
import { delayingAnswers, expect, tabTo, test } from './app'

/** Presses a place as a mouse does or, on a phone, a finger. */
async function pressing(page: Page, isTouch: boolean) {
  // The mouse goes through Playwright itself. Touches are sent over the DevTools protocol, which
  // only Chromium browsers offer.
  if (!isTouch) return (x: number, y: number) => page.mouse.click(x, y)
  const device = await page.context().newCDPSession(page)
  await device.send('Emulation.setTouchEmulationEnabled', { enabled: true })
  // The protocol counts in seconds, hence the division. Each tap then moves its own time on by a
  // whole second, whatever the page's clock says.
  let timestamp = Date.now() / 1000
  return async (x: number, y: number) => {
    // Where the machine is quick, two taps would be a double one.
    timestamp++
    await device.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }], timestamp })
    await device.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp })
  }
}

/** From now on time passes as the test says, however busy the machine is. */
const holdTime = (page: Page) => page.clock.pauseAt(Date.now() + 60_000)

// Device, window width and the milliseconds of page time before each press. The width also decides
// about touch: 390 means a finger.
for (const [device, width, pace] of [
  ['a mouse', 1440, 400],
  ['a finger', 390, 400],
  // The list moves just as he presses.
  ['a slow finger', 390, 2_300],
] as const)
  test(`whoever ticks one task after the other with ${device} finishes those that he aims at`, async ({ app }) => {
    const page = await app.signIn('demo', { width, height: 900 })
    const delayAnswers = await delayingAnswers(page)
    const press = await pressing(page, width === 390)
    // Reads storage and not the page, so it tells which tasks were really finished.
    const done = () => app.find(Tasks, { done: true }).map(({ _id }) => _id)
    const before = done()
    await page.clock.install()
    await page.goto('/task')
    const marks = page.locator('[data-state=open][id], [data-state=late][id]')
    await marks.nth(4).waitFor()
    // The ids are fixed now because `marks` looks for unfinished tasks anew at every use and would
    // point to others after the first press.
    const wanted = await marks.evaluateAll(marks => marks.slice(0, 5).map(({ id }) => id))
    await holdTime(page)
    for (const [index, id] of wanted.entries()) {
      // The place is measured before the list learns about the last press, and the press goes to
      // these coordinates and not to the element. If the list moved in between, a different task
      // would be finished.
      const { x, y, width, height } = (await page.locator(`[id="${id}"]`).boundingBox())!
      // What became of the last one comes while the hand is on its way.
      delayAnswers(true)
      if (index > 0) await expect(page.locator(`[id="${wanted[index - 1]}"]`)).toHaveAttribute('data-state', 'done')
      await page.clock.runFor(pace)
      await press(x + width / 2, y + height / 2)
      // With 7 tasks done before, the third press (index 2) has to bring the number to 10.
      await expect.poll(() => done().length).toBe(before.length + index + 1)
    }
    delayAnswers(false)
    const finished = done().filter(id => !before.includes(id))
    // The order of finishing does not matter here, so both sides are sorted; a wrong task or an
    // additional one still shows.
    expect(finished.toSorted()).toEqual(wanted.toSorted())
    // Once he has stopped, the open ones come first again.
    await page.clock.resume()
    await expect(page.locator('main [id][data-state]').first()).not.toHaveAttribute('data-state', 'done')
  })

for (const [what, second] of [
  ['a task comes in', false],
  ['one task comes in after the other', true],
] as const)
  test(`whoever comes to the list just as ${what} finishes the one that he aims at, also with a slow press`, async ({
    app,
  }) => {
    const page = await app.signIn('demo')
    await page.clock.install()
    await page.goto('/task')
    const [task] = app.find(Tasks, { responsibleUser: 'demoUserdemo', done: false })
    // Puts in a copy of an existing task under its own id, and waits until the page shows it, so
    // that what follows really happens after the arrival.
    const add = async (_id: string) => {
      app.put(Tasks, { ...task!, _id, deadline: new Date(2020, 0, 1) })
      await page.locator(`[id="${_id}"]`).waitFor()
    }
    const wanted = page.locator('main [data-state=open][id], main [data-state=late][id]').nth(2)
    const id = await wanted.getAttribute('id')
    await holdTime(page)
    // In this case one task arrives before the place is measured and another after it, 300
    // milliseconds of page time later.
    if (second) {
      await add('first')
      await page.clock.runFor(300)
    }
    const { x, y, width, height } = (await page.locator(`[id="${id}"]`).boundingBox())!
    await add('last')
    await page.clock.runFor(200)
    await page.mouse.move(x + width / 2, y + height / 2)
    // The button stays down for 300 milliseconds of page time, so a list that moved between down
    // and up would lose the press.
    await page.mouse.down()
    await page.clock.runFor(300)
    await page.mouse.up()
    await expect.poll(() => app.find(Tasks, { _id: id!, done: true })).toHaveLength(1)
  })

test('in Safari, whoever has just closed a menu of the system finishes the task that he presses, too', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  await page.clock.install()
  // It tells of such a press by `mousedown` alone.
  await page.addInitScript(() =>
    addEventListener('pointerdown', event => event.isTrusted && event.stopImmediatePropagation(), true),
  )
  // The script above runs at each page load before the page's own code, so it has to be added
  // before this line. Its listener is then the first on the window and keeps real `pointerdown`
  // events from all later ones.
  await page.goto('/task')
  const marks = page.locator('main [data-state=open][id], main [data-state=late][id]')
  await marks.nth(2).waitFor()
  await holdTime(page)
  const [task] = app.find(Tasks, { responsibleUser: 'demoUserdemo', done: false })
  app.put(Tasks, { ...task!, _id: 'new', deadline: new Date(2020, 0, 1) })
  await page.locator('#new').waitFor()
  await page.clock.runFor(4_000)
  // Read only after the new task has arrived, as the third place may belong to another task by
  // then.
  const id = await marks.nth(2).getAttribute('id')
  await marks.nth(2).click()
  await expect.poll(() => app.find(Tasks, { _id: id!, done: true })).toHaveLength(1)
})

test('what a colleague has done a moment before is not taken back', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.clock.install()
  await page.goto('/task')
  const id = await page.locator('main [data-state=open][id], main [data-state=late][id]').first().getAttribute('id')
  const mark = page.locator(`main [id="${id}"]`)
  await holdTime(page)
  // The hand is on the mark before the colleague's change comes in, so the coming click was meant
  // for a task still open.
  await mark.hover()
  const [task] = app.find(Tasks, { _id: id! })
  app.put(Tasks, { ...task!, done: true })
  await expect(mark).toHaveAttribute('data-state', 'done')
  await mark.click()
  // Waits until the click has been dealt with. Checked earlier, the state could still be the one
  // from before the click.
  await expect(mark).toHaveAttribute('aria-busy', 'false')
  await expect(mark).toHaveAttribute('data-state', 'done')
  await page.clock.runFor(1_000)
  // Somebody who has read it may do so, and correct himself at once.
  for (const done of [false, true]) {
    await mark.click()
    // The first click opens the task again, and whether it is then open or late depends on its
    // deadline, so both are accepted.
    await expect(mark).toHaveAttribute('data-state', done ? 'done' : /open|late/)
  }
})

test('whoever has ticked tasks by keyboard stands at the next one once they have gone', async ({ app }) => {
  const [task] = app.find(Tasks, { responsibleUser: 'demoUserdemo', done: false })
  // So many that those that are done leave the page.
  for (let day = 1; day < 30; day++) app.put(Tasks, { ...task!, _id: `day ${day}`, deadline: new Date(2020, 0, day) })
  const page = await app.signIn('demo')
  await page.clock.install()
  await page.goto('/task')
  const mark = (day: number) => page.locator(`[id="day ${day}"]`)
  await mark(1).focus()
  await holdTime(page)
  for (const day of [1, 2]) {
    // The clock stands still, so the task ticked first has not left yet when the next one is
    // reached by Tab.
    await tabTo(mark(day))
    await page.keyboard.press('Space')
    await expect(mark(day)).toHaveAttribute('data-state', 'done')
  }
  await page.clock.runFor(3_000)
  await expect(mark(2)).toHaveCount(0)
  // The focused mark has left the page by now, and a browser would leave the focus on nothing. The
  // page has to hand it to the next task.
  await expect(mark(3)).toBeFocused()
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
  // Dated the 1st to the 4th of January in this order, so the last name is the newest, until one
  // from the 9th comes in.
  for (const [index, name] of ['Tural', 'Leyla', 'Rauf', 'Nigar'].entries()) add(name, index + 1)
  const page = await app.signIn('demo')
  await page.clock.install()
  await page.goto('/notifications')
  const bin = (name: string) => page.getByRole('button', { name: `Delete notification: ${name}` })
  // Measured before anything changes. The press further down uses these numbers, moved 5 pixels in
  // from the corner.
  const { x, y } = (await bin('Leyla').boundingBox())!
  await holdTime(page)
  await bin('Nigar').click()
  add('Emil', 9)
  // The deleted row is still in the list but inert, and so keeps its space while the clock stands.
  await expect(page.locator('main li[inert]')).toContainText('Nigar')
  await page.mouse.click(x + 5, y + 5)
  await page.clock.resume()
  // Only when time runs again may the list change: the newcomer appears and the deleted row goes.
  await expect(bin('Emil')).toBeVisible()
  await expect(bin('Nigar')).toHaveCount(0)
  const left = app.find(Notifications).map(({ _id }) => _id)
  // Exactly the two whose bins were aimed at are missing. Had the rows moved, a different one
  // would have been deleted by the second press.
  expect(left.toSorted()).toEqual(['Emil', 'Rauf', 'Tural'])
})
