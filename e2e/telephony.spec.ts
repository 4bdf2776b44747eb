import { Contacts } from 'backend/contacts/kinds'
import { demoTenant } from 'backend/demo/people'
import { CompanyMe } from 'backend/platform/me'
import { RunningCalls } from 'backend/telephony/kinds'
import { tellCall } from 'backend/telephony/runningCalls'
import { expect, test } from './app'

test('a click on a number calls it; the call stays while one reads on, and ends in every window', async ({ app }) => {
  const page = await app.signIn('manager')
  await page.clock.install()
  const contact = app.find(Contacts).find(({ phones, company }) => /[0-5]$/.test(phones[0]?.number ?? '') && company)!
  await page.goto(`/contact/${contact._id}`)
  await page.locator('main [data-phone]').first().click()
  const panel = page.locator('#phone')
  await expect(panel).toContainText('Connecting')
  await expect(panel.getByRole('link', { name: contact.contactname })).toBeVisible()

  const other = await page.context().newPage()
  await other.goto('/task')
  await expect(other.locator('#phone')).toContainText(contact.contactname)
  // Whoever wants to hang up when the other side has just done so calls nobody.
  const isLate = page.evaluate(
    () =>
      new Promise<boolean>(done => {
        const observer = new MutationObserver(() => {
          const button = document.querySelector('#btn-call')
          if (!button) return
          observer.disconnect()
          done(!button.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1 })))
        })
        observer.observe(document.body, { childList: true, subtree: true })
      }),
  )
  await page.clock.fastForward(1_000)
  await other.locator('#hangUp').click()
  expect(await isLate).toBe(true)
  await expect(page.locator('#displayText')).toHaveValue(contact.phones[0]!.number)
  // A whole browser draws no frames of a page behind another tab, and so no alert.
  await page.bringToFront()

  // In a list the number dials, and the rest of the row opens the record.
  await page.goto('/leads')
  await page.locator('tbody [data-phone]').first().click()
  await expect(panel).toContainText('Connecting')
  await expect(page).toHaveURL(/\/leads/)
  // An alert leaves the call in the top bar in reach.
  await page.setViewportSize({ width: 1024, height: 844 })
  await page.locator('tbody [data-phone]').nth(1).click()
  await expect(page.locator('.toast')).toHaveCSS('opacity', '1')
  const alert = (await page.locator('.toast').boundingBox())!
  const call = (await page.getByTitle(/Connecting|Ringing/).boundingBox())!
  expect(alert.x + alert.width).toBeLessThanOrEqual(call.x)
})

test('the last number stays, to be called again or corrected; the next one takes its place', async ({ app }) => {
  const page = await app.signIn('manager')
  await page.clock.install()
  await page.goto('/contacts')
  const calls = page.locator('tbody [data-phone]')
  await calls.first().waitFor()
  // Nobody has to wait before he ends a call that he has begun.
  await page.clock.pauseAt(Date.now() + 60_000)
  const number = page.locator('#displayText')
  const atEnd = { position: { x: 270, y: 20 } }
  const zero = page.locator('#longPressZero')
  async function drawOverEnd() {
    await number.hover(atEnd)
    await page.mouse.down()
    await number.hover({ position: { x: 200, y: 20 } })
    await page.mouse.up()
  }
  for (const [type, text] of [
    [() => number.click().then(() => page.keyboard.type('055')), /^055$/],
    [() => zero.click(), /^0$/],
    [() => number.click().then(() => zero.click()), /^0$/],
    // The first press shows that all of it is marked, and the next one places the cursor.
    [() => number.click().then(() => number.click(atEnd).then(() => zero.click())), /^\+?\d[\d ]{11,}0$/],
    [() => number.press('End').then(() => page.keyboard.type('9')), /^\+?\d[\d ]{11,}9$/],
    [() => number.click().then(() => drawOverEnd().then(() => page.keyboard.type('9'))), /^\+?\d[\d ]{7,}9$/],
  ] as const) {
    await calls.first().click()
    await page.locator('#hangUp').click()
    await expect(number).toHaveValue(/\d{2}$/)
    await type()
    await expect(number).toHaveValue(text)
  }
})

test('whoever presses "Call" just as a customer calls rejects him only once he has read what he presses', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  await page.clock.install()
  await page.goto('/task')
  await page.locator('.chat-launcher').click()
  await page.locator('#displayText').fill('050 123 45 67')
  const { x, y, width, height } = (await page.locator('#btn-call').boundingBox())!
  const device = await page.context().newCDPSession(page)
  /** As somebody in a hurry does it, whose presses the browser counts. */
  async function press(clickCount: number) {
    const place = { x: x + width / 2, y: y + height / 2, button: 'left', clickCount } as const
    for (const type of ['mousePressed', 'mouseReleased'] as const)
      await device.send('Input.dispatchMouseEvent', { ...place, type })
  }
  await page.clock.pauseAt(Date.now() + 60_000)
  const about = { isIncoming: true, number: '0551234567' }
  tellCall(new CompanyMe(app.backend, demoTenant), '101', { name: 'first', state: 'callStatusRingRing', about })
  const hangUp = page.locator('#hangUp')
  await hangUp.waitFor()
  await page.clock.runFor(300)
  await press(1)
  await expect(hangUp).toHaveAttribute('aria-busy', 'false')
  await page.clock.runFor(450)
  await press(2)
  await expect(hangUp).toHaveCount(0)

  // A double click on "Call" does not end what it has begun, and the next press does.
  await page.clock.runFor(1_000)
  await press(1)
  await hangUp.waitFor()
  await press(2)
  await expect(hangUp).toHaveAttribute('aria-busy', 'false')
  await press(1)
  await expect(hangUp).toHaveCount(0)

  // Once he has closed the phone, it comes up by itself with what is new about his call, and with the next one that he
  // dials on his desk: he has meant the page.
  await page.clock.runFor(1_000)
  await press(1)
  await hangUp.waitFor()
  const [own] = app.find(RunningCalls, { _id: '101' })
  for (const news of [
    { name: own!.calls[0]!._id, state: 'callStatusRinging' },
    { name: 'desk', state: 'callStatusConnecting', about: { isIncoming: false, number: '0501234567' } },
  ] as const) {
    await page.locator('.chat-launcher').click()
    await expect(page.locator('#phone')).toBeHidden()
    await page.clock.runFor(1_000)
    tellCall(new CompanyMe(app.backend, demoTenant), '101', news)
    await expect(hangUp).toBeVisible()
    await press(1)
    await expect(hangUp).toHaveAttribute('aria-busy', 'false')
    await page.clock.runFor(1_000)
    await press(1)
    await expect(hangUp).toHaveCount(0)
  }
})

test('a second caller is shown beside the first, and never takes his place', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.clock.install()
  const exchange = new CompanyMe(app.backend, demoTenant)
  const [first, second] = app.find(Contacts).filter(({ phones }) => phones.length > 0)
  const ring = (name: string, number: string) =>
    tellCall(exchange, '101', { name, state: 'callStatusRingRing', about: { isIncoming: true, number } })
  ring('first', first!.phones[0]!.number)
  const panel = page.locator('#phone')
  await expect(panel).toContainText(first!.contactname)
  // Pressed once more, his number shows the call, and nobody reads that he has to end it.
  await page.goto(`/contact/${first!._id}`)
  await page.locator('.chat-launcher').click()
  await expect(panel).toBeHidden()
  await page.locator('main [data-phone]').first().click()
  await expect(panel).toBeVisible()
  tellCall(exchange, '101', { name: 'first', state: 'callStatusInCall' })
  ring('second', second!.phones[0]!.number)
  await expect(panel.locator('#outgoingTimer')).toHaveText('00:00:01')
  await expect(panel.getByRole('link', { name: second!.contactname })).toBeVisible()
  await expect(panel.getByRole('link').first()).toHaveText(first!.contactname)
  // Whoever rings meanwhile moves nothing of the call, so each press in it counts.
  const place = await panel.locator('#hangUp').boundingBox()
  await page.clock.pauseAt(Date.now() + 60_000)
  ring('third', '0551234567')
  await expect(panel.getByRole('listitem')).toHaveCount(2)
  expect(await panel.locator('#hangUp').boundingBox()).toEqual(place)
  await panel.locator('#hangUp').click()
  await expect(panel.getByRole('link').first()).toHaveText(second!.contactname)
  // Nobody has told of its end: whoever sees it can end it.
  ring('withheld', 'anonymous')
  const hangUp = panel.getByRole('button', { name: 'Hang up: Withheld number' })
  await hangUp.waitFor()
  await page.clock.fastForward(1_000)
  await hangUp.click()
  await expect(panel).not.toContainText('Withheld number')

  // A panel without room shows the end of a call, and the beginning of a queue.
  await page.clock.fastForward(1_000)
  const queues = panel.locator('#queueChoose')
  await queues.click()
  await page.setViewportSize({ width: 1440, height: 240 })
  await expect(queues).toBeInViewport({ ratio: 1 })
})

test('root gives up one exchange and connects another; extensions that are fetched again keep their people', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  await page.goto('/callSettings')
  await page.getByRole('button', { name: 'Delete', exact: true }).click()
  await page.locator('#deleteSipConfig').click()
  await page.getByRole('link', { name: 'Azerizone' }).click()
  await page.locator('#publicKey').fill('key')
  await page.locator('#getExtensions').click()
  await expect(page.getByText('did not accept these keys')).toBeVisible()
  await page.locator('#privateKey').fill('secret')
  await page.locator('#getExtensions').click()
  await page.locator('#configureSip1 select').first().selectOption({ label: 'Murad Orucov' })
  await page.locator('#getExtensions').click()
  await page.locator('#configure').click()
  await expect(page.locator('#callEventUrl')).toHaveValue(/\/azerizone\/call\/event\?token=.{40}/)
  await expect(page.locator('#configureSip1 select').first()).toHaveValue('demoUsermurad')
})
