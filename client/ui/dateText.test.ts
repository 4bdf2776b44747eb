/*
 * Tables of typed texts check what tidying makes of dates and birthdays and which of them count as
 * wrong, all as on a desktop.
 */
import { expect, test, vi } from 'vitest'

vi.mock('client/platform/device', () => ({ isDesktop: () => true }))
/**
 * The module asks for the device once, while it loads, so the mock has to be in place by then.
 */
const { isWrongBirthday, isWrongDate, tidyBirthday, tidyDate } = await import('./dateText')

test.each([
  ['5.3.1991', '05.03.1991', false],
  [' 05031991 ', '05.03.1991', false],
  ['5-3-1991', '05.03.1991', false],
  ['31.02.2021', '31.02.2021', true],
  ['5.3.27', '05.03.2027', false],
  ['111127', '11.11.2027', false],
  ['5.3', '5.3', true],
  ['soon', 'soon', true],
  ['', '', false],
])('"%s" becomes "%s"; wrong: %s', (typed, tidied, isWrong) => {
  expect(tidyDate(typed)).toBe(tidied)
  // The check gets the tidied text: "111127" alone would be wrong, "11.11.2027" is not.
  expect(isWrongDate(tidyDate(typed))).toBe(isWrong)
})

// Only a year of two digits may move back a century; 2191 was typed in full and stays.
test.each([
  ['5.3.91', '05.03.1991'],
  ['5.3.01', '05.03.2001'],
  ['050391', '05.03.1991'],
  ['5.3.2191', '05.03.2191'],
  ['soon', 'soon'],
])('somebody who was born on "%s" was born on %s', (typed, tidied) => expect(tidyBirthday(typed)).toBe(tidied))

test.each([
  ['24.12.1990', false],
  ['24.12.2190', true],
  ['24.12.0190', true],
  ['31.02.1990', true],
  ['', false],
])('nobody was born on "%s": %s', (typed, isWrong) => expect(isWrongBirthday(typed)).toBe(isWrong))
