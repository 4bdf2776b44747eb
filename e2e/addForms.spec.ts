/*
 * Fills the forms for new contacts, companies and deals in a browser and then looks into the
 * back-end's records to see what was really kept. Records that a test needs beforehand, and
 * changes by colleagues or the telephone, are put into the back-end directly, past the forms. Much
 * of it is about what must not happen: typed text that gets lost, a record that is saved twice, a
 * link to a company that nobody picked, or a name shown to somebody who may not see it. The small
 * helpers take a page or a dialog, because the contact form appears in both.
 */
import type { Locator, Page } from '@playwright/test'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { demoTenant } from 'backend/demo/people'
import { CompanyMe } from 'backend/platform/me'
import { prepareReachable } from 'backend/platform/reachable'
import { Tags } from 'backend/record/kinds'
import { tellCall } from 'backend/telephony/runningCalls'
import { ContactRecord } from 'model/contacts/contacts'
import { clean } from 'model/platform/schema'
import { expect, losingAnswers, tabTo, test } from './app'

/**
 * Makes a whole contact of a few fields: first through the schema, then through the back-end's own
 * preparation of phones and addresses. Contacts that come in past the form need both before they
 * are put, as the hints look for them by number and mail.
 */
const contactWith = (fields: object) => prepareReachable(clean(ContactRecord, fields))

const name = (within: Page | Locator) => within.locator('#contactNameContactAdd')
/**
 * Without exact, Playwright would also take "Add new" and "Add and continue", whose names contain
 * this one.
 */
const add = (within: Page | Locator) => within.getByRole('button', { name: 'Add', exact: true })

/**
 * Enough for a contact to be saved. Options count from zero, so index 1 takes the second one and
 * passes over the first. Tab leaves the name as a person would, before the next field is touched.
 */
async function fillRequired(form: Page | Locator, contactname: string) {
  await name(form).fill(contactname)
  await name(form).press('Tab')
  await form.locator('#contactSourceForContactAdd').selectOption({ index: 1 })
  await form.locator('#contactCategoryForContactAdd').selectOption({ index: 1 })
}

test('without name, source and category nothing is saved, and each is marked', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contactadd')
  const before = app.find(Contacts).length
  const marked = page.locator('#addContactForm .error')

  // Blanks alone count as no name: both rounds mark the same three fields and put the focus on the
  // name.
  for (const blank of ['', '   ']) {
    await name(page).fill(blank)
    await add(page).click()
    await expect(marked).toHaveCount(3)
    await expect(name(page)).toBeFocused()
    await expect(page.getByText('Please, fill the fields correctly').first()).toBeVisible()
  }
  // The marks go as soon as the fields are filled, without another press of the button.
  await fillRequired(page, 'Aysel')
  await expect(marked).toHaveCount(0)

  // February has no 31st. Everything required is filled by now, so this date alone keeps the
  // contact from being saved, and the number of contacts is still the one from the beginning.
  await page.getByLabel('Birthday').fill('31.02.1990')
  await add(page).click()
  await expect(page.getByText('Birthday is not a valid date')).toBeVisible()
  expect(app.find(Contacts)).toHaveLength(before)
})

test('hints name who may be meant, and their links leave the form alone', async ({ app }) => {
  const phones = [{ type: 'mobile', number: '+994 99 777 12 34' }]
  const emails = [{ type: 'company', value: 'zumrud@mail.example' }]
  app.put(Contacts, contactWith({ _id: 'zumrud', contactname: 'Zümrüd Qədirova', phones, emails }))
  const page = await app.signIn('demo')
  await page.goto('/contactadd')
  const hint = page.getByRole('link', { name: 'Zümrüd Qədirova' })

  // Two letters are too few for a hint; the third brings it. Small letters find the capital Z.
  await name(page).pressSequentially('zü')
  await expect(page.locator('#popover_name')).toBeHidden()
  await name(page).press('m')
  // The wait for the new window starts together with the click, or a window that opens fast would
  // be missed. The card opens beside the form, which keeps its three letters.
  const [card] = await Promise.all([page.waitForEvent('popup'), hint.click()])
  await expect(card).toHaveURL(/\/contact\/zumrud$/)
  await expect(name(page)).toHaveValue('züm')
  await page.locator('#popover_name').getByRole('button', { name: 'Close' }).click()
  await expect(hint).toBeHidden()

  const number = page.locator('.mobile_number_contact_add')
  // The known number has the country code and spaces, the typed one a leading zero: +994 99 777 12
  // 34 is 099 777 12 34 at home. The six digits 099777 show nothing yet, the seventh makes 0997771
  // and brings the hint.
  await number.pressSequentially('099777')
  await expect(hint).toBeHidden()
  await number.press('1')
  // A trial click only checks that the link could be clicked, so no second window opens and the
  // field keeps the focus. Leaving the field by Tab then hides the hint.
  await hint.click({ trial: true })
  await number.press('Tab')
  await expect(hint).toBeHidden()

  // Capitals and a blank at the end do not hide that the address is known.
  await page.locator('.email_address_contact_add').fill('ZUMRUD@mail.example ')
  await expect(hint).toBeVisible()
})

test('whoever may not see the numbers of contacts reads that one is known, and no name', async ({ app }) => {
  const phones = [{ type: 'mobile' as const, number: '050 777 05 06' }]
  app.put(Contacts, contactWith({ contactname: 'Aysel Quliyeva', phones }))
  const page = await app.signIn('seller')
  await page.goto('/companyadd?phone=0507770506')
  // The number came with the address of the page and not by typing; a click into its field is what
  // brings the hint.
  await page.locator('input[value="0507770506"]').click()
  const hint = page.locator('.popover_phone')
  await expect(hint).toContainText('Known customer')
  // The text says that the number is known, and without a link nothing leads to the contact.
  await expect(hint.getByRole('link')).toHaveCount(0)
})

test('whoever may add contacts but see none goes on with the next one', async ({ app }) => {
  // Takes from the sellers the right to see contacts, but not the one to add them. There is no
  // card to go to after saving, so the form has to stay and become empty.
  app.refuse('sellers', 'contacts', 'show')
  const page = await app.signIn('seller')
  await page.goto('/contactadd')
  await fillRequired(page, 'Aysel Quliyeva')
  await add(page).click()
  await expect(page.getByText('Contact added')).toBeVisible()
  await expect(name(page)).toHaveValue('')
  expect(app.find(Contacts, { contactname: 'Aysel Quliyeva' })).toHaveLength(1)
})

test('phones and tags are kept, the one that is still being typed too, and colleagues see the contact', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  const colleague = await app.signIn('manager')
  await page.goto('/contactadd')
  await fillRequired(page, 'Aaron Abbasov')

  // The locator is looked up anew at each use: one field here, two once the button has added a
  // row, hence nth(1) for the second.
  const numbers = page.locator('.mobile_number_contact_add')
  await numbers.fill('050 111 22 33')
  await page.locator('#addbuttonPhone').click()
  await page.locator('.selectPhoneType').nth(1).selectOption('Mobile phone')
  await numbers.nth(1).fill('+994 55 111 22 33')
  // Enter finishes the first tag. The second is still being typed when the form is sent and has to
  // go along all the same.
  await page.locator('#tags_contact_add').fill('vip')
  await page.locator('#tags_contact_add').press('Enter')
  await page.locator('#tags_contact_add').pressSequentially('Expo')
  await add(page).click()
  await expect(page.getByText('Contact added')).toBeVisible()

  const [contact] = app.find(Contacts, { contactname: 'Aaron Abbasov' })
  // The first row was never given a type and is kept as work. Both numbers keep the spaces they
  // were typed with.
  expect(contact?.phones).toEqual([
    { type: 'work', number: '050 111 22 33' },
    { type: 'mobile', number: '+994 55 111 22 33' },
  ])
  // The new tag may come a moment after the contact, so it is waited for before the tags are read.
  await expect.poll(() => app.find(Tags, { name: 'Expo' })).toHaveLength(1)
  const tags = app.find(Tags, ({ _id }) => !!contact?.tagIds.includes(_id))
  // The typed vip has found the tag VIP that was there, and no second one in small letters was
  // made.
  expect(tags.map(tag => tag.name).sort()).toEqual(['Expo', 'VIP'])

  await colleague.goto('/contacts')
  await expect(colleague.getByRole('link', { name: 'Aaron Abbasov' })).toBeVisible()
})

test('a picked company whose name was changed does not go along', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contactadd')
  await fillRequired(page, 'Aysel')
  const company = page.locator('#company_name')
  await company.fill('Sahil')
  await page.getByRole('option', { name: /Sahil Qida/ }).click()
  await expect(company).toHaveValue('Sahil Qida')

  // Takes one letter from the picked name, which leaves Sahil Qid. The company that was picked
  // must not be saved behind a text that no longer names it.
  await company.press('End')
  await company.press('Backspace')
  await page.locator('#post_contact').fill('Director')
  await add(page).click()
  await expect(page.getByText('Please, fill the fields correctly')).toBeVisible()
  await expect(company).toHaveValue('Sahil Qid')
  await expect(company).toHaveAttribute('aria-invalid', 'true')
  // A second press is no way around the mark: still nothing is saved.
  await add(page).click()
  expect(app.find(Contacts, { contactname: 'Aysel' })).toEqual([])

  // An empty field is a valid answer, unlike a name that stands for nobody: the contact is saved
  // with null as its company.
  await company.fill('')
  await add(page).click()
  await expect(page.getByText('Contact added')).toBeVisible()
  expect(app.find(Contacts, { contactname: 'Aysel' })).toMatchObject([{ company: null }])
})

test('a missing company is added on the way; the contact waits and then works there', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contactadd')
  await fillRequired(page, 'Aysel')
  await page.locator('#company_name').pressSequentially('Yeni Ulduz')
  await page.getByRole('button', { name: 'Add new' }).first().click()

  const dialog = page.getByRole('dialog', { name: 'Add company' })
  await expect(dialog.locator('#companyname')).toHaveValue('Yeni Ulduz')
  await dialog.locator('#companySource').selectOption({ index: 1 })
  await dialog.locator('#companyCategory').selectOption({ index: 1 })
  // Looked for within the dialog, as the contact form behind it has an Add button too.
  await add(dialog).click()
  await expect(dialog).toBeHidden()
  await expect(page.locator('#company_name')).toHaveValue('Yeni Ulduz')
  await expect(page.locator('#company_name')).not.toHaveAttribute('aria-invalid')
  // Saving the company fills the field behind the dialog, but must not send the waiting contact.
  expect(app.find(Contacts, { contactname: 'Aysel' })).toEqual([])

  await add(page).click()
  await expect(page.getByText('Contact added')).toBeVisible()
  const [contact] = app.find(Contacts, { contactname: 'Aysel' })
  const [company] = app.find(ClientCompanies, { companyname: 'Yeni Ulduz' })
  // The link is kept on both sides, the company's list of contacts and the contact's company, and
  // the two have to agree.
  expect(company?.contacts).toEqual([contact?._id])
  expect(contact?.company).toBe(company?._id)
})

test('a form is not lost by mistake: a step back closes a dialog, and asks once something is typed', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await page.getByRole('main').getByRole('link', { name: 'New' }).click()
  await name(page).fill('Aysel')
  await page.getByRole('button', { name: 'Add new' }).first().click()
  const dialog = page.getByRole('dialog', { name: 'Add company' })
  await dialog.locator('#companyname').pressSequentially('sahil')
  await expect(dialog.locator('#popover_name')).toBeVisible()
  // Escape closes only what lies on top: the hints go, and the dialog under them stays.
  await page.keyboard.press('Escape')
  await expect(dialog.locator('#popover_name')).toBeHidden()
  await expect(dialog).toBeVisible()

  // The first step back is used up by the dialog. The page does not change, and the contact form
  // still has its name.
  await page.goBack()
  await expect(dialog).toBeHidden()
  await expect(name(page)).toHaveValue('Aysel')
  await page.goBack()
  const question = page.getByRole('dialog', { name: 'Leave without saving?' })
  await expect(question).toBeVisible()
  // The question is a layer as well, so a step back closes it like Cancel does, and the form
  // stays. The next step has to ask again.
  await page.goBack()
  await expect(question).toBeHidden()
  await page.goBack()
  await question.getByRole('button', { name: 'Cancel' }).click()
  await expect(question).toBeHidden()
  await expect(name(page)).toHaveValue('Aysel')
  // Only Leave lets the step happen, and it leads to the list from which the form was opened.
  await page.goBack()
  await question.getByRole('button', { name: 'Leave' }).click()
  await expect(page).toHaveURL(/\/contacts$/)
})

test('another caller or customer gets a form of his own, after a question where something is typed', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  // Has to come before the page is opened, so that its timers run by the clock that the test moves
  // on below.
  await page.clock.install()
  await page.goto('/contactadd')
  await name(page).fill('Aysel')
  const about = { isIncoming: true, number: '0779998877' }
  // Reports a running call straight to the back-end, as if the telephone had done it; the page
  // hears of it by itself.
  tellCall(new CompanyMe(app.backend, demoTenant), '101', { name: 'call', state: 'callStatusInCall', about })
  const addCaller = page.locator('#phone').getByRole('link', { name: 'Add contact' })
  const question = page.getByRole('dialog', { name: 'Leave without saving?' })
  await expect(addCaller).toBeVisible()
  // Whoever presses something in the phone has seen what it says.
  await page.clock.runFor(2_000)
  await addCaller.click()
  await question.getByRole('button', { name: 'Leave' }).click()
  // The caller's number stands in the form, set in groups, and the name typed for somebody else is
  // gone.
  await expect(page.locator('.multi-phone')).toHaveValue('077 999 88 77')
  await expect(name(page)).toHaveValue('')

  const [contact] = app.find(Contacts)
  await page.goto(`/contact/${contact!._id}`)
  // The form opened from a contact begins with that customer. The same kind of form from the menu
  // must not inherit him, and as nothing was typed, no question comes in between.
  await page.locator('.this_add_new_lead').click()
  const customer = page.locator('#contact_name_lead')
  await expect(customer).toHaveValue(contact!.contactname)
  await page.getByRole('button', { name: 'New', exact: true }).click()
  await page.getByRole('menuitem', { name: 'Deal' }).click()
  await expect(customer).toHaveValue('')
})

test('Enter picks the name that is marked, whatever comes in before it', async ({ app }) => {
  const [known] = app.find(ClientCompanies)
  // A copy of a known company under a new name. Its id is the bare letter or word, which the last
  // check compares.
  const put = (name: string) => app.put(ClientCompanies, { ...known!, _id: name, companyname: `Xəzinə ${name}` })
  for (const name of ['C', 'D', 'E']) put(name)
  const page = await app.signIn('demo')
  await page.goto('/contactadd')
  const company = page.locator('#company_name')
  const first = page.locator('.name_search_li').first()
  // What comes in, what Enter must pick, and how often the arrow is pressed. First C, D, E are
  // listed with C marked; B comes in above, and Enter still takes C. Then B is first, two steps
  // down mark D, and A above it changes nothing.
  for (const [before, marked, steps] of [
    ['B', 'C', 0],
    ['A', 'D', 2],
  ] as const) {
    await company.fill('Xəzinə')
    await expect(first).toHaveText(/Xəzinə [BC]/)
    for (let step = 0; step < steps; step++) await company.press('ArrowDown')
    put(before)
    // Enter is pressed only once the newcomer is drawn, or the list would not have moved under the
    // mark yet.
    await expect(first).toHaveText(`Xəzinə ${before}`)
    await company.press('Enter')
    await expect(company).toHaveValue(`Xəzinə ${marked}`)
  }
  // Where there was none, it is the one that comes.
  await company.fill('Xəzinə Yeddi')
  // Without this wait the company could arrive before the empty answer was ever shown.
  await expect(page.getByText(/There is no .* with this name/)).toBeVisible()
  put('Yeddi')
  await expect(first).toHaveText('Xəzinə Yeddi')
  await company.press('Enter')
  await expect(company).toHaveAttribute('data-id', 'Yeddi')
})

test('of several new people of a company that calls, the first one gets its number', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/companyadd?phone=0501112233')
  const form = page.getByRole('dialog', { name: 'Add contact' })
  const addNew = page.getByRole('button', { name: 'Add new' }).first()
  await page.locator('#contact_name').fill('Aysel')
  await addNew.click()
  // The number from the page's address goes to the first new person. The second form opens without
  // it, and without the name of the first.
  await expect(form.locator('.multi-phone')).toHaveValue('0501112233')
  await fillRequired(form, 'Aysel')
  await add(form).click()
  await expect(form).toBeHidden()
  await addNew.click()
  await expect(name(form)).toHaveValue('')
  await expect(form.locator('.multi-phone')).toHaveValue('')
})

test('a company is added with people, one of them new, and with a source that was missing', async ({ app }) => {
  app.put(Contacts, contactWith({ _id: 'free', contactname: 'Zümrüd Qədirova' }))
  const page = await app.signIn('demo')
  // In a query a bare plus is commonly read as a space, yet the field has to show the number with
  // its plus.
  await page.goto('/companyadd?phone=+994501112233')
  await expect(page.locator('.multi-phone-company')).toHaveValue('+994501112233')
  await page.locator('#companyname').fill('Yeni Ulduz')
  await page.locator('#companyname').press('Tab')
  await page.locator('#contact_name').fill('Zümrüd')
  await page.getByRole('option', { name: 'Zümrüd Qədirova' }).click()

  // Both buttons are called the same; the one for people stands before the one for sources. They
  // are listed once, without waiting, which works because the form is already there.
  const [newContact, newSource] = await page.getByRole('button', { name: 'Add new' }).all()
  await newContact!.click()
  const form = page.getByRole('dialog', { name: 'Add contact' })
  await fillRequired(form, 'Aysel')
  await add(form).click()
  await expect(page.locator('.search_company_name2')).toHaveCount(2)
  await expect(page.locator('.search_company_name2').nth(1)).toHaveValue('Aysel')

  await newSource!.click()
  await page.getByLabel('Source name').fill('Radio')
  await page.keyboard.press('Enter')
  // The source that was just added is also the chosen one, so the form can be sent without picking
  // it.
  await expect(page.locator('#companySource option:checked')).toHaveText('Radio')
  await page.locator('#companyCategory').selectOption({ index: 1 })
  await page.getByRole('button', { name: 'Add and continue' }).click()
  await expect(page.getByText('Company added')).toBeVisible()

  const [company] = app.find(ClientCompanies, { companyname: 'Yeni Ulduz' })
  // Both people point to the company, the one who was there before and the new one, and its own
  // list has two entries.
  const people = app.find(Contacts, { company: company?._id }).map(({ contactname }) => contactname)
  expect(people.sort()).toEqual(['Aysel', 'Zümrüd Qədirova'])
  expect(company?.contacts).toHaveLength(2)
  await expect(page.locator('#companyname')).toHaveValue('')
  // The form begins anew, with one row for people again.
  await expect(page.locator('.search_company_name2')).toHaveCount(1)
})

test('a lost answer costs nothing that was typed, makes no second contact, and none of two', async ({ app }) => {
  const page = await app.signIn('demo')
  const loseAnswers = await losingAnswers(page)
  await page.goto('/contactadd')
  await fillRequired(page, 'Aysel')
  await page.locator('#tags_contact_add').fill('Expo')
  loseAnswers(true)
  await add(page).click()
  const found = () => app.find(Contacts, { contactname: 'Aysel' })
  // The back-end may be stopped only after it has saved the contact. The page then has no answer
  // and cannot know whether the record is there.
  await expect.poll(found).toHaveLength(1)
  await app.stopBackend()

  await expect(page.getByText(/The connection was lost/)).toBeVisible()
  await expect(add(page)).toBeEnabled()
  await expect(name(page)).toHaveValue('Aysel')
  await expect(page.getByText('Expo', { exact: true })).toBeVisible()

  loseAnswers(false)
  // Something is changed before the second try. It has to reach the contact that was already
  // saved, so one record is found, and it has the new post.
  await page.locator('#post_contact').fill('Director')
  await app.startBackend(page)
  await page.getByRole('button', { name: 'Add and continue' }).click()
  await expect(page.getByText('Contact added')).toBeVisible()
  expect(found()).toMatchObject([{ post: 'Director' }])
  await expect.poll(() => app.find(Tags, { name: 'Expo' })).toHaveLength(1)

  // Who sees that the record is there types the next one over it.
  await fillRequired(page, 'Emil')
  loseAnswers(true)
  await add(page).click()
  await expect.poll(() => app.find(Contacts, { contactname: 'Emil' })).toHaveLength(1)
  await app.stopBackend()
  await expect(add(page)).toBeEnabled()
  // Another name over a contact that was saved without an answer means another person: Emil must
  // not be renamed. This press happens without a back-end and cannot succeed yet.
  await name(page).fill('Leyla')
  await add(page).click()
  await expect(add(page)).toBeEnabled()
  loseAnswers(false)
  await app.startBackend(page)
  // Nobody has touched the form since.
  await expect(page.getByRole('heading', { name: 'Leyla' })).toBeVisible()
  // Both exist, and once each: the repeated sending has neither doubled Emil nor put Leyla in his
  // place.
  for (const contactname of ['Emil', 'Leyla']) expect(app.find(Contacts, { contactname })).toHaveLength(1)
})

test('on a phone, by keyboard alone, any text is kept as it was typed', async ({ app }) => {
  const page = await app.signIn('demo', { width: 390, height: 844 })
  await page.goto('/contactadd')
  // Markup, quotes, an ampersand, an emoji that takes two UTF-16 units, and 400 letters outside
  // ASCII: whatever escapes, cuts or counts wrongly would change it.
  const text = `Aa <b>Ann</b> & "Co" 🧿 ${'ə'.repeat(400)}`
  await tabTo(page.locator('#contactNameContactAdd'))
  await page.keyboard.insertText(text)
  await tabTo(page.locator('#contactSourceForContactAdd'))
  // Typed letters pick the option of a focused select that begins with them.
  await page.keyboard.type('Sayt')
  await tabTo(page.locator('#contactCategoryForContactAdd'))
  await page.keyboard.type('Client')
  await tabTo(page.locator('textarea'))
  await page.keyboard.type('First line')
  // In a field of several lines Enter begins a new line and must not send the form; on the button
  // below it does.
  await page.keyboard.press('Enter')
  await page.keyboard.type('<i>second</i>')
  await tabTo(page.locator('#submit_form'))
  await page.keyboard.press('Enter')
  await expect(page.getByText('Contact added')).toBeVisible()

  const [contact] = app.find(Contacts, { contactname: text })
  expect(contact?.customFields.textarea).toMatchObject([{ value: 'First line\n<i>second</i>' }])
  await page.goto('/contacts')
  // The name is found as plain text, so its tags are shown as characters and not taken for markup.
  await expect(page.getByText(text)).toBeVisible()
})
