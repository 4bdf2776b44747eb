/*
 * Follows projects through the browser: created, started, paid, ended and opened again, on the
 * card, in the list and on the board. Where a test needs payments, expenses or a changed pipeline,
 * it writes them straight into the store and waits for the open page to catch up. Other tests
 * decide the order in which things happen, by holding answers back or letting two people act in
 * turn. The state of the project is often read from the store at the end, because a badge or toast
 * alone does not prove what was saved.
 */
import type { Page } from '@playwright/test'
import { Expenses, Incomes } from 'backend/finance/kinds'
import { Projects } from 'backend/projects/kinds'
import { PlanningPipelines } from 'backend/staged/kinds'
import { showDate } from 'model/platform/dates'
import { delayingAnswers, expect, test } from './app'

/**
 * Finds a fact on the card by its exact label and gives the value beside it. The exact match
 * matters, since a label may also be part of a longer text. Nothing is searched until the locator
 * is used, so each check sees the current value.
 */
const fact = (page: Page, name: string) =>
  page
    .locator('dl > div')
    .filter({ has: page.getByText(name, { exact: true }) })
    .locator('dd')

test('a new project takes its amount as it was typed, and goes from start to reopening', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/projectadd')
  await page.locator('#project_name').fill('Café in Şəki')
  await page.locator('#budget').fill('abc')
  await page.locator('#submit_form').click()
  await expect(page.locator('#budget')).toHaveAttribute('aria-invalid', 'true')
  // A budget that is no number must stop the save entirely, and not create a project without one.
  expect(app.find(Projects, { projectname: 'Café in Şəki' })).toEqual([])
  // Here a space separates the thousands and a comma the decimals, and it is shown as 1,500.50.
  // Clicking that text opens it for editing in place, where the typed number replaces the old one.
  await page.locator('#budget').fill('1 500,50')
  await page.locator('#submit_form').click()
  await page.getByText('1,500.50 AZN').click()
  await page.keyboard.type('1600.5')
  await page.keyboard.press('Enter')
  await expect(page.getByText('1,600.50 AZN')).toBeVisible()

  // Playwright takes the button for disabled, as screen readers do.
  await page.locator('.completeProject').click({ force: true })
  await expect(page.locator('.toast', { hasText: 'Start the project first' })).toBeVisible()
  await page.locator('.startProjectButton').click()
  const days = page.locator('#search-daterangeStart')
  await days.fill('01.06.2026')
  await page.locator('.startProjectWithDate').click()
  await page.locator('.stopProjectButton').click()
  await page.locator('.startProjectButton').click()
  // Stopping does not forget the first day: when the project is started again, the day typed
  // before is offered and not today.
  await expect(days).toHaveValue('01.06.2026')
  await page.locator('.startProjectWithDate').click()
  // The start button has gone with the click, so the focus passes to the one that took its place,
  // and keyboard users do not have to begin at the top of the page.
  await expect(page.locator('.stopProjectButton')).toBeFocused()
  await page.locator('.completeProject').click()
  await page.locator('.wonProjectWithDate').click()
  await expect(page.locator('.badge_lead')).toBeVisible()
  await page.locator('.backStatusProject').click()
  await expect(page.locator('.completeProject')).toBeVisible()
  const [project] = app.find(Projects, { projectname: 'Café in Şəki' })
  // After reopening, the project is as open as before its end: status is null again, it still
  // counts as started, and the day of its end is gone. The budget is the one edited on the card.
  expect(project).toMatchObject({ status: null, started: true, budget: 1600.5 })
  expect(project!.endDay).toBeUndefined()
})

test('on a phone a project is started with the days that its fields show', async ({ app }) => {
  const [project] = app.find(Projects, { status: null, started: false })
  const page = await app.signIn('demo', { width: 390, height: 844 })
  // Has to run before the page's own scripts, so it is registered ahead of goto. The date field
  // then holds its value as YYYY-MM-DD, unlike the 01.06.2026 typed into it on a desktop.
  await page.addInitScript(() => Object.defineProperty(navigator, 'userAgent', { value: 'iPhone' }))
  await page.goto(`/project/${project!._id}`)
  await page.locator('.startProjectButton').click()
  const today = showDate(new Date(), 'YYYY-MM-DD')
  await expect(page.locator('#search-daterangeStart')).toHaveValue(today)
  // Started without touching the field: the day it showed has to be the day that is stored, and
  // not an empty one.
  await page.locator('.startProjectWithDate').click()
  await expect(page.locator('.stopProjectButton')).toBeVisible()
  expect(showDate(app.find(Projects, { _id: project!._id })[0]!.startDate, 'YYYY-MM-DD')).toBe(today)
})

test('payments add up to the cent on card and board, other currencies beside them', async ({ app }) => {
  const [known] = app.find(Projects, { status: null, started: true, pipe: 'fitting' })
  const [income] = app.find(Incomes)
  // The odd cent in the budget and the missing customer are both needed below: one for the sums,
  // the other for a row whose first cells are empty.
  const ownFacts = { projectname: 'Hundred and ten', budget: 100.1, createdAt: new Date() }
  const project = { ...known!, _id: 'hundred', ...ownFacts, contacts: undefined, company: undefined }
  app.put(Projects, project)
  const page = await app.signIn('demo')
  await page.goto('/project/hundred')
  await expect(fact(page, 'Paid')).toHaveText('0.00 AZN')
  // Books a payment by copying an existing income and changing what ties it to this project.
  // Reusing an id would replace the earlier payment and not add one.
  const pay = (_id: string, amount: number, changes: object = {}) =>
    app.put(Incomes, { ...income!, _id, amount, project: 'hundred', currency: project.currency!, ...changes })
  // 33.4 + 0.1 + 0.2 is 33.70, and 100.10 less that leaves a debt of 66.40. These numbers have no
  // exact binary form, so a sum that is not rounded to cents can drift. The card is open meanwhile
  // and has to follow without a reload.
  pay('one', 33.4)
  pay('two', 0.1)
  pay('three', 0.2)
  await expect(fact(page, 'Paid')).toHaveText('33.70 AZN')
  await expect(fact(page, 'Debt')).toHaveText('66.40 AZN')
  await page.goto('/projects')
  // Without a customer the first cells of a row are empty: they open the project all the same.
  await page
    .getByRole('row')
    .filter({ has: page.locator('#hundred') })
    .getByRole('cell')
    .nth(2)
    .click()
  await expect(page).toHaveURL('/project/hundred')
  await page.goBack()
  await page.locator('#pipeline').click()
  await expect(page.locator('[data-eid="hundred"]')).toContainText('66.40 AZN')
})

test('an answer that comes late does not close the question that somebody has opened since', async ({ app }) => {
  const [project] = app.find(Projects, { status: null })
  const [expense] = app.find(Expenses)
  // The name serves as id too, so the two expenses can be told apart on the page as well as in the
  // store.
  for (const name of ['Old', 'New']) app.put(Expenses, { ...expense!, _id: name, name, project: project!._id })
  const page = await app.signIn('demo')
  const delayAnswers = await delayingAnswers(page)
  await page.goto(`/project/${project!._id}`)
  await page.getByRole('tab', { name: 'Expenses' }).click()
  // Matches the question about either expense, since both dialogs have the same name. The test
  // turns on this: the late answer belongs to Old, while the open question is about New.
  const question = page.getByRole('dialog', { name: 'Delete expense' })
  await page.getByRole('button', { name: 'Delete: Old' }).press('Enter')
  // From here on the answer to the deletion of Old is held back. In the meantime its question is
  // cancelled and the one for New opened, and only then is the answer let through.
  delayAnswers(true)
  await question.getByRole('button', { name: 'Delete' }).press('Enter')
  await question.getByRole('button', { name: 'Cancel' }).press('Enter')
  await page.getByRole('button', { name: 'Delete: New' }).press('Enter')
  delayAnswers(false)
  await expect(page.locator('.toast')).toBeVisible()
  // The toast shows that the late answer has arrived. If it had closed the dialog, there would be
  // no button left to press here.
  await question.getByRole('button', { name: 'Delete' }).press('Enter')
  await expect(question).toBeHidden()
  expect(app.find(Expenses, { project: project!._id }).map(({ name }) => name)).not.toContain('New')
})

test('a new project has its payment link, and its last payment completes it', async ({ app }) => {
  const page = await app.signIn('demo')
  await page.goto('/projectadd')
  await page.locator('#project_name').fill('Tea house')
  await page.locator('#budget').fill('100')
  await page.locator('#paymentLink').press('Space')
  await page.locator('#submit_form').click()
  await expect(page.locator('#paymentName')).toHaveAttribute('aria-invalid', 'true')
  const fields = page.locator('input[id^="paymentName"], input[id^="paymentDescription"], #paymentPrice')
  // all() takes what is there at that moment and does not wait. It finds the fields only because
  // the check of paymentName above has already waited for them. '12' will do for the texts and the
  // price alike.
  for (const field of await fields.all()) await field.fill('12')
  await page.locator('#submit_form').click()
  await expect(page.getByRole('link', { name: '/pay/' })).toBeVisible()

  await page.locator('.startProjectButton').click()
  await page.locator('.startProjectWithDate').click()
  await page.getByRole('tab', { name: 'Incomes' }).click()
  await expect(page.getByRole('tab', { name: 'SMS', selected: true })).toHaveCount(0)
  await page.getByRole('tabpanel').getByRole('button', { name: 'New' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.locator('#name').fill('All of it')
  // As much as the whole budget, so nothing remains to be paid. The badge appears without a click
  // on the button that completes a project.
  await dialog.locator('#amount').fill('100')
  await dialog.locator('#description').fill('Paid in cash')
  await dialog.getByRole('switch').press('Space')
  await dialog.locator('#submit_form').click()
  await expect(page.locator('.badge_lead')).toBeVisible()
  await expect(fact(page, 'Paid')).toHaveText('100.00 AZN')
  const incomes = page.getByRole('tabpanel', { name: 'Incomes' })
  await expect(incomes).toContainText('Paid in cash')
  await expect(incomes).toContainText('Paid 100.00 AZN')
})

test('of two people who end a project, the second is told that it has ended', async ({ app }) => {
  const [project] = app.find(Projects, { status: null, started: true })
  const [first, second] = [await app.signIn('demo'), await app.signIn('manager')]
  for (const page of [first, second]) await page.goto(`/project/${project!._id}`)
  // Opens the form for failure and picks a reason, but does not send it yet: the first person has
  // to win the project in between, so that the second decides on an outdated state.
  await second.getByRole('button', { name: 'Failed', exact: true }).click()
  await second.locator('#fail_reason').selectOption({ index: 1 })
  await first.locator('.completeProject').click()
  await first.locator('.wonProjectWithDate').click()
  await expect(first.locator('.badge_lead')).toBeVisible()
  await second.locator('#submit_fail_status_button').click()
  await expect(second.locator('.toast')).toBeVisible()
  // The later failure must not overwrite the win, so the status is still true.
  expect(app.find(Projects, { _id: project!._id })).toMatchObject([{ status: true }])
})

test('what somebody may not see of a project is left out, and not told as missing or zero', async ({ app }) => {
  const [payment] = app.find(Incomes, { project: 'demoProject27' })
  const page = await app.signIn('manager')
  await page.goto('/project/demoProject27')
  await page.getByRole('tab', { name: 'Incomes' }).click()
  const income = page.getByRole('listitem').filter({ hasText: payment!.name })
  // Amount and planned days are seen first, so that their absence later can only come from the
  // rights taken away while the page is open.
  await expect(income).toContainText('AZN')
  await expect(fact(page, 'Planned')).toBeVisible()

  app.refuse('managers', 'projects', 'company', 'contacts', 'date', 'status')
  app.refuse('managers', 'incomes', 'amount')
  await expect(income).not.toContainText('AZN')
  await expect(fact(page, 'Planned')).toBeHidden()
  // What is withheld must not turn into a statement: 'No linked' would claim that there is no
  // customer, though there is merely no right to see one.
  await expect(page.getByText(/^No linked|^Running for/)).toHaveCount(0)

  // Without it, all incomes would stand there.
  app.refuse('managers', 'incomes', 'project')
  await expect(page.getByRole('tab', { name: 'Incomes' })).toBeHidden()
  await expect(income).toBeHidden()
})

test('a stage that a colleague deletes while somebody has chosen it keeps its name and is marked at once', async ({
  app,
}) => {
  const page = await app.signIn('demo')
  await page.goto('/projectadd')
  const stage = page.locator('#sector_select_project')
  await stage.selectOption('purchase')
  const [pipeline] = app.find(PlanningPipelines, { _id: 'fitting' })
  // Replaces the pipeline by one without the chosen line, as the deletion by a colleague would,
  // while the form stays open.
  app.put(PlanningPipelines, { ...pipeline!, lines: pipeline!.lines.filter(({ _id }) => _id !== 'purchase') })
  await expect(page.getByText('This choice no longer exists')).toBeVisible()
  // The stage is no longer in the pipeline, yet the select still shows its name, so one can see
  // what has to be replaced. Choosing a stage that exists takes the mark away at once, without a
  // save.
  await expect(stage.locator('option:checked')).toContainText('Satınalma')
  await stage.selectOption('handover')
  await expect(page.getByText('This choice no longer exists')).toHaveCount(0)
})
