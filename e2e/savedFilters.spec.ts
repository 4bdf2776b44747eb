/*
 * Drives saved contact filters through their whole life in the browser: created, found in the
 * menu, applied, renamed, deleted, left half-written and mended when they refer to something gone.
 * Each test arranges records in the backend's store, acts on the page, and then compares the
 * page's total or the stored filter with what was arranged. The totals rest on the 420 contacts
 * the demo data starts with, so a test that adds contacts has to count them in.
 */
import type { Locator, Page } from '@playwright/test'
import { Contacts } from 'backend/contacts/kinds'
import { prepareReachable } from 'backend/platform/reachable'
import { Filters, Tags } from 'backend/record/kinds'
import { readDate } from 'model/platform/dates'
import { type App, expect, test, total } from './app'

const stored = (app: App, name: string) => app.find(Filters, { name })[0]
const menu = (page: Page) => page.locator('#dropdownMenuFilter')
const save = (page: Page) => page.locator('#add_filter_form_button')

/** Adds a row and chooses its field; gives back the row. */
async function addCondition(page: Page, field: string): Promise<Locator> {
  // A new condition is added below the others, so the last row is the one just made. The control
  // returned is the one labelled with the field's name; callers fill it or select in it.
  await page.locator('#addMoreAllCondition').click()
  const row = page.getByRole('dialog').locator('[id$="_field"]').last()
  await row.selectOption(field)
  return page.getByRole('dialog').getByLabel(field, { exact: true }).last()
}

test('a filter is saved, found by its name and applied; the search panel beside it starts empty', async ({ app }) => {
  app.put(Tags, { _id: 'cake', name: 'Likes cake' })
  const [someone] = app.find(Contacts)
  // Two of the five meet all three conditions. The years of a and b differ, and b has a second
  // tag, yet both count; c fails by gender, d by having no tag, and e by being born on the 14th.
  for (const [id, birthday, gender, tagIds] of [
    ['a', '15.04.1971', 'female', ['cake']],
    ['b', '15.04.1990', 'female', ['cake', 'regions']],
    ['c', '15.04.1990', 'male', ['cake']],
    ['d', '15.04.1990', 'female', []],
    ['e', '14.04.1990', 'female', ['cake']],
  ] as const) {
    const born = { _id: id, contactname: `Born ${id}`, birthday: readDate(birthday)! }
    // Starts from an existing contact so that fields not named here have values; the later spreads
    // and properties override it, which gives each copy its own _id.
    app.put(Contacts, prepareReachable({ ...someone!, ...born, gender, tagIds: [...tagIds] }))
  }

  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await menu(page).click()
  await page.getByRole('button', { name: 'New filter' }).click()
  // Saved while still empty to see the complaint. The dialog stays open after it, and the steps
  // below fill in that same form.
  await save(page).click()
  await expect(page.getByText('Please, fill the fields correctly').first()).toBeVisible()
  await page.locator('#filterName').fill('Cake (15 April)')
  await (await addCondition(page, 'Birthday (day and month)')).fill('15.4')
  await (await addCondition(page, 'Gender')).selectOption('Female')
  // Still being typed when the filter is saved
  await (await addCondition(page, 'Tags')).fill('likes CAKE')
  await save(page).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  const { allConditions } = stored(app, 'Cake (15 April)')!
  // What is stored is normalised, not what was typed: 15.4 became 15.04, the label Female its
  // value female, and the text likes CAKE the id of the tag named Likes cake, matched regardless
  // of case.
  expect(allConditions.map(({ queryValue }) => queryValue)).toEqual(['15.04', 'female', ['cake']])

  await menu(page).click()
  // The lone opening bracket would be an invalid regular expression, so this also shows that the
  // text is looked for literally, and in any case of letters.
  await page.locator('#searchFilterTemplateInput').fill('cake (')
  await page.getByRole('button', { name: 'Cake (15 April)', exact: true }).click()
  await expect(total(page)).toHaveText('Contacts 2')
  await expect(page.getByRole('link', { name: /^Born [ab]$/ })).toHaveCount(2)
  await page.locator('#export').click()
  // The wait begins before the click; a download that started earlier than the wait would be
  // missed.
  const file = page.waitForEvent('download')
  await page.getByRole('dialog').getByRole('button', { name: 'Export' }).click()
  await file
  // What the filter itself has, such as an author, is not what the panel looks for.
  await page.locator('#c-button--slide-right').click()
  await expect(page.locator('#responsibleUser')).toHaveValue('none')
  await expect(page.locator('#groupId_contact')).toHaveValue('')
  await page.locator('.searchTableResetButton').click()
  // 420 contacts from the demo data and the five added above.
  await expect(total(page)).toHaveText('Contacts 425')
})

for (const width of [1440, 390])
  test(`at ${width} px a list says which filter narrows it, and leaves it in two places`, async ({ app }) => {
    const page = await app.signIn('demo', { width })
    await page.goto('/contacts')
    const put = async (entry: string) => {
      await menu(page).click()
      // With a filter applied, the page has a Reset button of its own besides the one in the menu,
      // so a name can match twice. The last match is taken as the menu's entry.
      await page.getByRole('button', { name: entry, exact: true }).last().click()
    }
    await put('VIP müştərilər')
    await expect(total(page)).toHaveText('Contacts 24')
    await expect(menu(page)).toHaveText('VIP müştərilər')
    await page.getByRole('main').getByRole('button', { name: 'Reset' }).click()
    await expect(total(page)).toHaveText('Contacts 420')
    await expect(menu(page)).toHaveText('Filters')

    // Applied again to leave it the second way, through the menu instead of the button in the
    // page.
    await put('VIP müştərilər')
    await put('Reset')
    await expect(total(page)).toHaveText('Contacts 420')
  })

test('a filter that was renamed keeps its conditions; it is deleted after a question', async ({ app }) => {
  // Read before the rename, so that the whole stored record can be compared later: the _id, the
  // conditions and the rest must be equal, with the name as the one difference.
  const vip = stored(app, 'VIP müştərilər')!
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await menu(page).click()
  await page.getByRole('button', { name: 'Edit VIP müştərilər' }).click()
  await page.locator('#filterNameEdit').fill('Cake')
  await page.locator('#filterNameEdit').press('Enter')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect(stored(app, 'Cake')).toEqual({ ...vip, name: 'Cake' })

  await menu(page).click()
  await page.getByRole('button', { name: 'Delete Cake' }).click()
  await expect(page.getByText('Are you sure you want to delete the filter “Cake”?')).toBeVisible()
  // The question alone deletes nothing; the filter is still stored until Delete is pressed in the
  // dialog.
  expect(stored(app, 'Cake')).toBeDefined()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await expect(page.getByText('Deleted', { exact: true })).toBeVisible()
  expect(stored(app, 'Cake')).toBeUndefined()
  await expect(menu(page)).toBeFocused()
  await menu(page).click()
  // Waits for another filter's entry first. Without it, the count of zero below would also hold
  // while the menu is still closed.
  await expect(page.getByRole('button', { name: 'Sərgidən gələnlər', exact: true })).toBeVisible()
  await expect(page.getByRole('button', { name: 'Cake', exact: true })).toHaveCount(0)
})

test('a click beside a half-written filter asks before it is lost', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await menu(page).click()
  await page.getByRole('button', { name: 'New filter' }).click()
  await page.locator('#filterName').fill('Cake')
  const question = page.getByRole('dialog', { name: 'Leave without saving?' })
  // Both keys keep the form: Escape closes the question, and Enter presses Cancel, which has the
  // focus. The name must still be there each time.
  for (const keep of ['Escape', 'Enter']) {
    await page.mouse.click(20, 400)
    await expect(question.getByRole('button', { name: 'Cancel' })).toBeFocused()
    await page.keyboard.press(keep)
    await expect(question).toHaveCount(0)
    await expect(page.locator('#filterName')).toHaveValue('Cake')
  }
  // Here the question is closed, so Escape goes to the form itself and raises the question, as the
  // click beside it did.
  await page.keyboard.press('Escape')
  await question.getByRole('button', { name: 'Leave' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('a condition on something that is gone stays until the person changes it', async ({ app }) => {
  // Any stored contact filter serves as a template. Its conditions are replaced by two whose
  // person and tag do not exist, and anyConditions is emptied so that nothing else takes part.
  const [known] = app.find(Filters, { type: 'contact' })
  const condition = { mainType: 'contact', condition: 'included' } as const
  const allConditions = [
    { ...condition, _id: 'left', field: 'responsibleUser', queryValue: 'somebodyWhoLeft' },
    { ...condition, _id: 'thrownAway', field: 'tagIds', queryValue: ['tagThatIsGone'] },
  ]
  app.put(Filters, { ...known!, _id: 'gone', name: 'Old', allConditions, anyConditions: [] })
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  await menu(page).click()
  // It is mended first: without the tag it would find other people than it is meant to.
  await page.getByRole('button', { name: 'Old Not valid any more' }).click()
  await expect(page.getByText('This search looks for something that is gone')).toBeVisible()
  const person = page.getByLabel('Responsible user')
  await expect(person.locator(':checked')).toHaveText('Deleted employee')
  await expect(page.getByRole('dialog').getByText('Not available')).toBeVisible()
  await page.locator('#filterNameEdit').fill('Older')
  await save(page).click()
  await expect(page.getByText('Updated')).toBeVisible()
  // Changing the name must not drop or rewrite the values that no longer resolve, so both
  // conditions are compared as they were put in.
  expect(stored(app, 'Older')!.allConditions).toEqual(allConditions)
  // Saving the mended filter does not apply it: the list still has all 420.
  await expect(total(page)).toHaveText('Contacts 420')
})
