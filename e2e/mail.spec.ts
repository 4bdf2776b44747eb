/*
 * Sends one e-mail from a contact's card and follows it through a lost answer and a restart of the
 * back-end. The page shows what the sender sees, while the helpers read the stored mail and its
 * body directly. Together they prove that the mail is kept, goes out once, and has its template
 * filled in.
 */
import type { Page } from '@playwright/test'
import { demoTenant } from 'backend/demo/people'
import { EmailBodies, SentEmails } from 'backend/platform/correspondence'
import { EmailTemplates } from 'backend/platform/kinds'
import { type App, expect, losingAnswers, test } from './app'

/** Two letters of demo's newest are unread: this contact has written one of them. */
const hecer = {
  card: '/contact/demoContact258',
  name: 'Həcər Sadıqzadə',
  address: 'hecer.sadiqzade@bulluraqro.example',
}

const sentBy = ({ backend: { store } }: App, subject: string) =>
  store.entries(SentEmails, demoTenant).newest({ text: subject }, 0, 9)
/**
 * Bodies are stored apart from the mails, under the same id; a mail without one gives undefined.
 */
const bodyOf = ({ backend: { store } }: App, id = '') => store.entries(EmailBodies, demoTenant).get(id)?.html
const send = (page: Page) => page.getByRole('button', { name: 'Send', exact: true }).click()

test('a mail from a card, with template and file, leaves once though its answer got lost', async ({ app }) => {
  const page = await app.signIn('demo')
  const loseAnswers = await losingAnswers(page)
  await page.goto(hecer.card)
  await page.getByRole('tab', { name: 'E-mail' }).first().click()
  const text = page.getByRole('textbox', { name: 'Text' })
  // The signature is awaited before the template is chosen, so that a late one cannot interfere
  // with the text.
  await expect(text).toContainText('Sincerely, ')
  const [template] = app.find(EmailTemplates, { name: 'Kommersiya təklifi' })
  await page.getByLabel('Template').selectOption(template!._id)
  // The placeholder stays visible while writing; the name takes its place only in the mail that is
  // sent, as the check of the body shows.
  await expect(text).toContainText('!contact.name')
  await page.locator('#emailFiles').setInputFiles({ name: 'plan.pdf', mimeType: '', buffer: Buffer.from('%PDF-1.4') })
  await page.getByLabel('To', { exact: true }).fill('not an address')
  await page.getByLabel('Subject').fill('Noyabr sifarişi')
  await send(page)
  // The refusal names the wrong address, and the rest of the form stays, so removing that one is
  // enough to send again.
  await expect(page.getByText('(not an address)')).toBeVisible()
  await page.getByRole('button', { name: 'Delete: not an address' }).click()

  loseAnswers(true)
  await send(page)
  // The back-end has stored the mail although the page has heard nothing. Stopping it any earlier
  // could lose the mail itself rather than the answer.
  await expect.poll(() => sentBy(app, 'Noyabr')).toHaveLength(1)
  await app.stopBackend()
  await expect(page.getByText(/The connection was lost/)).toBeVisible()
  // Answers have to get through again before the back-end returns, or the page could not learn how
  // its request ended.
  loseAnswers(false)
  await app.startBackend(page)
  await expect(page.getByText('The email is on its way')).toBeVisible()
  await expect(text).toContainText('Sincerely, ')
  const [mail, ...others] = sentBy(app, 'Noyabr')
  // Whatever the page did after reconnecting, there must still be a single mail with this subject.
  expect(others).toEqual([])
  expect(mail).toMatchObject({
    emailTo: expect.arrayContaining([hecer.address]),
    fileAttachments: [expect.any(String)],
  })
  expect(bodyOf(app, mail?._id)).toContain(`Salam, ${hecer.name}!`)

  // The card has two tabs of this name: the first leads to the form, the last to the
  // correspondence.
  await page.getByRole('tab', { name: 'E-mail' }).last().click()
  await page.getByRole('button', { name: 'Sent', exact: true }).click()
  await expect(page.getByRole('listitem').filter({ hasText: 'Noyabr sifarişi' })).toContainText('Sent')
})
