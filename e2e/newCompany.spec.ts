/*
 * Follows a newly founded company from the password link to its first paid deal. The company is
 * founded directly in the back-end, and from there on its owner uses only the browser, in one
 * window from start to end. The steps build on each other: the password allows the sign-in, the
 * won deal opens a project, and the project takes the income.
 */
import { passwordLink } from 'backend/accounts/accounts'
import { foundCompany } from 'backend/founding/foundCompany'
import { hashToken, newToken } from 'backend/platform/secrets'
import { expect, test, total } from './app'

test('the owner of a new company chooses a password where a colleague was signed in, and sells on the first day', async ({
  app,
}) => {
  // The token itself goes only into the link; the company is founded with its hash, so both have
  // to come from the same value.
  const token = newToken()
  foundCompany(app.backend, {
    name: "Olga's Shop",
    firstname: 'Olga',
    lastname: 'Owner',
    address: 'olga@shop.example',
    language: 'en',
    currency: 'usDollar',
    reset: hashToken(token),
  })
  // A colleague's session in another language is open in this window. The link has to work all the
  // same, and the English labels below show that its language wins.
  const page = await app.signIn('seller', { language: 'az' })
  await page.goto(passwordLink(app.backend.publicUrl, token, 'en'))
  await page.getByLabel('New password').fill('a good one')
  await page.getByLabel('Confirm password').fill('a good one')
  await page.locator('#submit_form').click()
  // Choosing a password does not sign her in; she does that herself, with her address as the name.
  await page.getByLabel('Username or email').fill('olga@shop.example')
  await page.getByLabel('Password').fill('a good one')
  await page.locator('#submit_form').click()
  // Waits until the sign-in is complete, as opening the next address at once could interrupt it.
  await expect(page.locator('.body')).toBeVisible()

  // Nothing of the other companies, and whatever a form requires can be chosen.
  await page.goto('/contacts')
  await expect(total(page)).toHaveText('Contacts 0')
  await page.goto('/productadd')
  // The currency given at the founding has to be preselected in the forms.
  await expect(page.getByLabel('Currency').first()).toHaveValue('usDollar')
  await page.goto('/leadadd')
  await page.getByLabel('Deal name').fill('First sale')
  await page.getByLabel('Source').first().selectOption('Recommendation')
  await page.getByLabel('Total').fill('120')
  await page.getByRole('button', { name: 'Add', exact: true }).last().click()
  await page.getByRole('button', { name: 'Successfully' }).click()
  await page.getByRole('button', { name: 'Finish' }).click()
  // Finishing a successful deal leads to a project, where the money is entered.
  await expect(page).toHaveURL(/\/project\//)
  await page.getByRole('tab', { name: 'Incomes' }).click()
  await page.getByRole('tabpanel').getByRole('button', { name: 'New' }).click()
  const income = page.getByRole('dialog')
  await income.getByLabel('Income name').fill('Cash')
  await income.getByLabel('Amount').fill('120')
  await income.getByRole('button', { name: 'Add', exact: true }).click()
  // The income equals the total of the deal, 120, shown with two decimals and the code of the
  // company's currency.
  await expect(page.getByText('Paid 120.00 USD')).toBeVisible()

  // Nobody has asked her for a phone number yet.
  await page.goto('/user/olga@shop.example')
  await page.locator('#profile_contact_edit').click()
  // Only the e-mail address is changed. The form has to accept that from somebody with no phone
  // number on record.
  await page.locator('#email').fill('olga.owner@shop.example')
  await page.locator('#botton_mobile_email').click()
  await expect(page.getByRole('link', { name: /^olga.owner/ })).toBeVisible()
})
