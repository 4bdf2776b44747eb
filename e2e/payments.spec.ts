/*
 * Drives the payment link form of an open deal in the browser: the first save lacks one text and
 * is refused, the second goes through, and the link it yields is followed to the payment page.
 */
import { Deals } from 'backend/deals/kinds'
import { defaultCurrencyId } from 'model/platform/codes'
import { expect, test } from './app'

test('a payment link needs all its texts, and leads to a page with the amount', async ({ app }) => {
  const [deal] = app.find(Deals, { status: null, currency: defaultCurrencyId })
  const page = await app.signIn('demo')
  await page.goto(`/lead/${deal!._id}`)
  await page.locator('#paymentLinkEdit').click()
  // paymentNameRu is left out of this list, so the first save has a text to complain about.
  const texts = ['paymentName', 'paymentNameEn', 'paymentDescription', 'paymentDescriptionRu', 'paymentDescriptionEn']
  for (const id of texts) await page.locator(`#${id}`).fill('Tea for the holidays')
  await page.locator('#paymentPrice').fill('12,5')
  await page.locator('#paymentLinkEditSave').click()
  await expect(page.getByText('Fill in all fields of the payment link')).toBeVisible()
  await page.locator('#paymentNameRu').fill('Чай')
  await page.locator('#paymentLinkEditSave').click()

  // The wait must begin before the click, or a popup that opens quickly would be missed.
  const opened = page.waitForEvent('popup')
  await page.getByRole('link', { name: '/pay/' }).click()
  await expect((await opened).getByText('12.50 AZN')).toBeVisible()
})
