/*
 * These scenarios follow a deal from the form that adds it, through its stages, to being won,
 * failed or reopened, often with two people at work on it at once. Records are put straight into
 * storage, mostly built by dealNamed, and the browser then acts on them. Results are checked twice
 * where it matters: on the page and, through stored, in what was really saved. Since saving takes
 * time, stored values are polled unless something on the page has already shown that the work is
 * done.
 */
import type { Page } from '@playwright/test'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Deals, Offers } from 'backend/deals/kinds'
import { Users } from 'backend/platform/kinds'
import { Products } from 'backend/products/kinds'
import { Projects } from 'backend/projects/kinds'
import { FailReasons } from 'backend/record/kinds'
import { Pipelines, PlanningPipelines } from 'backend/staged/kinds'
import { CompanyRecord } from 'model/companies/companies'
import { ContactRecord } from 'model/contacts/contacts'
import { DealRecord } from 'model/deals/deals'
import { OfferRecord } from 'model/deals/offers'
import { defaultCurrencyId } from 'model/platform/codes'
import { clean } from 'model/platform/schema'
import { type App, delayingAnswers, expect, test } from './app'

/**
 * The id serves as the name too, so that a test can use one word for the address, the row and the
 * lookup. Values in more come last and replace the defaults. The deal has stood in its stage for
 * two days, 86,400,000 milliseconds each, and an eDate of null marks that stay as not ended.
 */
const dealNamed = (_id: string, more: object = {}) =>
  clean(DealRecord, {
    _id,
    leadname: _id,
    pipe: 'sales',
    line: 'meeting',
    budget: 1000.5,
    currency: defaultCurrencyId,
    index: 1,
    lineDates: [{ line_id: 'meeting', sDate: new Date(Date.now() - 2 * 86_400_000), eDate: null }],
    ...more,
  })
/**
 * Reads the record anew at each call, which lets expect.poll see a change. The deal has to exist,
 * as the result is not checked.
 */
const stored = (app: App, _id: string) => app.find(Deals, { _id })[0]!
const dialog = (page: Page) => page.getByRole('dialog')

/**
 * Fills in and sends the dialog but does not wait for the outcome, so the caller has to check
 * something that shows the deal has failed.
 */
async function fail(page: Page, reason: string, details: string) {
  await page.getByRole('button', { name: 'Failed' }).click()
  await dialog(page).locator('#fail_reason').selectOption(reason)
  await dialog(page).locator('#fail_desc').fill(details)
  await dialog(page).getByRole('button', { name: 'Finish' }).click()
}

test('a deal begins on the card of its contact, and a tag typed just before Add is kept', async ({ app }) => {
  // The link is stored on both sides: the company lists the contact, and the contact names the
  // company.
  app.put(ClientCompanies, clean(CompanyRecord, { _id: 'Cafe', companyname: 'Cafe', contacts: ['Ann'] }))
  app.put(Contacts, clean(ContactRecord, { _id: 'Ann', contactname: 'Ann', company: 'Cafe' }))
  const page = await app.signIn('demo')
  await page.goto('/contact/Ann')
  await page.locator('.this_add_new_lead').click()
  await expect(page.locator('#contact_name_lead')).toHaveValue('Ann')
  await expect(page.locator('#company_name_lead')).toHaveValue('Cafe')

  // The first attempt is made without a name and must leave the form open with that field marked.
  await page.locator('#submit_form').click()
  await expect(page.locator('#lead_name')).toHaveAttribute('aria-invalid', 'true')
  await page.locator('#lead_name').fill('Tea for the terrace')
  await page.locator('#companySourceForLeadAdd').selectOption('website')
  // A space between the thousands and a comma before the decimals must be understood: this is
  // 1500.50, which the heading shows as 1,500.50.
  await page.locator('#budget').fill('1 500,50')
  // No Enter follows, so the tag is still mere text in its field when the form is sent.
  await page.locator('#leadAddTags').fill('Expo')
  await page.locator('#submit_form').click()
  await expect(page).toHaveURL(/\/lead\//)
  await expect(page.getByRole('heading', { level: 1 })).toContainText('1,500.50 AZN')
  await expect(page.getByText('Expo')).toBeVisible()
  await expect(page.getByRole('link', { name: 'Cafe' })).toBeVisible()
})

test('the tax number of a company goes with it, one that was typed stays', async ({ app }) => {
  app.put(ClientCompanies, clean(CompanyRecord, { _id: 'Cafe', companyname: 'Cafe', voen: '0014010420' }))
  app.put(ClientCompanies, clean(CompanyRecord, { _id: 'Kiosk', companyname: 'Kiosk' }))
  app.put(Contacts, clean(ContactRecord, { _id: 'Ann', contactname: 'Ann', company: 'Cafe' }))
  const page = await app.signIn('demo')
  const company = page.locator('#company_name_lead')
  const taxNumber = page.locator('#voen_lead')
  // Whether the form is opened from the contact or from the company, the number is filled in with
  // the company and leaves with it.
  for (const card of ['/contact/Ann', '/company/Cafe']) {
    await page.goto(card)
    await page.locator('.this_add_new_lead').click()
    await expect(taxNumber).toHaveValue('0014010420')
    await page.getByRole('button', { name: 'Delete Cafe' }).click()
    await expect(taxNumber).toHaveValue('')
  }
  // Kiosk has no number. Choosing it right after Cafe must empty the field, or the deal would
  // carry the number of the wrong company.
  for (const [name, number] of [
    ['Cafe', '0014010420'],
    ['Kiosk', ''],
  ] as const) {
    await company.fill(name)
    await page.getByRole('option', { name }).click()
    await expect(taxNumber).toHaveValue(number)
  }
  // This number was typed and came from no company, so deleting Kiosk must not touch it. The focus
  // goes to the company field, ready for another choice.
  await taxNumber.fill('0099')
  await page.getByRole('button', { name: 'Delete Kiosk' }).click()
  await expect(company).toBeFocused()
  await expect(taxNumber).toHaveValue('0099')
})

test('the company of a wrong contact goes with him; one that was chosen has its people alone', async ({ app }) => {
  for (const [person, company] of [
    ['Ann', 'Cafe'],
    ['Bea', 'Kiosk'],
  ] as const) {
    app.put(ClientCompanies, clean(CompanyRecord, { _id: company, companyname: company, contacts: [person] }))
    app.put(Contacts, clean(ContactRecord, { _id: person, contactname: person, company }))
  }
  const page = await app.signIn('demo')
  await page.goto('/leadadd')
  const contact = page.locator('#contact_name_lead')
  const company = page.locator('#company_name_lead')
  // The second round replaces a contact whose company is already filled in, so Kiosk must take the
  // place of Cafe.
  for (const [person, employer] of [
    ['Ann', 'Cafe'],
    ['Bea', 'Kiosk'],
  ] as const) {
    await contact.fill(person)
    await page.getByRole('option', { name: person }).click()
    await expect(company).toHaveValue(employer)
  }
  // The company came along with this contact and was not chosen by hand, so it goes when he goes.
  await page.getByRole('button', { name: 'Delete Bea' }).click()
  await expect(company).toHaveValue('')
  await company.fill('Cafe')
  await page.getByRole('option', { name: 'Cafe' }).click()
  // Bea is stored, but with Kiosk. With Cafe chosen by hand the search covers only the people
  // there, and so finds nobody.
  await contact.fill('Bea')
  await expect(page.getByText('There is no contact with this name')).toBeVisible()
})

test('a new deal keeps its stage while its person looks at another board in another tab', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/leadadd')
  const stage = page.locator('#sector_select_lead')
  await expect(stage).toContainText('Satış: ')
  const [user] = app.find(Users, { username: 'demo' })
  // Both spreads are needed: put gets a whole user, and the other settings have to stay as they
  // are.
  const leadsTable = { ...user!.settings.leadsTable, selectedPipeId: 'wholesale' }
  app.put(Users, { ...user!, settings: { ...user!.settings, leadsTable } })
  // The pipeline is renamed after the setting was changed. When the new name appears, the open
  // form has taken in a later change and still stands in this pipeline, instead of merely not
  // having been refreshed.
  app.put(Pipelines, { ...app.find(Pipelines, { _id: 'sales' })[0]!, pipe: 'Sales' })
  await expect(stage).toContainText('Sales: ')
})

test('"Add and continue", pressed twice quickly, adds one deal and empties the form', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/leadadd')
  await page.locator('#lead_name').fill('Only once')
  await page.locator('#companySourceForLeadAdd').selectOption('website')
  await page.locator('[data-continue]').dblclick()
  // The emptied field shows that the deal was added. Only then is it worth counting the stored
  // deals, which is done once and without polling.
  await expect(page.locator('#lead_name')).toHaveValue('')
  expect(app.find(Deals, { leadname: 'Only once' })).toHaveLength(1)
})

test('a new customer has nothing of whoever was typed before him', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/leadadd')
  // Within this test the name stands for the one dialog that adds a contact and hides the helper
  // of the same name above.
  const dialog = page.getByRole('dialog', { name: 'Add contact' })
  const name = dialog.locator('#contactNameContactAdd')
  const phone = dialog.locator('.multi-phone')
  // Types a name into the contact field and opens the dialog with the second "Add new" button, as
  // nth counts from 0. Waiting for the name makes sure that the dialog has taken it over before
  // the phone is looked at.
  async function begin(wanted: string) {
    await page.locator('#contact_name_lead').fill(wanted)
    await page.getByRole('button', { name: 'Add new' }).nth(1).click()
    await expect(name).toHaveValue(wanted)
  }
  await begin('Ali Sinaq')
  await phone.fill('0501112233')
  await page.keyboard.press('Escape')
  // The same name again means the same customer, so the phone typed before Escape is still there.
  // A different name below must start with an empty one.
  await begin('Ali Sinaq')
  await expect(phone).toHaveValue('0501112233')
  await page.keyboard.press('Escape')
  await begin('Veli Basqa')
  await expect(phone).toHaveValue('')
  await page.keyboard.press('Escape')

  // Nor has the customer of the next deal.
  await begin('')
  await phone.fill('0501112233')
  await page.keyboard.press('Escape')
  await page.locator('#lead_name').fill('First')
  await page.locator('#companySourceForLeadAdd').selectOption('website')
  await page.locator('[data-continue]').click()
  await expect(page.locator('#lead_name')).toHaveValue('')
  // The name is empty both before and after the deal is added, so it cannot be a new name that
  // clears the phone. Adding the deal has to do it.
  await begin('')
  await expect(phone).toHaveValue('')
})

test('the list always says which deal a row is, and opens it from any of its cells', async ({ app }) => {
  // A creation time one minute ahead makes this deal newer than those created up to now.
  app.put(Deals, dealNamed('Terrace', { createdAt: new Date(Date.now() + 60_000) }))
  const page = await app.signIn('demo')
  await page.goto('/leads')
  const row = page.locator('tbody tr').filter({ hasText: 'Terrace' })
  // A ratio of 1 demands that the whole link is visible, without the test scrolling to it first.
  await expect(row.getByRole('link', { name: 'Terrace' })).toBeInViewport({ ratio: 1 })
  await row.locator('td').nth(1).click()
  await expect(page).toHaveURL('/lead/Terrace')
})

test('whoever hits the wrong stage and then the right one at once stands in the right one', async ({ app }) => {
  app.put(Deals, dealNamed('Terrace'))
  const page = await app.signIn('demo')
  // This is set up before the page is opened, and the delay is switched on only once the stages
  // are there, so that loading is not slowed down.
  const delayAnswers = await delayingAnswers(page)
  await page.goto('/lead/Terrace')
  const stage = (id: string) => page.locator(`.leadStages [data-id="${id}"]`)
  await stage('negotiation').waitFor()
  delayAnswers(true)
  await stage('negotiation').click()
  // The first move has been saved by now, while its answer is still held back. The second click
  // thus falls between the two.
  await expect.poll(() => stored(app, 'Terrace').line).toBe('negotiation')
  await stage('meeting').click()
  // Now the late answer to the first click arrives. It must not bring the deal back to the stage
  // that was hit by mistake, neither in storage nor on the page.
  delayAnswers(false)
  await expect.poll(() => stored(app, 'Terrace').line).toBe('meeting')
  await expect(stage('meeting')).toHaveAttribute('aria-current', 'step')
})

test('a deal fails with a reason, is reopened and won with a project: nothing is doubled', async ({ app }) => {
  app.put(Deals, dealNamed('Terrace'))
  const page = await app.signIn('demo')
  await page.goto('/lead/Terrace')
  await page.locator('.leadStages [data-id="negotiation"]').click()
  // Waits until the new stage has arrived before the deal fails, because the stage is expected to
  // be the same after winning.
  await expect(page.locator('#sector_select_lead')).toHaveValue('negotiation')
  await fail(page, 'noNeed', 'Next year')
  await expect(page.getByRole('definition').filter({ hasText: 'Next year' })).toBeVisible()
  await expect(page.locator('#sector_select_lead')).toBeDisabled()

  await page.locator('.backStatusLead').click()
  await page.locator('.completeLead').click()
  await dialog(page).locator('#createdAtDateInput').fill('30.11.2026')
  await dialog(page).locator('.wonLeadWithDate').click()
  await expect(page).toHaveURL(/\/project\//)
  const deal = stored(app, 'Terrace')
  expect(deal).toMatchObject({ status: true, line: 'negotiation' })
  // Comparing the whole list proves two things at once: there is exactly one project with this
  // name, and the deal refers to it.
  expect(app.find(Projects, { projectname: 'Terrace' }).map(({ _id }) => _id)).toEqual([deal.project_id])

  await page.goto('/lead/Terrace')
  await page.locator('.backStatusLead').click()
  await expect(page.getByText('The project stays with its debt: Terrace (1,000.50 AZN).')).toBeVisible()
  await page.locator('.completeLead').click()
  // The day chosen at the first win is offered again. The switch for a project is gone, since the
  // deal still has one and a second would double its debt.
  await expect(dialog(page).locator('#createdAtDateInput')).toHaveValue('30.11.2026')
  await expect(dialog(page).locator('.switch_checkbox_lead_project')).toHaveCount(0)
})

test('where a new company has no reasons and no project pipeline, one can go on all the same', async ({ app }) => {
  // Reasons and project pipelines are both removed, which leaves the two dialogs with nothing to
  // offer.
  app.remove(FailReasons, app.find(FailReasons))
  app.remove(PlanningPipelines, app.find(PlanningPipelines))
  app.put(Deals, dealNamed('Terrace'))
  // Without the right to see the settings, sellers cannot fill the gap themselves. They are told
  // whom to ask, while the administrator gets a link or a button.
  app.refuse('sellers', 'settings', 'show')
  const [page, sellers] = await Promise.all([app.signIn('demo'), app.signIn('seller')])
  await Promise.all([page.goto('/lead/Terrace'), sellers.goto('/lead/Terrace')])
  await sellers.getByRole('button', { name: 'Failed' }).click()
  await expect(dialog(sellers).getByText('There is nothing to choose from yet. Ask your administrator.')).toBeVisible()
  await sellers.keyboard.press('Escape')
  await sellers.locator('.completeLead').click()
  await expect(dialog(sellers).getByText(/^Payments for a deal .* Ask your administrator\.$/)).toBeVisible()

  await page.locator('.completeLead').click()
  // Waiting for the new tab starts together with the click, so that it cannot open unnoticed
  // before anybody listens.
  const [settings] = await Promise.all([
    page.waitForEvent('popup'),
    dialog(page).getByRole('link', { name: 'Add pipeline' }).click(),
  ])
  await expect(settings).toHaveURL(/pipelineProject/)
  await settings.close()
  await page.keyboard.press('Escape')

  await page.getByRole('button', { name: 'Failed' }).click()
  await dialog(page).getByRole('button', { name: 'Add new' }).click()
  const reason = page.locator('.add_lead_fail')
  await reason.getByRole('textbox').fill('Too expensive')
  await page.locator('#button_add').click()
  await expect(reason).toBeHidden()
  // No reason is selected here: the one just added must already be chosen in the dialog.
  await dialog(page).getByRole('button', { name: 'Finish' }).click()
  await expect(page.getByRole('definition').filter({ hasText: 'Too expensive' })).toBeVisible()
})

test('who comes second reads what has happened, and keeps what he has typed', async ({ app }) => {
  app.put(Deals, dealNamed('Terrace'))
  const [first, second] = await Promise.all([app.signIn('demo'), app.signIn('manager')])
  await Promise.all([first.goto('/lead/Terrace'), second.goto('/lead/Terrace')])
  await second.getByRole('button', { name: 'Failed' }).click()
  await dialog(second).locator('#fail_desc').fill('They never called back')
  await fail(first, 'noNeed', '')
  // The second page has learnt of the failure while its dialog is open. It must neither close the
  // dialog nor empty it.
  await expect(second.locator('.badge_lead')).toBeVisible()
  await dialog(second).locator('#fail_reason').selectOption('noAnswer')
  await dialog(second).getByRole('button', { name: 'Finish' }).click()
  await expect(second.getByText('This has already been marked as failed.')).toBeVisible()
  await expect(dialog(second).locator('#fail_desc')).toHaveValue('They never called back')
  // The late attempt with noAnswer must not overwrite the reason that was saved first.
  expect(stored(app, 'Terrace').fail_reason).toBe('noNeed')
})

test('nothing typed is lost while a colleague works on the same deal', async ({ app }) => {
  app.put(Deals, dealNamed('Terrace'))
  const [first, second] = await Promise.all([app.signIn('demo'), app.signIn('manager')])
  await Promise.all([first.goto('/lead/Terrace'), second.goto('/lead/Terrace')])
  // Half a date is left in the field on purpose. The date that the colleague saves next must not
  // replace it.
  await second.locator('#lead_date').fill('15.0')
  await first.locator('#lead_date').fill('01.03.2027')
  await expect.poll(() => stored(app, 'Terrace').date).toBeTruthy()
  // Adds to the text that is there instead of replacing it as fill does. "15.0" and "4.2027" give
  // 15.04.2027 only if the half date has survived.
  await second.locator('#lead_date').pressSequentially('4.2027')
  await expect(first.locator('#lead_date')).toHaveValue('15.04.2027')

  await first.getByRole('button', { name: 'Failed' }).click()
  await dialog(first).locator('#fail_desc').fill('They never called back')
  // Closing the dialog is not the same as giving up: the details must be there when it is opened
  // again.
  await first.keyboard.press('Escape')
  await expect(dialog(first)).toBeHidden()
  await first.getByRole('button', { name: 'Failed' }).click()
  await expect(dialog(first).locator('#fail_desc')).toHaveValue('They never called back')
  await dialog(first).locator('#fail_reason').selectOption('noAnswer')
  await dialog(first).getByRole('button', { name: 'Finish' }).click()

  await second.locator('#lead_fail_edit').click()
  await second.locator('#fail_desc_edit').fill('They chose somebody else')
  await first.locator('.backStatusLead').click()
  // By now the second page knows that the deal is open again, yet the form for the failure has to
  // stay until its text is dealt with.
  await expect(second.locator('.completeLead')).toBeVisible()
  await second.locator('#submit_fail_status_button_edit').click()
  await expect(second.getByText('This is already open again.')).toBeVisible()
  await expect(second.locator('#fail_desc_edit')).toHaveValue('They chose somebody else')
})

test('a percentage is from 0 to 100', async ({ app }) => {
  app.put(Deals, dealNamed('Terrace'))
  const page = await app.signIn('demo')
  await page.goto('/lead/Terrace')
  const percent = page.locator('#perc_value_profile')
  // The value beyond the range is refused with a message; 70 is then saved as a number, not as
  // text.
  await percent.fill('150')
  await percent.press('Enter')
  await expect(page.getByText('It must be from 0 to 100')).toBeVisible()
  await percent.fill('70')
  await percent.press('Enter')
  await expect.poll(() => stored(app, 'Terrace').lead_perc).toBe(70)
})

test('the last pieces are sold once; the second deal names what is missing', async ({ app }) => {
  // Looks for a product without variants whose stock is tracked and which has pieces in an active
  // store. The sample data must have one, or the test stops here.
  const tea = app
    .find(Products, ({ multiVariant, trackInventory }) => !multiVariant && !!trackInventory)
    .find(({ stores }) => stores?.some(({ active, count }) => active && count > 0))!
  const { store, count } = tea.stores!.find(row => row.active && row.count > 0)!
  app.put(Products, { ...tea, allowMinusInventory: false })
  for (const id of ['One', 'Two']) {
    // Each offer takes everything the store has. With 8 pieces there, the two would need 16, so
    // only the first deal can be won.
    const products = [{ _id: tea._id, name: tea.name, type: 1, count, store, trackInventory: true, total: 10 }]
    app.put(Deals, dealNamed(id))
    app.put(Offers, clean(OfferRecord, { _id: id, name: '0001', lead: id, currency: defaultCurrencyId, products }))
  }
  const [first, second] = await Promise.all([app.signIn('demo'), app.signIn('manager')])
  await Promise.all([first.goto('/lead/One'), second.goto('/lead/Two')])
  // Both dialogs are opened before anything is sold. The second one was therefore begun while the
  // pieces were still there, and the stock has to be checked again when the deal is won.
  for (const page of [first, second]) {
    await page.locator('.completeLead').click()
    await dialog(page).locator('.switch_checkbox_lead_project').getByRole('switch').uncheck({ force: true })
  }
  await dialog(first).locator('.wonLeadWithDate').click()
  // The first sale must be complete before the second is tried, or it would be left to chance
  // which of them gets the goods.
  await expect(first.locator('.badge_lead')).toBeVisible()
  await first.getByRole('button', { name: 'Delete', exact: true }).click()
  await expect(dialog(first).getByText('The goods stay sold.')).toBeVisible()
  await dialog(second).locator('.wonLeadWithDate').click()
  await expect(dialog(second).getByText(`Not enough ${tea.name} in stock`)).toBeVisible()
  await expect(dialog(second).locator('#createdAtDateInput')).toBeVisible()
  // A refused sale must leave the deal open, not won without its goods. The dialog has stayed as
  // well, so one can try again.
  expect(stored(app, 'Two').status).toBe(null)

  await second.keyboard.press('Escape')
  await second.locator('.edit_button_name').click()
  // The deal has an offer, so its budget is locked and a text tells where it can be changed.
  await expect(second.locator('#lead_budget_edit')).toBeDisabled()
  await expect(second.getByText('can only be changed there')).toBeVisible()
})

test('on a phone a select moves the deal, and each field is saved when it is left', async ({ app }) => {
  app.put(Deals, dealNamed('Terrace'))
  const page = await app.signIn('seller', { width: 390, height: 844 })
  await page.goto('/lead/Terrace')
  // This stage belongs to another pipeline. Choosing it has to change pipe along with line, from
  // sales and meeting to wholesale and samples.
  await page.locator('#sector_select_lead').selectOption('samples')
  await expect(page.getByText('Stage updated')).toBeVisible()
  // There is no 31 February. The field must be marked as wrong and not quietly become a day in
  // March.
  await page.locator('#lead_date').fill('31.02.2027')
  await page.locator('#lead_date').blur()
  await expect(page.locator('#lead_date')).toHaveAttribute('aria-invalid', 'true')
  await page.locator('#lead_date').fill('28.02.2027')
  // Months count from 0 in JavaScript, so 1 is February. Until the date is saved there may be
  // none, hence the question mark.
  await expect.poll(() => stored(app, 'Terrace').date?.getMonth()).toBe(1)
  expect(stored(app, 'Terrace')).toMatchObject({ pipe: 'wholesale', line: 'samples' })
})

test('a deal with an offer and a payment link: what is missing is said, and nothing typed is lost', async ({ app }) => {
  const [tea] = app
    .find(Products, ({ multiVariant, trackInventory }) => !multiVariant && !!trackInventory)
    .filter(({ count = 0 }) => count > 5)
  const page = await app.signIn('demo')
  await page.goto('/leadadd')
  await page.locator('#lead_name').fill('Terrace')
  await page.locator('#companySourceForLeadAdd').selectOption('website')
  await page.locator('#auto_create_offer').check({ force: true })
  await page.locator('#product_name').fill(tea!.name)
  await page.getByRole('option', { name: tea!.name }).first().click()
  await page.locator('#paymentLink').check({ force: true })
  // Every payment field listed here is filled, but the Russian name is left out, and the offer
  // number is emptied below. One attempt must then report both gaps.
  for (const name of ['Name', 'NameEn', 'Description', 'DescriptionRu', 'DescriptionEn', 'Price'])
    await page.locator(`#payment${name}`).fill('12')
  await page.locator('#offer_name').fill('')
  await page.locator('#submit_form').click()
  await expect(page.locator('#paymentNameRu')).toHaveAttribute('aria-invalid', 'true')
  await expect(page.getByText('Offer number is required')).toBeVisible()
  await page.locator('#offer_name').fill('0001')
  await page.locator('#paymentNameRu').fill('Чай')
  await page.locator('#submit_form').click()
  await expect(page).toHaveURL(/\/lead\//)
  const [deal] = app.find(Deals, { leadname: 'Terrace' })
  const [offer] = app.find(Offers, { lead: deal!._id })
  // The piece count was never typed, so choosing a product has to start with 1. The length of the
  // list is compared too, which rules out a second product.
  expect(offer!.products).toMatchObject([{ _id: tea!._id, count: 1 }])
  // The budget is taken from the offer's total and not from the price of the payment, which is a
  // number of its own: the typed 12.
  expect(deal).toMatchObject({ budget: offer!.total, paymentLink: { amount: 12, name: { ru: 'Чай' } } })
  await expect(page.getByRole('link', { name: /\/pay\// })).toHaveAttribute('href', deal!.paymentLink!.link!)
})

test('a deal with an offer needs no payment link', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/leadadd')
  await page.locator('#lead_name').fill('Terrace')
  await page.locator('#companySourceForLeadAdd').selectOption('website')
  await page.locator('#auto_create_offer').check({ force: true })
  await page.locator('#submit_form').click()
  await expect(page).toHaveURL(/\/lead\//)
  const [deal] = app.find(Deals, { leadname: 'Terrace' })
  // Even without products there must be exactly one offer, as the lengths are compared too, and it
  // has the default currency although none was chosen.
  expect(app.find(Offers, { lead: deal!._id })).toMatchObject([{ currency: defaultCurrencyId }])
})
