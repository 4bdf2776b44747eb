/*
 * Tests the softphone, which runs in a frame of its own inside the page. Some tests connect
 * browsers to a telephony server and measure the sound that arrives. One plays the server itself:
 * it answers the phone's JSON messages, sends calls of its own and stops the page's clock to test
 * presses that come too early. Settings go into the store before a page signs in, and the phone
 * picks them up from there.
 */
import type { Page } from '@playwright/test'
import { Contacts } from 'backend/contacts/kinds'
import { demoTenant } from 'backend/demo/people'
import { Calls } from 'backend/platform/correspondence'
import { Tenants } from 'backend/platform/kinds'
import type { ContactRecord } from 'model/contacts/contacts'
import { findChromium } from '../scripts/chromium'
import { type App, expect, test } from './app'

// The autoplay switch matters to loudness too: an AudioContext that starts without a press could
// otherwise stay suspended and read silence.
test.use({
  launchOptions: {
    executablePath: findChromium(),
    // A microphone that beeps, and nobody who has to allow it.
    args: [
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      '--autoplay-policy=no-user-gesture-required',
    ],
  },
})

/** The company has a telephony server for softphones. */
function connect(app: App) {
  const [tenant] = app.find(Tenants, { _id: demoTenant })
  // The identities are kept, because the tests dial people by extensions such as 102. The rest of
  // the settings is replaced, not merged.
  const { identities } = tenant!.sipSettings!
  const server = { server: 'wss://phone.example/verto', sipRegistrar: { host: 'phone.example' } }
  app.put(Tenants, { ...tenant!, sipSettings: { provider: 'sip2', ...server, identities } })
}

/**
 * The frame is looked up at each use, so the result still works after the page reloads.
 */
const phoneOf = (page: Page) => page.frameLocator('[name=callFrame]')

/** How loud the other side is just now. */
const loudness = (page: Page) =>
  page.frame({ name: 'callFrame' })!.evaluate(async () => {
    // The sound of the other side plays through this element. It has a stream only once a call is
    // connected.
    const { srcObject } = document.querySelector<HTMLAudioElement>('#webcam')!
    const context = new AudioContext()
    const analyser = context.createAnalyser()
    context.createMediaStreamSource(srcObject as MediaStream).connect(analyser)
    const samples = new Float32Array(analyser.fftSize)
    let loudest = 0
    // Twenty readings 60 ms apart listen for about 1.2 seconds. The microphone beeps with pauses,
    // and a single reading could fall into one.
    for (let round = 0; round < 20; round++) {
      await new Promise(resolve => setTimeout(resolve, 60))
      analyser.getFloatTimeDomainData(samples)
      // Samples swing around zero, so the highest one is the peak. Starting from 0 makes silence
      // come out as 0.
      loudest = Math.max(loudest, ...samples)
    }
    // Polling calls this again and again, and each call opens a context. Left open they would pile
    // up in the page.
    await context.close()
    return loudest
  })

test('two colleagues hear each other, hold the call and hang up', async ({ app }) => {
  connect(app)
  const [caller, called] = [await app.signIn('demo'), await app.signIn('manager')]
  // The phone of the called side has to be online before anybody dials it. It is still closed, so
  // being attached is all that can be asked.
  await expect(phoneOf(called).locator('#online')).toBeAttached()
  await caller.locator('.chat-launcher').click()
  const phone = phoneOf(caller)
  await phone.locator('#ext').fill('102')
  await phone.locator('#ext').press('Enter')

  // Nobody has opened the phone on this page; the incoming call brings it up.
  await phoneOf(called).locator('#ansbtn').click()
  await expect(phone.locator('#calltitle')).toHaveText('Talking to: 102')
  for (const page of [caller, called]) await expect.poll(() => loudness(page)).toBeGreaterThan(0.01)

  await phone.locator('#hold').click()
  await expect(phone.locator('#callOnHold')).toBeVisible()
  // Polled, because a measurement begun just before the hold may still catch the last beep.
  await expect.poll(() => loudness(called)).toBeLessThan(0.001)
  await phone.locator('#resumeCall').click()
  await expect.poll(() => loudness(called)).toBeGreaterThan(0.01)

  await phoneOf(called).locator('#hupbtn').click()
  await expect(phone.locator('#main_info')).toHaveText('Call ended')
  // Takes the one newest call. It is read without a retry, so it must be stored by the time the
  // caller sees that the call has ended.
  const [stored] = app.backend.store.entries(Calls, demoTenant).newest({}, 0, 1)
  expect(stored).toMatchObject({ callStatus: 'internal', disposition: 'answered', userNumber: '101', number: '102' })
  // The next number takes the place of the last one.
  await phone.locator('#ext').click()
  // The field still holds 102. A click and typing must give 103, not 102103.
  await caller.keyboard.type('103')
  await expect(phone.locator('#ext')).toHaveValue('103')
})

test('a server of the company’s own is spoken to as it expects; a second caller waits beside the first and can be declined', async ({
  app,
}) => {
  const [tenant] = app.find(Tenants, { _id: demoTenant })
  const sipRegistrar = { host: 'phone.company.test', port: '5066' }
  const identities = [{ _id: 'one', username: '101', secret: 'secret', userId: 'demoUserdemo' }]
  app.put(Tenants, {
    ...tenant!,
    sipSettings: { provider: 'sip2', server: 'wss://phone.company.test/verto', sipRegistrar, identities },
  })
  const page = await app.signIn('demo')
  // Keeps all that the phone sends: its own requests, which have a method, and its answers to the
  // server, which have a result.
  const heard: { method?: string; result?: unknown; params?: Record<string, unknown> }[] = []
  // A frame that is just loading takes no clock.
  await expect(phoneOf(page).locator('#hupbtn')).toBeAttached()
  await page.clock.install()
  /** Who is on the line has changed, and whoever presses has read it. */
  const read = () => page.clock.fastForward(1_000)
  // Does nothing until the phone connects; then it is replaced by a function that sends through
  // that socket.
  let tell = (_method: string, _params: object) => {}
  let isHeld = false
  // Only sockets opened after this are caught, hence the reload further down.
  await page.routeWebSocket('wss://phone.company.test/verto', socket => {
    tell = (method, params) => socket.send(JSON.stringify({ jsonrpc: '2.0', id: 7, method, params }))
    socket.onMessage(text => {
      const message = JSON.parse(String(text))
      heard.push(message)
      // Each toggle turns the state round before the reply is built, so the reply tells the new
      // state.
      if (message.params?.action === 'toggleHold') isHeld = !isHeld
      const result = { holdState: isHeld ? 'held' : 'active' }
      // Only requests get a reply. The phone's answers to tell have no method, and replying to
      // those would confuse the exchange.
      if (message.method) socket.send(JSON.stringify({ jsonrpc: '2.0', id: message.id, result }))
    })
  })
  await page.reload()
  const phone = phoneOf(page)
  await expect(phone.locator('#online')).toBeAttached()
  // Undefined as long as no such request has come, which lets the polls go on waiting.
  const last = (method: string) => heard.findLast(message => message.method === method)?.params
  await expect.poll(() => last('login')).toMatchObject({ login: '101@phone.company.test:5066', passwd: 'secret' })

  // Two contacts with a number are needed: the first rings, and the call is later passed on to the
  // second.
  const [{ phones, contactname }, colleague] = app.find(Contacts).filter(({ phones }) => phones.length > 0) as [
    ContactRecord,
    ContactRecord,
  ]
  // The caller's name is left empty, so the name on the phone can only come from the contact with
  // this number.
  tell('verto.invite', { callID: 'first', caller_id_number: phones[0]!.number, caller_id_name: '' })
  await expect(phone.locator('#callerInfoContactVal')).toHaveText(contactname)
  await phone.locator('#ansbtn').click()
  await expect
    .poll(() => last('verto.answer'))
    .toMatchObject({
      sdp: expect.stringContaining('m=audio'),
      dialogParams: { callID: 'first' },
    })
  // This number is shown as digits in the waiting place, while the first call keeps the title and
  // its contact.
  tell('verto.invite', { callID: 'second', caller_id_number: '0500149961', caller_id_name: '' })
  await expect(phone.locator('#waiting')).toContainText('050 014 99 61')
  await expect(phone.locator('#calltitle')).toHaveText(`Talking to: ${phones[0]!.number}`)
  await expect(phone.locator('#callerInfoContactVal')).toBeVisible()
  await phone.locator('#hold').click()
  await expect(phone.locator('#callOnHold')).toBeVisible()
  await expect(phone.locator('#waiting')).toContainText('050 014 99 61')
  // Time stands still from here, so the next two presses fall into the same moment, however slow
  // the test runs.
  await page.clock.pauseAt(Date.now() + 60_000)
  await phone.locator('#resumeCall').click()
  // It has come where "Resume" was: whoever presses twice ends nothing.
  await phone.locator('#hupbtn').click()
  // A second passes, after which the changed buttons take presses again.
  await read()
  await page.clock.resume()
  await phone.locator('#waiting button').click()
  // Declining must end the waiting call by its own id and leave the first one alone.
  await expect
    .poll(() => last('verto.bye'))
    .toMatchObject({ cause: 'CALL_REJECTED', dialogParams: { callID: 'second' } })
  await phone.locator('#keypad').getByText('5').click()
  await expect.poll(() => last('verto.info')).toMatchObject({ dtmf: '5', dialogParams: { callID: 'first' } })

  // Closed, the phone comes up by itself when somebody rings: whoever presses just there has meant the page.
  await page.locator('.chat-launcher').click()
  // The page's clock already runs about a minute ahead after the first pause, and it can only be
  // moved forward; so this goes two minutes ahead.
  await page.clock.pauseAt(Date.now() + 120_000)
  tell('verto.invite', { callID: 'unawares', caller_id_number: '0500149961', caller_id_name: '' })
  await phone.locator('#hupbtn').click()
  await page.clock.resume()
  tell('verto.bye', { callID: 'unawares' })
  await expect(phone.locator('#waiting')).toBeEmpty()
  // The last call that the phone itself ended is still the second one, so the press on the hang-up
  // button sent nothing.
  expect(last('verto.bye')).toMatchObject({ dialogParams: { callID: 'second' } })

  // The other side puts him through to somebody else.
  tell('verto.display', { callID: 'first', display_number: colleague.phones[0]!.number })
  await expect(phone.locator('#callerInfoContactVal')).toHaveText(colleague.contactname)
  await expect(page.getByRole('button', { name: `Hang up: ${colleague.contactname}` })).toBeVisible()

  await phone.locator('#completexferbtn2').click()
  await phone.locator('#xferto').fill('102')
  await phone.locator('#completexferbtn').click()
  await expect.poll(() => last('verto.modify')).toMatchObject({ action: 'transfer', destination: '102' })
  tell('verto.bye', { callID: 'first' })
  await expect(phone.locator('#main_info')).toHaveText('Call ended')
  // Each message of the server was answered.
  expect(heard.filter(({ result }) => result)).toHaveLength(6)

  // A wrong number: the first press ends the call.
  await phone.locator('#ext').fill('103')
  await phone.locator('#ext').press('Enter')
  await phone.locator('#hupbtn').click()
  await expect(phone.locator('#main_info')).toHaveText('Call ended')

  await phone.locator('#ext').fill(phones[0]!.number)
  // The phone has just changed to the end of a call, so a second must pass before its call button
  // is pressed.
  await read()
  await phone.locator('#callbtn').click()
  await expect(phone.locator('#callerInfoContactVal')).toHaveText(contactname)
  await expect(phone.locator('#callerInfoContactVal')).toBeVisible()

  // Whoever called meanwhile moves up, and whoever loses his extension keeps it as long as that call.
  const hangUp = (name: string) => page.getByRole('button', { name: `Hang up: ${name}` })
  tell('verto.invite', { callID: 'third', caller_id_number: '0500149961', caller_id_name: '' })
  await expect(phone.locator('#waiting')).toContainText('050 014 99 61')
  // The extension now belongs to the colleague, while one call is active and another one waits.
  const passedOn = identities.map(identity => ({ ...identity, userId: 'demoUsermanager' }))
  app.put(Tenants, { ...tenant!, sipSettings: { ...tenant!.sipSettings!, provider: 'sip2', identities: passedOn } })
  // The order counts: the waiting caller gets a hang-up button only after the active call has
  // ended. Each new button needs its second before it is pressed.
  for (const name of [contactname, '050 014 99 61']) {
    await hangUp(name).waitFor()
    await read()
    await hangUp(name).click()
  }
  await expect(phone.getByText('No call service login information received')).toBeVisible()
})

test('in a conference people see who is there, and write to each other', async ({ app }) => {
  connect(app)
  const pages = [await app.signIn('demo'), await app.signIn('manager')]
  for (const page of pages) {
    await page.locator('.chat-launcher').click()
    await phoneOf(page).locator('#ext').fill('3000')
    await phoneOf(page).locator('#callbtn').click()
    await expect(phoneOf(page).locator('#message')).toBeVisible()
  }
  // Both are in the room before anything is counted, so the first page must show 2 and not just
  // itself.
  const [first, second] = pages.map(phoneOf)
  await expect(first!.locator('#conf_count')).toHaveText('2')
  // The tags have to arrive as readable characters. Taken as markup they would vanish from the
  // text that is compared.
  await second!.locator('#chatmsg').fill('<b>Salam</b>')
  await second!.locator('#chatmsg').press('Enter')
  await expect(first!.locator('#chatwin')).toContainText('<b>Salam</b>')
  for (const page of pages) await expect.poll(() => loudness(page)).toBeGreaterThan(0.01)
})

test('without a number or a microphone nobody is called, and the phone says why', async ({ app }) => {
  connect(app)
  const page = await app.signIn('demo')
  // Runs before the page's own scripts, in its frames too, but only from the next load on; hence
  // the reload.
  await page.addInitScript(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('None', 'NotFoundError'))
  })
  await page.reload()
  await page.locator('.chat-launcher').click()
  await phoneOf(page).locator('#callbtn').click()
  await expect(phoneOf(page).getByText('Wrong number')).toBeVisible()
  await phoneOf(page).locator('#ext').fill('102')
  await phoneOf(page).locator('#callbtn').click()
  await expect(phoneOf(page).locator('#errordisplay')).toContainText('No microphone')
  // The field for the number is still there, so the failed attempt has not left the phone in a
  // call.
  await expect(phoneOf(page).locator('#ext')).toBeVisible()
})
