/*
 * Ticks the first two rows in each of ten lists, removes them together, and checks the question
 * asked and what is left. One table drives it: an entry gives the address, where the checkboxes
 * are, the button to press and the question expected, and runs as its own step in one signed-in
 * session.
 */
import { expect, test } from './app'

const records = { within: 'tbody', button: 'Delete', asks: 'Delete 2 records?' }
const emails = { within: 'main li', button: 'Remove selected', asks: 'Delete 2 emails?' }

const lists = [
  ...['/contacts', '/companies', '/expenses/all', '/incomes/all', '/report/all'].map(at => ({ at, ...records })),
  ...['full', 'privateEmail', 'company', 'sent'].map(path => ({ at: `/inbox?path=${path}`, ...emails })),
  {
    at: '/report/demoReportFair',
    within: 'tbody',
    button: 'Take out of the report',
    asks: 'Take 2 records out of the report?',
  },
]

test('what is ticked in a list goes, and the question before says how many', async ({ app }) => {
  const page = await app.signIn('demo')
  for (const { at, within, button, asks } of lists)
    await test.step(at, async () => {
      await page.goto(at)
      const boxes = page.locator(within).getByRole('checkbox')
      // The ids are read before anything is ticked: places shift once rows go, so nth(2) would
      // then mean another row, while an id does not.
      const [first, second, third] = await Promise.all([0, 1, 2].map(index => boxes.nth(index).getAttribute('id')))
      const row = (id?: string | null) => page.locator(`[id="${id}"]`)
      await row(first).check()
      await row(second).check()
      await page.getByRole('button', { name: button, exact: true }).first().click()
      const dialog = page.getByRole('dialog')
      await expect(dialog).toContainText(asks)
      await dialog.getByRole('button', { name: /^(Delete|Take out of the report)/ }).click()
      await expect(row(first)).toHaveCount(0)
      await expect(row(second)).toHaveCount(0)
      await expect(row(third)).not.toBeChecked()
    })
})
