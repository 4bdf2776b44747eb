/*
 * Drives the frame around the pages in a browser: the menu, the New button, the layers that float
 * over a page, alerts, notifications and signing out. Each test signs in through the `app` fixture
 * and then works on the `Page` that it gets back. The same fixture reads and changes stored
 * records with `find`, `put` and `remove`, so a test can alter data behind the browser and expect
 * the open page to follow. `menuOf` and `unfold` are the shared way into the menu, and they hand
 * out locators that look again whenever they are used. Records that a counter or list depends on
 * are prepared before signing in.
 */
import type { Locator, Page } from '@playwright/test'
import { Notifications } from 'backend/activity/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { UserGroups } from 'backend/platform/kinds'
import { Tasks } from 'backend/tasks/kinds'
import { modules } from 'model/accounts/rights'
import { clean } from 'model/platform/schema'
import { recordKinds } from 'model/record/recordKinds'
import { TaskRecord } from 'model/tasks/tasks'
import { expect, rows, test } from './app'

/**
 * Both spellings are needed because the overflow test signs in with Russian as its language.
 */
const menuOf = (page: Page) => page.getByRole('navigation', { name: /Menu|Меню/ })

/** The texts of the entries that a group of the full menu unfolds. */
async function unfold(page: Page, group: string) {
  // The pattern is tied to the start of the label only, so text may follow the group's name, but a
  // name with characters special to regular expressions would need escaping. Playwright refuses to
  // click when several buttons match, so a name that begins two labels fails here.
  const item = menuOf(page).locator('li', { has: page.getByRole('button', { name: new RegExp(`^${group}`) }) })
  await item.getByRole('button').click()
  // This is a live locator and not a list of texts. Expectations on it therefore notice entries
  // that appear after the group was unfolded.
  return item.locator('li')
}

test('a root user finds every group and entry, and eight forms under New', async ({ app }) => {
  const page = await app.signIn('demo')

  // `toHaveText` with an array asks for the same number of entries in the same order, and a string
  // has to match the whole text. The pattern for callback requests leaves room for something after
  // the label.
  const groups = {
    Sale: ['Deals', 'Projects', 'Tolvan form', 'Products and services', 'Stores', 'Sales goals'],
    'Incomes and expenses': ['Reports', 'Incomes', 'Expenses'],
    Calls: ['Call history', /^Callback requests/],
    Messages: ['SMS', 'WhatsApp'],
    Analytic: [
      'Deals',
      'Pipeline',
      'Tasks',
      'Products and services',
      'Sources',
      'Categories',
      'Calls',
      'Emails',
      'Sent SMS',
      'Incomes and expenses',
      'By users',
    ],
    Settings: [
      'Company settings',
      'User groups',
      'Personnel',
      'Sales settings',
      'Expense settings',
      'Categories',
      'Sources',
      'Fields',
      'Tags',
      'Integrations',
      'Email settings',
    ],
  }
  for (const [group, entries] of Object.entries(groups)) await expect(await unfold(page, group)).toHaveText(entries)
  // The address ends in the id of the signed-in user, the same one that the notification test uses
  // as `me`.
  await expect(menuOf(page).getByRole('link', { name: 'Sales goals' })).toHaveAttribute(
    'href',
    '/salesgoal/demoUserdemo',
  )
  // The paths come from the model, so a record kind added there without a visible link in the menu
  // makes this fail.
  for (const { listPath } of Object.values(recordKinds))
    await expect(menuOf(page).locator(`[href="${listPath}"]`)).toBeVisible()

  // Without `exact` the name would match as a part and in any case of letters, so a button like
  // "Add new" would count as well.
  await page.getByRole('button', { name: 'New', exact: true }).click()
  await expect(page.getByRole('menuitem')).toHaveText([
    'Deal',
    'Contact',
    'Company',
    'Task',
    'Income',
    'Expense',
    'Employee',
    'Products and services',
  ])
})

test('an entry appears as soon as the group is granted its right', async ({ app }) => {
  const page = await app.signIn('seller')
  const statistics = await unfold(page, 'Analytic')
  // This comes first because `toBeHidden` also holds for what has not been drawn yet. Once Tasks
  // is visible, the group is known to be unfolded and the two missing entries mean something.
  await expect(statistics.getByText('Tasks')).toBeVisible()
  await expect(statistics.getByText('Deals')).toBeHidden()
  await expect(statistics.getByText('Pipeline')).toBeHidden()

  const [sellers] = app.find(UserGroups, { _id: 'sellers' })
  // Only the entry for deals is copied with `pipe` set, and the others pass through untouched.
  // Were the group to have no such entry, nothing would change and the expectations below would
  // run out of time.
  const access = sellers!.access.map(entry =>
    entry.type === modules.deals ? { ...entry, fields: { ...entry.fields, pipe: 1 as const } } : entry,
  )
  app.put(UserGroups, { ...sellers!, access })
  // Nothing is reloaded between the change and this line, so the menu that is already open has to
  // take up the new right.
  await expect(statistics.getByText('Deals')).toBeVisible()
  await expect(statistics.getByText('Pipeline')).toBeVisible()
})

test('what somebody types into a new contact stays when his group may add none any more', async ({ app }) => {
  const page = await app.signIn('seller')
  await page.goto('/contactadd')
  await page.locator('#contactNameContactAdd').fill('Aysel')
  // The right goes only after the field is filled. Taken away earlier, it could keep the form
  // itself from opening, and the test would say nothing about typed text.
  app.refuse('sellers', 'contacts', 'add')
  await page.locator('.addcontact').first().click()
  await expect(page.locator('.toast--danger')).toBeVisible()
  // The alert is awaited first, since the field would hold its value in any case before the
  // refusal has arrived.
  await expect(page.locator('#contactNameContactAdd')).toHaveValue('Aysel')
})

test('the menu has no page that its reader may not open', async ({ app }) => {
  const page = await app.signIn('newcomer')
  await expect(await unfold(page, 'Settings')).toHaveText(['Integrations'])
})

test('a page that the group may not open is not found, and the menu leads on', async ({ app }) => {
  const page = await app.signIn('seller')
  await expect(menuOf(page).getByRole('button', { name: 'Sale', exact: true })).toBeVisible()
  // Loading the address directly goes round the menu, so the page itself has to turn the reader
  // away.
  await page.goto('/expenses/all')
  await expect(page.getByText('Page not found')).toBeVisible()

  const contacts = menuOf(page).getByRole('link', { name: 'Contacts' })
  await contacts.click()
  await expect(page).toHaveURL(/\/contacts$/)
  await expect(contacts).toHaveAttribute('aria-current', 'page')
})

test('a new page is read out from its heading on, by whatever way somebody comes', async ({ app }) => {
  const page = await app.signIn('demo')
  const heading = (name: RegExp) => page.getByRole('heading', { level: 1, name })
  // `press` puts the focus on the link before it sends Enter. The heading can only pass if the
  // focus really moves there from the link, and the second visit repeats this from a page whose
  // heading already had it.
  await menuOf(page).getByRole('link', { name: 'Contacts' }).press('Enter')
  await expect(heading(/^Contacts/)).toBeFocused()
  await menuOf(page).getByRole('link', { name: 'Mail' }).press('Enter')
  await expect(heading(/^Inbox/)).toBeFocused()
})

test('from a wide window to a phone nothing overflows, in the longest language too', async ({ app }) => {
  const page = await app.signIn('demo', { language: 'ru' })
  await page.goto('/contacts')
  // The measuring below does not wait for data, so the full table has to be there first.
  await expect(rows(page)).toHaveCount(25)
  // Gives the pixels by which the document is wider than the window, and the texts of the spans
  // that are cut off. In a window of 390 with content 402 wide, `page` is 12.
  const overflow = () =>
    page.evaluate(() => {
      // One pixel of difference is let through: a span 80 wide with content of 81 passes, with 82
      // it counts as cut. Inline spans report a `clientWidth` of 0 and are skipped, so only spans
      // laid out as boxes are measured.
      const cut = [...document.querySelectorAll('nav span, header span')].filter(
        // Words that only screen readers hear are a pixel wide.
        ({ scrollWidth, clientWidth }) => clientWidth > 1 && scrollWidth > clientWidth + 1,
      )
      return { page: document.documentElement.scrollWidth - window.innerWidth, cut: cut.map(each => each.textContent) }
    })
  // Pairs of window width and expected menu width: across the whole window at 390, a strip of 64
  // from 501 to 1024, and 232 at 1440.
  for (const [width, menuWidth] of [
    [390, 390],
    [501, 64],
    [768, 64],
    [1024, 64],
    [1440, 232],
  ] as const) {
    await page.setViewportSize({ width, height: 844 })
    // A bounding box is a snapshot that does not wait, hence the polling. It also holds back the
    // overflow check until the menu has its final width.
    await expect.poll(async () => (await menuOf(page).boundingBox())?.width).toBe(menuWidth)
    // At 768 the menu is already the narrow strip, yet the back button is still the one for
    // phones, because 768 > 768 is false.
    await expect(page.locator(width > 768 ? '.btn_back_desktop' : '.btn_back_phone')).toBeVisible()
    expect(await overflow(), `${width}`).toEqual({ page: 0, cut: [] })
  }
})

test('on a phone one bar is open at a time, and a step back closes it', async ({ app }) => {
  const page = await app.signIn('demo', { width: 390, height: 844 })
  await page.goto('/leads')
  const menu = menuOf(page)
  // Matches whichever bars are open. `toHaveAttribute` fails when a locator finds two elements, so
  // each check of the id below also proves that no second bar is open.
  const bars = page.locator('.menu-bar.openMenu')

  await menu.getByRole('button', { name: 'Menu' }).click()
  await expect(bars).toHaveAttribute('id', 'phone_menu')
  await bars.getByRole('button', { name: 'Incomes and expenses' }).click()
  await expect(bars).toHaveAttribute('id', 'expense-income')
  await menu.getByRole('button', { name: 'Settings' }).click()
  await expect(bars).toHaveAttribute('id', 'desktop_settings')
  await bars.getByRole('link', { name: 'Tags' }).click()
  await expect(page).toHaveURL(/\/tag$/)
  // Following a link has to close the bar as well, not only a step back.
  await expect(bars).toHaveCount(0)

  await menu.getByRole('button', { name: 'Sale' }).click()
  await expect(bars).toHaveAttribute('id', 'leads_all')
  await page.goBack()
  await expect(bars).toHaveCount(0)
})

test('a step back closes what floats over the first page of a tab, too', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/contacts')
  const panel = page.getByRole('dialog')
  // The second round and the last step back show that closing leaves nothing behind in the
  // history: after two openings, a single step must still lead from the contacts to the start
  // page.
  for (const _ of [1, 2]) {
    await page.getByRole('button', { name: 'Search' }).click()
    await expect(panel).toBeVisible()
    await page.goBack()
    await expect(panel).toBeHidden()
    await expect(page).toHaveURL(/\/contacts$/)
  }
  await page.goBack()
  await expect(page).toHaveURL(/\/$/)
})

test('a step back closes what floats over the page, the topmost first, and only then leaves', async ({ app }) => {
  const page = await app.signIn('demo')
  await menuOf(page).getByRole('link', { name: 'Contacts' }).click()
  // `first` is needed because the name matches as a part, so "New" may find more than one button.
  const isOpen = async (name: string, layer: Locator) => {
    await page.getByRole('button', { name }).first().click()
    await expect(layer).toBeVisible()
  }
  // The address must stay the same, which shows that the step was spent on the layer and not on
  // leaving the page.
  const stepBack = async (layer: Locator) => {
    await page.goBack()
    await expect(layer).toBeHidden()
    await expect(page).toHaveURL(/\/contacts$/)
  }
  // Search and Export are both found as the only dialog. That works because each layer is closed
  // again before the next one opens.
  for (const [name, layer] of [
    ['New', page.getByRole('menu')],
    ['Notifications', page.getByRole('heading', { name: 'Notifications' })],
    ['Search', page.getByRole('dialog')],
    ['Filters', page.locator('#searchFilterTemplateInput')],
    ['Export', page.getByRole('dialog')],
    ['Table settings', page.locator('.hide-fields-drop')],
  ] as const) {
    await isOpen(name, layer)
    await stepBack(layer)
  }

  // Here two layers lie on each other, a calendar inside the search dialog, so three steps back
  // are due: one for the calendar, one for the dialog and one for the page.
  await isOpen('Search', page.getByRole('dialog'))
  const calendar = page.getByRole('dialog').getByRole('table')
  await page.getByRole('dialog').getByPlaceholder('From').first().click()
  await expect(calendar.first()).toBeVisible()
  await stepBack(calendar.first())
  await stepBack(page.getByRole('dialog'))
  await page.goBack()
  await expect(page).toHaveURL(/\/$/)
})

test('a narrow menu lets its groups fly out, one at a time', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.getByRole('button', { name: 'Narrow menu' }).click()
  const bars = page.locator('.menu-bar.openMenu')
  await page.locator('.statisticMenu').click()
  await expect(bars).toHaveAttribute('id', 'static')
  await page.locator('.settingsMenu').click()
  await expect(bars).toHaveAttribute('id', 'desktop_settings')
  // Another group's button swaps the open bar, while a second press on the same button folds it
  // away.
  await page.locator('.settingsMenu').click()
  await expect(bars).toHaveCount(0)
})

test('an alert covers nothing that can be pressed, on a page or in a dialog, however wide the window is', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  // Lists the buttons, links and inputs in `within` that the alert lies over, by text or else by
  // `aria-label`, so that a failure names them. The alert must exist already, which is why both
  // callers wait for its opacity first.
  const covered = (within: Locator) =>
    within.evaluate(place => {
      // Tests four points two pixels inside the corners: a box from 10 to 110 is probed at x 12
      // and 108. Outside the window `elementFromPoint` gives null, which the alert does not
      // contain, so elements scrolled out of sight do not count.
      const corners = ({ left, right, top, bottom }: DOMRect) =>
        [left + 2, right - 2].flatMap(x => [top + 2, bottom - 2].map(y => document.elementFromPoint(x, y)))
      const alert = document.querySelector('.toast')!
      return [...place.querySelectorAll('button:not(select *), a, input')]
        .filter(each => !alert.contains(each) && corners(each.getBoundingClientRect()).some(hit => alert.contains(hit)))
        .map(each => each.textContent || each.getAttribute('aria-label'))
    })
  const alert = page.locator('.toast')
  // Renames the `anchor(` function in the style sheets. A browser drops declarations with a
  // function it does not know, so the page falls back on its other rules as it would without
  // anchor positioning.
  const forgetAnchors = () =>
    page.route('**/assets/*.css', async route => {
      const response = await route.fetch()
      await route.fulfill({ response, body: (await response.text()).replaceAll('anchor(', 'unknown(') })
    })
  for (const [device, width] of Object.entries({ desktop: 1440, tablet: 1024, phone: 390, 'phone of 2024': 390 })) {
    // The route must stand before `goto` loads the styles. It is not taken away again, so this
    // device has to stay last in the list.
    if (device === 'phone of 2024') await forgetAnchors()
    await page.setViewportSize({ width, height: 844 })
    await page.goto('/contactadd')
    await page.locator('.addcontact').first().click()
    // The form was sent empty to bring up the alert. Full opacity means that it has finished
    // fading in before anything is measured.
    await expect(alert).toHaveCSS('opacity', '1')
    expect(await covered(page.locator('body')), `page, ${device}`).toEqual([])
    // It would go by itself, sooner or later.
    await page.reload()

    const dialog = page.getByRole('dialog')
    await page.getByRole('button', { name: 'Add new' }).first().click()
    await dialog.getByRole('button', { name: 'Add', exact: true }).click()
    await expect(alert).toHaveCSS('opacity', '1')
    expect(await covered(dialog), `dialog, ${device}`).toEqual([])
  }
})

test('reminders and notifications are counted, and an opened notification is read', async ({ app }) => {
  const contact = app.find(Contacts)[0]!
  const me = 'demoUserdemo'
  const colleague = 'demoUserseller'
  // Seeded records would add to the counters, so both kinds are emptied and the numbers below
  // follow from what is put in here.
  app.remove(Tasks, app.find(Tasks))
  app.remove(Notifications, app.find(Notifications))
  for (const task of [
    { mission: 'Call back', responsibleUser: me },
    { mission: 'Done', responsibleUser: me, done: true },
    { mission: 'Not mine', responsibleUser: colleague },
  ])
    app.put(Tasks, clean(TaskRecord, { ...task, contact_id: contact._id, deadline: new Date() }))
  // Two of the three belong to the signed-in user, so the counter starts at 2. The colleague's
  // must neither be counted nor be deleted.
  for (const [_id, userId, lng_key, about] of [
    ['edited', me, 'actions.contact.edit', { type: 'contact', action: 'edit', kind: 'contact' }],
    ['deleted', me, 'actions.contact.del', {}],
    ['foreign', colleague, 'actions.contact.add', {}],
  ] as const)
    app.put(Notifications, {
      _id,
      userId,
      lng_key,
      main_link: contact._id,
      user: 'Kənan',
      object: '<b>Nigar</b>',
      ...about,
      read: false,
      createdAt: new Date(),
    })
  const page = await app.signIn('demo')

  // Of the three tasks only the first counts: the second is done and the third is someone else's.
  await page.getByRole('button', { name: 'Uncompleted tasks: 1' }).click()
  await expect(page.getByText(`Call back task assigned to contact named ${contact.contactname}`)).toBeVisible()
  await page.keyboard.press('Escape')

  await page.getByRole('button', { name: 'Notifications: 2' }).click()
  // The tags have to be readable as characters. If the name were put in as markup, this text would
  // not be found.
  await page.getByText('Kənan edited contact <b>Nigar</b>').click()
  await expect(page).toHaveURL(`/contact/${contact._id}`)
  await page.getByRole('button', { name: 'Notifications: 1' }).click()
  await page.getByRole('button', { name: 'Delete all' }).click()
  // The first press only brings up the question, so nothing may be gone from storage yet.
  expect(app.find(Notifications)).toHaveLength(3)
  // Found by its name because the list and the question each have a button called "Delete all".
  const question = page.getByRole('dialog', { name: 'Delete all notifications?' })
  await question.getByRole('button', { name: 'Delete all' }).click()
  await expect(question).toHaveCount(0)
  await page.getByRole('button', { name: 'Notifications: 0' }).click()
  await expect(page.getByText('You have no notifications')).toBeVisible()
  // Read once the page says that it is empty, since `find` looks at storage just once and does not
  // wait.
  expect(app.find(Notifications).map(({ _id }) => _id)).toEqual(['foreign'])
})

test('signing out ends on the login page, in every tab', async ({ app }) => {
  const page = await app.signIn('demo')
  // A second page of the same context shares cookies and storage, so it is signed in without a
  // login of its own.
  const other = await page.context().newPage()
  await other.goto('/contacts')
  await expect(other.getByRole('heading', { level: 1 })).toContainText('Contacts')
  await page.locator('.logout').click()
  await expect(page).toHaveURL(/\/login$/)
  // Nobody touches this tab after the sign-out, so it has to leave for the login page by itself.
  await expect(other).toHaveURL(/\/login$/)
  await page.goto('/contacts')
  await expect(page).toHaveURL(/\/login$/)
})

test('a field is as wide as the dates and numbers that it is made for', async ({ app }) => {
  const page = await app.signIn('demo', { width: 1024 })
  for (const path of ['/dashboard', '/journal', '/product/demoVariety3']) {
    await page.goto(path)
    // An input without a `type` attribute is a text field too, but the attribute selector does not
    // find it, hence the two locators joined.
    const fields = page.locator('main input:not([type])').or(page.locator('main input[type="text"]'))
    await expect(fields.first()).toBeVisible()
    // Text that does not fit makes `scrollWidth` exceed `clientWidth`. The values are returned so
    // that a failure shows what was cut, and since `evaluateAll` does not wait, a visible field is
    // awaited first.
    const cut = await fields.evaluateAll(fields =>
      (fields as HTMLInputElement[])
        .filter(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth)
        .map(({ value }) => value),
    )
    expect(cut, path).toEqual([])
  }
})
