/*
 * Drives a browser through login, password reset and logout, and through what can go wrong on the
 * way: a full disk, a stopped back-end, a login ended elsewhere. The pages are worked as a person
 * would work them, while the app fixture reaches into the back-end behind them to change settings,
 * records and sessions or to read the mail. Tests that begin signed in get their page from
 * app.signIn; the others fill the login form themselves.
 */
import type { Page } from '@playwright/test'
import { Users } from 'backend/platform/kinds'
import { hashToken } from 'backend/platform/secrets'
import { expect, password, test, total } from './app'

test('signed out, every page leads to the login page and shows nothing of itself', async ({ page }) => {
  await page.goto('/contacts')
  await expect(page).toHaveURL(/\/login$/)
  await expect(page.locator('.login_form')).toBeVisible()
})

test('a kept login that has ended leads there too, and leaves no list open', async ({ page }) => {
  // Ids of the lists that the page has asked for and not yet given back: subscribing to 1 and 2
  // and then unsubscribing from both leaves it empty.
  const open = new Set<number>()
  page.on('websocket', socket =>
    socket.on('framesent', ({ payload }) => {
      // A frame holds one message or an array of them; the brackets with flat make a list of
      // either.
      for (const { subscribe, unsubscribe } of [JSON.parse(String(payload))].flat())
        if (subscribe) open.add(subscribe)
        else open.delete(unsubscribe)
    }),
  )
  // Runs before the scripts of the page, so their first look for a kept login already finds this
  // one.
  await page.addInitScript(() => localStorage.setItem('loginToken', 'ended'))
  // Waiting begins before the page is opened, as the socket may send during the load. Without a
  // frame the empty set at the end would prove nothing.
  const asked = page.waitForEvent('websocket').then(socket => socket.waitForEvent('framesent'))
  await page.goto('/contacts')
  await asked
  await expect(page.locator('.login_form')).toBeVisible()
  await expect(page.locator('.body')).toHaveCount(0)
  expect(open.size).toBe(0)
})

test('a person signs in after two wrong tries and stays signed in', async ({ page, app }) => {
  await page.goto('/login')
  await page.getByRole('button', { name: 'En' }).click()
  // Set while the login page is already open: the number must show without a restart, and its link
  // goes without the spaces.
  app.backend.settings.supportPhone = '+994 12 555 01 23'
  await page.getByText('Forgot password?').click()
  await expect(page.getByText('Contact number')).toHaveAttribute('href', 'tel:+994125550123')
  await page.goBack()
  // The first wrong try has both fields empty: both are marked, the upper one takes the focus, and
  // the refusal for a wrong name stays away.
  await page.locator('#submit_form').click()
  await expect(page.locator('#user')).toHaveClass(/error/)
  await expect(page.locator('#password')).toHaveClass(/error/)
  await expect(page.getByText('Password is required')).toBeVisible()
  await expect(page.locator('#user')).toBeFocused()
  const refusal = page.locator('.login_form').getByText('Username or email is wrong')
  await expect(refusal).toBeHidden()

  // The blanks and the capital stay in the field for the right password too, so the login has to
  // accept the name in spite of them.
  await page.locator('#user').fill(' Demo ')
  await page.locator('#password').fill('not it')
  await page.locator('#submit_form').click()
  await expect(refusal).toBeVisible()
  await expect(page.locator('#submit_form')).toBeEnabled()

  await page.locator('#password').fill(password)
  // Typing alone takes the old refusal away, before anything is sent again.
  await expect(refusal).toBeHidden()
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(/\/(dashboardV2)?$/)
  await expect(page.getByText('You logged in')).toBeVisible()
  await page.reload()
  await expect(page.locator('.body')).toBeVisible()
})

test('on a full disk people read why nothing is saved, and go on once there is space', async ({ page, app }) => {
  await page.goto('/login')
  await page.getByRole('button', { name: 'En' }).click()
  await page.locator('#user').fill('demo')
  await page.locator('#password').fill(password)
  const { storage } = app.backend.store
  const { write } = storage
  // Fails with the code that SQLite gives for a full disk, so that the login breaks off where it
  // wants to write.
  storage.write = () => {
    throw Object.assign(new Error('database or disk is full'), { code: 'SQLITE_FULL' })
  }
  try {
    await page.locator('#submit_form').click()
    await expect(page.getByText('The disk of the server is full')).toBeVisible()
  } finally {
    // Put back even if the expectation fails. The second press needs it, and sends the same fields
    // without typing them again.
    storage.write = write
  }
  await page.locator('#submit_form').click()
  await expect(page.locator('.body')).toBeVisible()
})

test('a forgotten password is replaced through the mail, once', async ({ page, app }) => {
  await page.goto('/login')
  await page.getByRole('button', { name: 'En' }).click()
  await page.getByText('Forgot password?').click()
  await page.locator('#forgotPasswordEmail').fill('  Seller@Tolvan.Example ')
  await page.locator('#submit_form').click()
  await expect(page.getByText('Sent to your email')).toBeVisible()
  // The link is the first run of characters without a blank that begins with http in the newest
  // mail.
  const link = app.backend.mailer.outbox.at(-1)?.text.match(/http\S+/)?.[0] ?? ''

  await page.goto(link)
  await page.getByRole('button', { name: 'En' }).click()
  const mismatch = page.getByText('Passwords do not match')
  // Both fields are changed in turn, since the warning has to follow either: abcdef against abcdeg
  // shows it, equal texts hide it, and a longer first field brings it back.
  await page.locator('#password').fill('abcdef')
  await page.locator('#resetPassword').fill('abcdeg')
  await expect(mismatch).toBeVisible()
  await page.locator('#resetPassword').fill('abcdef')
  await expect(mismatch).toBeHidden()
  await page.locator('#password').fill('abcdefg')
  await expect(mismatch).toBeVisible()
  await page.locator('#resetPassword').fill('abcdefg')
  await page.locator('#submit_form').click()
  await expect(page.getByText('Password reset successful')).toBeVisible()
  await expect(page.locator('#submit_form')).toHaveText('Login')

  // This is the password from before the reset, which must no longer open anything.
  await page.locator('#user').fill('seller')
  await page.locator('#password').fill(password)
  await page.locator('#submit_form').click()
  await expect(page.locator('.toast--danger')).toBeVisible()

  // The link has done its work once; a second password through it is refused.
  await page.goto(link)
  await page.locator('#password').fill('abcdefgh')
  await page.locator('#resetPassword').fill('abcdefgh')
  await page.locator('#submit_form').click()
  await expect(page.locator('.toast--danger')).toBeVisible()
  await page.locator('a[href="/forgotpassword"]').click()
  await expect(page.locator('#forgotPasswordEmail')).toBeFocused()
})

test('after many wrong passwords a captcha stands before the next try', async ({ page }) => {
  await page.goto('/login')
  await page.locator('#user').fill('manager')
  for (const guess of ['a', 'b', 'c', 'd', 'e']) {
    await page.locator('#password').fill(guess)
    await page.locator('#submit_form').click()
    await expect(page.locator('#submit_form')).toBeEnabled()
  }
  // After five wrong tries even the right password is held up until the captcha is solved.
  await page.locator('#password').fill(password)
  await page.locator('#submit_form').click()
  await expect(page).toHaveURL(/\/login$/)
  await page.locator('altcha-widget input[type=checkbox]').click({ force: true })
  await expect(page.locator('altcha-widget [data-state=verified]')).toBeVisible()
  await page.locator('#submit_form').click()
  await expect(page.locator('.body')).toBeVisible()
})

test('without https some waiting stands in for it, and who presses meanwhile waits no longer', async ({ page }) => {
  // Tells the page that its context is not secure, whatever address the test uses, and does so
  // before its scripts look.
  await page.addInitScript(() => Object.defineProperty(window, 'isSecureContext', { value: false }))
  const waits: string[] = []
  page.on('request', request => request.url().endsWith('/captcha/wait') && waits.push(request.url()))
  await page.goto('/login')
  await page.getByRole('button', { name: 'En' }).click()
  await page.locator('#user').fill('murad')
  // Two guesses more than the five that bring the captcha above; still, only one request for
  // waiting may go out.
  for (const guess of ['a', 'b', 'c', 'd', 'e', 'f', 'g']) {
    await page.locator('#password').fill(guess)
    await page.locator('#submit_form').click()
    await expect(page.locator('#submit_form')).toBeEnabled()
  }
  await expect(page.getByText(/Please wait \d+ seconds/)).toBeVisible()
  expect(waits).toHaveLength(1)
})

test('the page lives through an absence of the back-end', async ({ app }) => {
  const page = await app.signIn('demo')
  await app.stopBackend()
  await expect(page.getByText(/Retrying in \d+ s/)).toBeVisible()
  // Its code has not been fetched yet.
  await page.getByRole('link', { name: 'Companies' }).first().click()
  await app.startBackend()
  const retry = page.getByRole('button', { name: 'Retry now' })
  await retry.click()
  await expect(retry).toBeHidden()
  await expect(total(page)).toHaveText('Companies 160')
})

test('a deactivated person sees so at once, in every browser', async ({ app }) => {
  const pages = [await app.signIn('seller'), await app.signIn('seller')]
  const [seller] = app.find(Users, { username: 'seller' })
  // The profile is spread as well, or the record put here would have nothing in it but isActive.
  app.put(Users, { ...seller!, profile: { ...seller!.profile, isActive: false } })
  for (const page of pages) await expect(page.getByText('Your profile was deactivated!')).toBeVisible()
})

test('a logout asks for what is half written in another tab', async ({ app }) => {
  const page = await app.signIn('demo')
  // A tab of the same context shares localStorage, and with it the login.
  const other = await page.context().newPage()
  await other.goto('/companyadd')
  await other.getByRole('textbox').first().fill('Cafe')
  await page.locator('.logout').click()
  await expect(page.getByText('What you have typed in another tab will be lost.')).toBeVisible()
  await page.getByRole('button', { name: 'Cancel' }).click()
  await expect(other.getByRole('textbox').first()).toHaveValue('Cafe')
})

test('a tab that hears late of a logout takes over the login that has followed', async ({ app }) => {
  const keptIn = (page: Page) => page.evaluate(() => localStorage.getItem('loginToken') ?? '')
  const page = await app.signIn('demo')
  await page.goto('/companies')
  await expect(total(page)).toHaveText('Companies 160')
  // Sessions are compared by the hash of their token, so the kept one is hashed first.
  const old = hashToken(await keptIn(page))
  const next = await keptIn(await app.signIn('demo'))
  // A browser tells other tabs of a change in localStorage, but not the one that made it. Written
  // from within this page, the new token raises no event there.
  await page.evaluate(token => localStorage.setItem('loginToken', token), next)
  for (const session of app.backend.live.sessions) if (session.person?.token === old) session.signOut('loggedOut')
  // Two sessions have a person again: this page with the token that followed, and the page of the
  // second sign-in.
  await expect.poll(() => [...app.backend.live.sessions].filter(({ person }) => person).length).toBe(2)
  await expect(total(page)).toHaveText('Companies 160')
  expect(await keptIn(page)).toBe(next)
})
