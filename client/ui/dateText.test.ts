import { expect, test, vi } from 'vitest'

vi.mock('client/platform/device', () => ({ isDesktop: () => true }))
const { isWrongDate, tidyDate } = await import('./dateText')

test.each([
  ['5.3.1991', '05.03.1991', false],
  [' 05031991 ', '05.03.1991', false],
  ['5-3-1991', '05.03.1991', false],
  ['31.02.2021', '31.02.2021', true],
  ['5.3.91', '5.3.91', true],
  ['soon', 'soon', true],
  ['', '', false],
])('"%s" becomes "%s"; wrong: %s', (typed, tidied, isWrong) => {
  expect(tidyDate(typed)).toBe(tidied)
  expect(isWrongDate(tidyDate(typed))).toBe(isWrong)
})
