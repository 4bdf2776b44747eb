/*
 * Drives the contact and company cards in a browser, from reading and editing to deleting, with
 * one or more signed-in people at once. A test puts the records it needs straight into the backend
 * with `app.put`, opens a card, works on it as a person would, and checks the outcome on the page
 * and often in the store with `app.find`. The order matters: `expect` on a locator retries until
 * it holds, while `app.find` reads once, so a visible sign of the finished save has to be awaited
 * before the store is read. Locators are looked up anew at each use, which is why one made early
 * still works after a reload or a second visit.
 */
import type { Page } from '@playwright/test'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import { CompanyRecord } from 'model/companies/companies'
import { ContactRecord } from 'model/contacts/contacts'
import { clean } from 'model/platform/schema'
import { nameOf } from 'model/record/recordKinds'
import { expect, tabTo, test, total } from './app'

/**
 * The id doubles as the name, so one word serves in the address `/contact/Ann`, in headings and in
 * links. `more` is spread last and may therefore replace the name, as the test of long names does.
 */
const contactNamed = (_id: string, more: object = {}) => clean(ContactRecord, { _id, contactname: _id, ...more })
const companyNamed = (_id: string, more: object = {}) => clean(CompanyRecord, { _id, companyname: _id, ...more })

/** The innermost section with that heading. */
const panel = (page: Page, title: string) =>
  page.locator('section', { has: page.getByRole('heading', { name: title, exact: true, level: 2 }) }).last()
const updated = (page: Page) => page.getByText('Updated')

test('a saved field changes nothing else: the contact stays with its group, and its old source', async ({ app }) => {
  // Neither public nor without a group: this is what hides Ann from the seller further down, and
  // what the save must leave alone.
  app.put(Contacts, contactNamed('Ann', { groupId: 'managers', publicData: false, contactSource: 'ins' }))
  const page = await app.signIn('demo')
  await page.goto('/contact/Ann')
  const info = panel(page, 'Other information')
  await expect(info).toContainText('Instagram')
  await page.locator('#profile_other_edit').click()
  await page.locator('#post_contact').fill('Director')
  // It becomes a tag when the field is left, which moves the button.
  await page.locator('#tagsEditContactOther').pressSequentially('Buys for several restaurants')
  await page.locator('.company_form_edit_other').click()
  await expect(updated(page)).toBeVisible()
  // One expression instead of four checks, because it also fixes the order in which the values
  // stand on the card.
  await expect(info).toContainText(/Instagram.*Director.*Menecerlər.*Buys for several restaurants/)
  // Only fields that the form was not asked to change are compared here; `toMatchObject` ignores
  // the rest, which the panel has already shown.
  expect(app.find(Contacts, { _id: 'Ann' })[0]).toMatchObject({
    groupId: 'managers',
    contactSource: 'ins',
    publicData: false,
  })

  const seller = await app.signIn('seller')
  // Ann exists but is hidden from the seller, and "nope" does not exist. Both must end in the same
  // words, so that the answer does not give away which ids are taken.
  for (const id of ['Ann', 'nope']) {
    await seller.goto(`/contact/${id}`)
    await expect(seller.getByText('Page not found')).toBeVisible()
    await expect(seller.getByRole('navigation', { name: 'Menu' })).toBeVisible()
  }
})

test('whoever looks at a record reads that somebody has deleted it', async ({ app }) => {
  const ann = contactNamed('Ann')
  app.put(Contacts, ann)
  const page = await app.signIn('demo')
  await page.goto('/contact/Ann')
  // The card has to be open before the record goes. Without this wait the removal could come
  // first, and the page would be opening a missing contact instead of losing one that it shows.
  await expect(panel(page, 'Other information')).toBeVisible()
  // Nothing is clicked or reloaded after this, so the news must reach the open page by itself.
  app.remove(Contacts, [ann])
  await expect(page.getByText('It was deleted')).toBeVisible()
})

test('people are taken out of a company, moved and added; each of their cards knows', async ({ app }) => {
  // The link is stored on both sides, as `company` of the contact and as `contacts` of the
  // company. A test that puts only one of them starts from records that disagree.
  const people = ['Ann', 'Bob', 'Eve'].map(id => contactNamed(id, { company: 'Cafe' }))
  app.put(Contacts, ...people, contactNamed('Zulfugar'))
  app.put(ClientCompanies, companyNamed('Cafe', { contacts: ['Ann', 'Bob', 'Eve'] }))
  const page = await app.signIn('demo')
  await page.goto('/company/Cafe')
  await page.locator('#profile_company_edit').click()
  // An emptied name is the first way to take somebody out, here Ann; the button in the next step
  // is the second, for Bob.
  await page.locator('#contact_name').fill('')
  await page.getByRole('button', { name: 'Delete Bob' }).last().click()
  // The keyboard steps after this have no click of their own: Enter presses whatever has the
  // focus, and the typing goes to the row which that opens. If the focus were lost with Bob's row,
  // they would go nowhere.
  await expect(page.getByRole('button', { name: 'Add one more' }).first()).toBeFocused()
  await page.keyboard.press('Enter')
  await page.keyboard.type('zulfu')
  await page.getByRole('option', { name: 'Zulfugar' }).click()
  await page.locator('.contactsSaveButton').click()
  await expect(updated(page)).toBeVisible()
  await expect(panel(page, 'Linked contacts').getByRole('link')).toHaveText(['Eve', 'Zulfugar'])
  // From Ann, Bob, Eve the emptied and the deleted row are gone and the new one comes last.
  // `toEqual` compares the whole list, so a leftover blank entry would fail it.
  expect(app.find(ClientCompanies, { _id: 'Cafe' })[0]?.contacts).toEqual(['Eve', 'Zulfugar'])

  // Only the company was saved, yet the other side must follow: Zulfugar, put without a company,
  // now has one, and Ann has lost hers.
  await page.getByRole('link', { name: 'Zulfugar' }).click()
  await expect(panel(page, 'Company').getByRole('link', { name: 'Cafe' })).toBeVisible()
  await page.goto('/contact/Ann')
  await expect(panel(page, 'Company')).toContainText('No company chosen')
})

test('what is typed for one contact never reaches another', async ({ app }) => {
  const phones = [{ type: 'work', number: '012 555 00 01' }]
  app.put(Contacts, contactNamed('Ann', { company: 'Cafe', phones }), contactNamed('Bob', { company: 'Cafe' }))
  app.put(ClientCompanies, companyNamed('Cafe', { contacts: ['Ann', 'Bob'] }))
  const page = await app.signIn('demo')
  await page.goto('/contact/Bob')
  // Going by links builds the history Bob, Cafe, Ann, so that `history.go(-2)` below jumps from
  // one contact straight to another, with Ann's form still open.
  await page.getByRole('link', { name: 'Cafe' }).click()
  await page.getByRole('link', { name: 'Ann' }).click()
  await page.locator('#profile_contact_edit').click()
  await page.locator('.multi-phone-edit-profile').fill('050 111 22 33')
  await page.evaluate(() => history.go(-2))
  await page.getByRole('button', { name: 'Leave' }).click()

  await expect(page.getByRole('heading', { name: 'Bob' })).toBeVisible()
  // Ann's open form must not turn up on Bob's card; his begins closed.
  await expect(page.locator('.multi-phone-edit-profile')).toHaveCount(0)
  await page.locator('#profile_contact_edit').click()
  await page.locator('[name=web]').fill('javascript:alert(1)')
  await page.locator('#button_profile_contact').click()
  await expect(updated(page)).toBeVisible()
  // The address is kept and shown as typed, but not as a link. Bob has no phones for a reason:
  // numbers are links in this panel, and one of them would spoil the count of zero.
  await expect(panel(page, 'Contact numbers')).toContainText('javascript:alert(1)')
  await expect(panel(page, 'Contact numbers').getByRole('link')).toHaveCount(0)
  // Ann keeps the phones she was put with, since her new number was given up with "Leave", and
  // what was saved for Bob has not landed on her.
  expect(app.find(Contacts, { _id: 'Ann' })[0]).toMatchObject({ phones, web_site: '' })
  expect(app.find(Contacts, { _id: 'Bob' })[0]).toMatchObject({ phones: [] })
})

test('two people edit one card at the same time, and what each of them has done stays', async ({ app }) => {
  const phones = [{ type: 'work', number: '012 555 00 01' }]
  app.put(Contacts, contactNamed('Ann', { phones }))
  const [page, colleague] = [await app.signIn('demo'), await app.signIn('manager')]
  // The order counts: the colleague saves first, so the other page then saves from forms that were
  // opened before his change.
  const both = [
    [colleague, '055 222 00 02', 'Wholesale'],
    [page, '077 333 00 03', 'Exhibition'],
  ] as const
  // All forms are opened and filled before any is saved. In a single loop the second person would
  // start from the first one's result, and the edits would never overlap.
  for (const [page, number, tag] of both) {
    await page.goto('/contact/Ann')
    await page.locator('#profile_contact_edit').click()
    await page.locator('#addbuttonPhone').click()
    // Ann already has one number, so the added row is the last one.
    await page.locator('.multi-phone-edit-profile').last().fill(number)
    await page.locator('#profile_other_edit').click()
    await page.locator('#tagsEditContactOther').fill(tag)
  }
  for (const [page, number, tag] of both) {
    await page.locator('#button_profile_contact').click()
    await page.locator('.company_form_edit_other').click()
    // Each save is awaited on the saver's own page before the next person's turn, which keeps the
    // order of the saves certain.
    await expect(panel(page, 'Contact numbers').getByRole('link', { name: number })).toBeVisible()
    await expect(panel(page, 'Other information')).toContainText(tag)
  }
  // `page` is the outer one again, that of demo, who saved last. It must show the colleague's 055
  // 222 00 02 and "Wholesale" beside its own entries, or the later save has overwritten the
  // earlier.
  for (const [, number, tag] of both) {
    await expect(panel(page, 'Contact numbers')).toContainText(number)
    await expect(panel(page, 'Other information')).toContainText(tag)
  }
})

test('a card with something typed is left only after a question; a note waits for one who comes back', async ({
  app,
}) => {
  app.put(Contacts, contactNamed('Ann'))
  const page = await app.signIn('demo')
  await page.goto('/contact/Ann')
  const contacts = page.getByRole('link', { name: 'Contacts' })
  const question = page.getByRole('dialog')
  const edits = [
    [page.getByRole('main').getByRole('button', { name: 'Edit', exact: true }), '#contact_name_edit'],
    [page.locator('#profile_contact_edit'), '[name=web]'],
    [page.locator('#profile_other_edit'), '#post_contact'],
  ] as const
  // Each round tries both answers: "Cancel" stays with the text intact, "Leave" goes to the list.
  // Going back at the end brings the card up again for the next form.
  for (const [open, field] of edits) {
    await open.click()
    await page.locator(field).fill('Typed')
    await contacts.click()
    await question.getByRole('button', { name: 'Cancel' }).click()
    await expect(page.locator(field)).toHaveValue('Typed')
    await contacts.click()
    await question.getByRole('button', { name: 'Leave' }).click()
    await expect(total(page)).toContainText('Contacts')
    await page.goBack()
  }

  // Unlike the forms, an unfinished note raises no question within the app, because it is still
  // there on return.
  await page.locator('#note-div').fill('Half a sen')
  await contacts.click()
  await expect(total(page)).toContainText('Contacts')
  await page.goBack()
  await expect(page.locator('#note-div')).toHaveValue('Half a sen')
  // A reload makes the browser itself ask. The listener has to stand before the reload begins, and
  // the reload is awaited only after the answer, since it cannot finish while the dialog is open.
  const asked = page.waitForEvent('dialog')
  const reload = page.reload()
  await (await asked).accept()
  await reload
  await expect(page.locator('#note-div')).toHaveValue('')
})

test('whoever steps back to a card finds the tab that he had open; opened anew, it begins on its first one', async ({
  app,
}) => {
  // Taken from the deals that the app already has: any with a company will do, and the test cannot
  // run without one.
  const deal = app.find(Deals).find(({ company }) => company)!
  const [company] = app.find(ClientCompanies, { _id: deal.company! })
  const name = nameOf('deal', deal)
  const page = await app.signIn('demo', { width: 390, height: 844 })
  await page.goto(`/company/${deal.company}`)
  await page.getByRole('button', { name: 'Activity' }).click()
  await page.locator('#tabs_phone').selectOption({ label: 'Deals' })
  const deals = page.getByRole('tabpanel', { name: 'Deals' })

  // A dialog over the first page of a browser's tab gives that another entry of the history.
  await page.getByRole('button', { name: 'Delete', exact: true }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()
  await deals.getByRole('link', { name }).click()
  await expect(total(page)).toContainText(name)
  await page.goBack()
  await expect(deals).toBeVisible()

  // Forward leads to the deal again, and its link opens the same company as a new visit. That one
  // must not inherit the remembered tab: it starts with "About", and "Activity" with its notes.
  await page.goForward()
  await page.getByRole('link', { name: company!.companyname, exact: true }).click()
  await expect(page.getByRole('button', { name: 'About' })).toHaveAttribute('aria-pressed', 'true')
  await page.getByRole('button', { name: 'Activity' }).click()
  await expect(page.getByRole('tabpanel', { name: 'Notes' })).toBeVisible()
})

test('the buttons of a long form stay in view and cover no field; the name stays on top', async ({ app }) => {
  app.put(Contacts, contactNamed('Ann'))
  // The window is low on purpose, so that the form does not fit and has to scroll under its
  // buttons.
  const page = await app.signIn('demo', { width: 1280, height: 620 })
  await page.goto('/contact/Ann')
  await page.locator('#profile_other_edit').click()
  const save = page.locator('.company_form_edit_other')
  const fields = page.locator('form', { has: save }).locator('input:visible, select, textarea')
  for (const field of await fields.all()) {
    await field.focus()
    // Measured after the focus, which may have scrolled the form; boxes taken earlier would be out
    // of date.
    const [around, button] = [(await field.boundingBox())!, (await save.boundingBox())!]
    // The lower edge of the field may touch the upper edge of the button but not pass it: with the
    // button at 560, a field that starts at 530 may be 30 high at most.
    expect(around.y + around.height).toBeLessThanOrEqual(button.y)
    expect(button.y + button.height).toBeLessThanOrEqual(620)
  }
  await expect(page.getByRole('heading', { name: 'Ann' })).toBeInViewport({ ratio: 1 })
  await expect(page.locator('#note-div')).toBeInViewport({ ratio: 1 })
})

test("a line of the company's own goes with its last tick; a day that no calendar has is not saved", async ({
  app,
}) => {
  app.put(Contacts, contactNamed('Ann'))
  const page = await app.signIn('demo')
  await page.goto('/contact/Ann')
  const info = panel(page, 'Other information')
  const boxes = page.getByRole('group', { name: 'Maraqları' }).getByRole('checkbox')
  const save = () => page.locator('.company_form_edit_other').click()

  await page.locator('#profile_other_edit').click()
  await boxes.nth(0).check()
  await boxes.nth(1).check()
  await page.locator('[name=birthday]').fill('31.02.1990')
  // Moves the focus away from the birthday, so the checks below prove that the refused save brings
  // it back and scrolls to it.
  await page.locator('form textarea').last().fill('Typed after it')
  await save()
  await expect(page.getByText('Birthday is not a valid date')).toBeVisible()
  await expect(page.locator('[name=birthday]')).toBeFocused()
  await expect(page.locator('[name=birthday]')).toBeInViewport({ ratio: 1 })
  await page.locator('[name=birthday]').fill('5.3.1990')
  await save()
  // The day is read before the month: 5.3.1990 is 5 March. The comma at the end of the expression
  // shows that both ticked values are listed.
  await expect(info).toContainText(/5 March 1990.*Maraqları.*, /)

  await page.locator('#profile_other_edit').click()
  await boxes.nth(0).uncheck()
  await boxes.nth(1).uncheck()
  await page.locator('[name=birthday]').fill('')
  await save()
  await expect(page.locator('#profile_other_edit')).toBeFocused()
  await expect(info).not.toContainText(/Maraqları|Birthday/)
  await page.reload()
  // Awaited first because the check after it is a negative one, which a panel not yet filled would
  // pass as well.
  await expect(info).toContainText('Who can see')
  await expect(info).not.toContainText(/Maraqları|Birthday/)
})

test("a number of the company's own keeps its comma, and words are none", async ({ app }) => {
  app.put(ClientCompanies, companyNamed('Cafe'))
  const page = await app.signIn('demo')
  await page.goto('/company/Cafe')
  await page.locator('#profile_other_edit').click()
  const staff = page.locator('#companyStaff')
  await staff.fill('many')
  await staff.press('Enter')
  await expect(page.getByText('Please enter a number')).toBeVisible()
  await staff.blur()
  await staff.click()
  // Typing does not clear a field, so the exact value found below also shows that nothing of
  // "many" was left in it.
  await page.keyboard.type('12,5')
  await staff.press('Enter')
  await expect(updated(page)).toBeVisible()
  // The value stays text, comma included. An array in `toMatchObject` must have the same length,
  // so there is exactly one entry.
  expect(app.find(ClientCompanies, { _id: 'Cafe' })[0]?.customFields.input).toMatchObject([{ value: '12,5' }])
})

test('a contact is deleted from its card, which names the deals of his; where that fails it is still there', async ({
  app,
}) => {
  app.put(Contacts, contactNamed('Ann'))
  // A copy of an existing deal supplies the other fields; only the customer, the id and the name
  // are replaced.
  const deal = { ...app.find(Deals)[0]!, contacts: 'Ann' }
  // The names contain commas themselves, which is why the message below has to separate them with
  // semicolons.
  for (const leadname of ['Terrace, Ann', 'Tea corner, Ann']) app.put(Deals, { ...deal, _id: leadname, leadname })
  const page = await app.signIn('demo')
  await page.goto('/contact/Ann')
  await page.getByRole('button', { name: 'Delete' }).click()
  await expect(page.getByText('that lose a customer: Terrace, Ann; Tea corner, Ann.')).toBeVisible()
  const confirm = page.locator('#myModalDeleteContact .delete_contact_contact')
  // Stopped only now, when the dialog is open, so that the deletion itself is what fails. The
  // dialog must survive it, as the same button is pressed again once the backend is back.
  await app.stopBackend()
  await confirm.click()
  await expect(page.getByText(/The connection was lost/)).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Ann', level: 1 })).toBeVisible()

  await app.startBackend(page)
  await confirm.click()
  await expect(page.getByText('Contact deleted')).toBeVisible()
  await expect(page).toHaveURL(/\/contacts$/)
  await expect(page.getByRole('heading', { level: 1 })).toHaveText('Contacts 420')
})

test('a name without a blank stays in its panel, however long it is', async ({ app }) => {
  // 8 letters times 25 make 200 characters with no place to break a line, and the same name serves
  // for both records.
  const name = 'Abcdefgh'.repeat(25)
  app.put(Contacts, contactNamed('Ann', { contactname: name, company: 'Cafe' }))
  app.put(ClientCompanies, companyNamed('Cafe', { companyname: name, contacts: ['Ann'] }))
  const cards = [
    ['/contact/Ann', 'Company'],
    ['/company/Cafe', 'Linked contacts'],
  ] as const
  for (const width of [1440, 390]) {
    const page = await app.signIn('demo', { width })
    for (const [path, title] of cards) {
      await page.goto(path)
      const [link, around] = [panel(page, title).getByRole('link', { name }), panel(page, title)]
      const [inner, outer] = [(await link.boundingBox())!, (await around.boundingBox())!]
      // Compares the right edges: a link that starts at 20 and is 300 wide needs a panel that
      // reaches to 320 or more. The second argument of `expect` names the page and width that
      // failed.
      expect(inner.x + inner.width, `${path} at ${width}`).toBeLessThanOrEqual(outer.x + outer.width)
    }
  }
})

test('Escape leaves a form in which nothing was typed, and no other', async ({ app }) => {
  app.put(Contacts, contactNamed('Ann'))
  const page = await app.signIn('demo')
  await page.goto('/contact/Ann')
  const pencil = page.locator('#profile_other_edit')
  const post = page.locator('#post_contact')
  await pencil.click()
  await post.press('Escape')
  await expect(pencil).toBeFocused()
  // Enter opens the form again only because Escape has put the focus back on the pencil.
  await page.keyboard.press('Enter')
  await post.fill('Director')
  await post.press('Escape')
  await expect(post).toHaveValue('Director')
  await page.getByRole('button', { name: 'Edit', exact: true }).click()
  const name = page.locator('#contact_name_edit')
  await name.fill('Eve')
  await name.press('Escape')
  await expect(name).toHaveValue('Eve')
})

test('on a phone, by keyboard alone, a contact gets a new name and a note', async ({ app }) => {
  // "Ann Leeds" is there to be suggested when "Ann Lee" is typed.
  app.put(Contacts, contactNamed('Ann'), contactNamed('Ann Leeds'))
  const page = await app.signIn('demo', { width: 390, height: 844 })
  await page.goto('/contact/Ann')
  const button = (name: string) => page.getByRole('main').getByRole('button', { name, exact: true })
  await tabTo(button('Edit'))
  await page.keyboard.press('Enter')
  // No field is clicked: the form must have put the focus in the name by itself, and after the
  // refused save it must do so again.
  await page.keyboard.press('Control+A')
  // Blanks alone count as no name.
  await page.keyboard.type('   ')
  await tabTo(button('Save'))
  await page.keyboard.press('Enter')
  await expect(page.getByText('Name and surname cannot be empty')).toBeVisible()
  await page.keyboard.press('Control+A')
  await page.keyboard.type('Ann Lee')
  await expect(page.locator('#popover_name')).toContainText('Ann Leeds')
  // This Escape may close only the suggestions. The form and the new name must remain, for the
  // next Enter saves them.
  await page.keyboard.press('Escape')
  await expect(page.locator('#popover_name')).toBeHidden()
  await page.keyboard.press('Enter')
  await expect(updated(page)).toBeVisible()
  expect(app.find(Contacts, { _id: 'Ann' })[0]?.contactname).toBe('Ann Lee')

  await expect(page.locator('#note-div')).toBeHidden()
  await tabTo(button('Activity'))
  await page.keyboard.press('Enter')
  await tabTo(page.locator('#note-div'))
  await page.keyboard.type('Wants samples')
  await tabTo(button('Add'))
  await page.keyboard.press('Enter')
  await expect(page.getByRole('article')).toContainText('Wants samples')
})
