/*
 * Checks accounts as people meet them in the browser: adding a colleague, changing one's own
 * profile, losing rights, reading profiles and setting sales goals. Signed-in pages come from the
 * app fixture, which also gives direct access to the backend's records and mail. Several tests
 * keep two sessions open at once, change something in one and wait for the effect in the other,
 * which has not been reloaded. Their steps therefore depend on order: the watching page has to
 * show its first state before the other one acts.
 */
import type { Page } from '@playwright/test'
import { askToVerify } from 'backend/accounts/accounts'
import { Users } from 'backend/platform/kinds'
import { expect, password, test } from './app'

/**
 * Goes through the login form itself, for a page whose session has ended or that needs another
 * password than the shared one. It returns as soon as Enter is pressed, so the caller has to wait
 * for something on the next page before going on.
 */
async function signInByHand(page: Page, name: string, typed = password) {
  await page.goto('/login')
  await page.locator('#user').fill(name)
  await page.locator('#password').fill(typed)
  await page.keyboard.press('Enter')
}

test('an administrator adds a colleague, who signs in at once; a name that somebody has is refused under its field', async ({
  app,
  page: ofColleague,
}) => {
  const page = await app.signIn('demo')
  await page.goto('/users')
  await page.getByRole('link', { name: 'Add', exact: true }).click()
  await page.locator('#firstname').fill('Aysel')
  await page.locator('#lastname').fill('Əliyeva')
  await page.locator('#email').fill('Aysel@tolvan.example')
  await page.locator('#mobile').fill('+994 (50) 123-45-67')
  await page.locator('#confirmPassword').fill('open sesame')
  await page.locator('#userGender').selectOption('female')
  // File name and MIME type both claim a PNG while the bytes are plain text, so the refusal has to
  // come from looking at the content.
  await page
    .locator('#imageInput')
    .setInputFiles({ name: 'me.png', mimeType: 'image/png', buffer: Buffer.from('text') })
  await expect(page.getByText('Only PNG and JPG pictures are allowed')).toBeVisible()
  await page.locator('#password').fill('open sesame')
  // Sooner than any hint could come.
  await page.locator('#username').fill('MANAGER')
  // The first attempt stops at the missing group, and only the second, with a group chosen, gets
  // as far as the user name. 'MANAGER' clashes with the existing 'manager', so upper and lower
  // case make no difference here.
  await page.locator('#submit_form').click()
  await expect(page.locator('#userCategory')).toHaveAttribute('aria-invalid', 'true')
  await page.locator('#userCategory').selectOption('sellers')
  await page.locator('#submit_form').click()
  await expect(page.getByText('Username already exists')).toBeVisible()
  // The refusal must not cost the other input: what was typed before is still in the form, and
  // only the user name is replaced for the next attempt.
  await expect(page.locator('#firstname')).toHaveValue('Aysel')

  await page.locator('#username').fill('Aysel')
  await page.locator('#submit_form').click()
  await expect(page.getByText('Employee is added')).toBeVisible()
  await expect(page.getByRole('link', { name: 'Aysel Əliyeva' })).toBeVisible()

  // The first that she gets from us is a mail, and its link speaks her language.
  const [aysel] = app.find(Users, { username: 'Aysel' })
  // Called straight on the backend, so the mail lies in the outbox once this is awaited. The
  // record is looked up first because the call needs the id that the save gave her.
  await askToVerify(app.backend, aysel!._id, 'Aysel@tolvan.example')
  // The newest mail is the last in the outbox, and its link runs from 'http' to the next white
  // space. It is opened on a page without a session, so she has to sign in before the confirmation
  // shows.
  await ofColleague.goto(app.backend.mailer.outbox.at(-1)!.text.match(/http\S+/)![0])
  // Written in other case than the address that was saved, in the part before the @ as well as
  // after it, and still it has to find her.
  await ofColleague.getByLabel('Username or email').fill('aYSEL@tolvan.EXAMPLE')
  // The shared password has to be the same as the 'open sesame' typed into the form above; if the
  // fixture's value changes, this sign-in fails.
  await ofColleague.getByLabel('Password').fill(password)
  await ofColleague.keyboard.press('Enter')
  await expect(ofColleague.getByText('Your email was confirmed successfully')).toBeVisible()
  await expect(ofColleague.getByRole('link', { name: 'Aysel Əliyeva' })).toBeVisible()
})

test('somebody changes photo, language, user name and password, and stays signed in on this device only', async ({
  app,
}) => {
  const page = await app.signIn('seller')
  // A second session of the same person, which does nothing itself until the password change has
  // thrown it out.
  const elsewhere = await app.signIn('seller')
  await page.goto('/user/seller')
  await page.locator('#edit_profile_general').click()
  await page.locator('#imageInput').setInputFiles('backend/demo/files/murad.png')
  await page.locator('#edit_profile_general_form').click()
  await expect(page.getByText('Profile is updated successfully')).toBeVisible()
  // Read from the store and not from the page: a preview could show the new picture although the
  // profile still pointed to the old one.
  const photo = app.find(Users, { username: 'seller' })[0]!.profile.user_photo
  expect(photo).not.toBe('sellerPhoto')

  await page.locator('#profile_settings_edit').click()
  await page.locator('#username').fill('sevinc')
  // Five characters, one below the minimum of six. The form also puts the cursor back into the
  // field that has to be corrected.
  await page.locator('#password').fill('12345')
  await page.locator('#button_profile_settings').click()
  await expect(page.getByText('Minimum character length for password is 6')).toBeVisible()
  await expect(page.locator('#password')).toBeFocused()
  await page.locator('#password').fill('my own words')
  await page.locator('#confirmPassword').fill('my own words')
  await page.locator('#userLng').selectOption('az')
  await page.locator('#button_profile_settings').click()
  // The address of a profile contains the user name, so the page has to move along with the new
  // name. The heading then appears in the language chosen in the same save.
  await expect(page).toHaveURL(/\/user\/sevinc$/)
  await expect(page.getByRole('heading', { name: 'Ayarlar' })).toBeVisible()
  await expect(elsewhere).toHaveURL(/\/login$/)
  await expect(elsewhere.getByText('Your password was changed. Please sign in with the new one.')).toBeVisible()
  // Still showing the profile could be just what was left on the screen; after a reload it takes a
  // session that outlived the password change.
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Sevinc Bayramova' })).toBeVisible()
  await signInByHand(elsewhere, 'sevinc', 'my own words')
  await expect(elsewhere.locator('.body')).toBeVisible()
})

test('what an administrator takes from a colleague is gone from his open pages', async ({ app }) => {
  const root = await app.signIn('demo')
  const colleague = await app.signIn('manager')
  // Opened while he has no right to it. He does not navigate again until the rights were given and
  // taken back, so what changes here comes to him by itself.
  await colleague.goto('/adduser')
  await expect(colleague.getByText('You do not have permission')).toBeVisible()

  await root.goto('/user/manager')
  await root.getByRole('button', { name: 'Make administrator' }).click()
  // The button in the dialog has the same name as the one that opened it, so the search is limited
  // to the dialog.
  await root.getByRole('dialog').getByRole('button', { name: 'Make administrator' }).click()
  await expect(root.getByText('is an administrator now')).toBeVisible()
  await expect(colleague.locator('#firstname')).toBeVisible()
  await root.getByRole('button', { name: 'Make ordinary user' }).click()
  await expect(colleague.getByText('You do not have permission')).toBeVisible()

  await colleague.goto('/contacts')
  // The list has to be filled before the group is taken away; otherwise 'Page not found' further
  // down would not show that something he could see was withdrawn.
  await expect(colleague.locator('tbody tr').first()).toBeVisible()
  await root.locator('#profile_settings_edit').click()
  await root.locator('#userCategory').selectOption({ label: 'No group' })
  await root.locator('#button_profile_settings').click()
  await expect(colleague.getByText('Page not found')).toBeVisible()

  // Deleting the account also ends the session that is still open, so the colleague's page lands
  // at the login without a click of his.
  await root.getByRole('button', { name: 'Delete', exact: true }).click()
  await root.locator('.removeUser').click()
  await expect(root).toHaveURL(/\/users$/)
  await expect(root.getByRole('link', { name: 'Kənan Rüstəmov' })).toHaveCount(0)
  await expect(colleague).toHaveURL(/\/login$/)
})

test('a profile shows figures and lists as far as one may see such records; one unfollows on his own page', async ({
  app,
}) => {
  // Taken from the group before the sign-in, so the profile is drawn without task figures from the
  // start. The open deals, checked first, show that the figures as such have loaded.
  app.refuse('managers', 'tasks', 'show')
  const page = await app.signIn('manager')
  await page.goto('/user/seller')
  await expect(page.getByText('Open deals')).toBeVisible()
  await expect(page.getByText('Uncompleted tasks')).toHaveCount(0)
  await expect(page.getByRole('tab').first()).toHaveText('History')
  await page.getByRole('tab', { name: 'Deals' }).click()
  await expect(page.getByText('Deals followed by this employee')).toBeVisible()
  await expect(page.getByRole('button', { name: /^Unfollow: .* / })).toHaveCount(1)

  await page.goto('/user/manager')
  await page.getByRole('tab', { name: 'Personnel' }).click()
  // A locator searches anew at each check, so this one, made before the click, can tell that the
  // link has gone afterwards.
  const followed = page.getByRole('tabpanel').getByRole('link', { name: 'Murad Orucov' })
  await page.getByRole('button', { name: 'Unfollow: Murad Orucov' }).click()
  await expect(followed).toHaveCount(0)
  expect(app.find(Users, { username: 'manager' })[0]!.following).toEqual(['demoUserseller'])

  const colleague = page.getByRole('tabpanel').getByRole('link', { name: 'Sevinc Bayramova' })
  await expect(colleague).toBeVisible()
  // Refused while the list is open: the link to the profile goes, but the name stays as plain
  // text, since the right concerns the profile and not the person's being listed.
  app.refuse('managers', 'users', 'profile')
  await expect(colleague).toHaveCount(0)
  await expect(page.getByRole('tabpanel')).toContainText('Sevinc Bayramova')
})

test('a goal for a month that has one is refused with all typed kept, and another one is shown with its person', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  await page.goto('/salesgoal/demoUserdemo')
  await expect(page.getByText('No goals yet')).toBeVisible()
  await page.getByRole('main').getByRole('button', { name: 'New', exact: true }).first().click()
  const form = page.locator('#salesGoalAddModalForm')
  await form.locator('[name="assigned"]').selectOption({ label: 'Sevinc Bayramova' })
  await form.getByLabel('Name').fill('Spring')
  await form.getByLabel('Amount to be won').fill('12,500.5')
  // The goal counts deals, so a fraction is refused before the question of the month comes up. The
  // amount above may have one: '12,500.5' is read with the comma between thousands and the point
  // before decimals, and appears as 12,500.50 in the end.
  await form.getByLabel('Deals to be won').fill('2.5')
  await page.locator('#button_form_submit_salesGoal').click()
  await expect(form.getByText('Please enter a whole number like 5')).toBeVisible()
  await form.getByLabel('Deals to be won').fill('3')
  await page.locator('#button_form_submit_salesGoal').click()
  await expect(form.getByText('There is a goal for this person and month already')).toBeVisible()
  await expect(form.getByLabel('Name')).toHaveValue('Spring')

  await page.locator('#monthAndYearDate').click()
  // Escape goes to whatever has the focus. Pressed before the dropdown has taken it, it would not
  // test that only the dropdown closes and the form around it stays open.
  await page.locator('#monthAndYearDate-dropdown :focus').waitFor()
  await page.keyboard.press('Escape')
  await expect(form).toBeVisible()
  await page.locator('#monthAndYearDate').click()
  await page.getByRole('button', { name: 'Next' }).click()
  await page.getByRole('button', { name: 'Mar', exact: true }).click()
  await page.locator('#button_form_submit_salesGoal').click()
  await expect(form).toBeHidden()
  // The page was opened for demoUserdemo, who had no goals. That this one stands there now means
  // the view went over to the person it was made for.
  await expect(page.locator('main section section').first()).toContainText('Spring (Won deals)12,500.50 AZN')
})
