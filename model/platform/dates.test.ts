/*
 * Checks the reading, showing and calculating of dates by the clock of Baku. Expected moments
 * carry the offset +04:00, so they do not depend on the zone of the machine. Typed text becomes
 * moments, moments become periods, and from these come queries, earlier periods and chart axes.
 * Presets get a fixed day in place of the current time.
 */
import { describe, expect, test } from 'vitest'
import {
  axisOf,
  dateRangePresets,
  dateRangeText,
  displayBirthday,
  displaySimpleDate,
  getDateIntervalQuery,
  planningPresets,
  previousPeriod,
  readDate,
  readPeriod,
  showDate,
  splitDateRange,
} from './dates'

const baku = (text: string) => new Date(`${text}+04:00`)

// 02:30 on 28 March 2021 was skipped by summer time in much of Europe; it must survive on a device
// there.
test.each([
  ['05.03.2021', '2021-03-05T00:00'],
  ['2021-03-05', '2021-03-05T00:00'],
  ['05.03.2021 15:05', '2021-03-05T15:05'],
  ['28.03.2021 02:30', '2021-03-28T02:30'],
  ['29.02.2024', '2024-02-29T00:00'],
])('%s is read by the clock of Baku', (text, moment) => expect(readDate(text)).toEqual(baku(moment)))

// Forms are matched strictly, so 5.3.2021 fails for want of its zeros.
test.each(['31.02.2021', '29.02.2023', '5.3.2021', '05.13.2021', '05.03.2021 25:00', 'none', '', undefined])(
  '"%s" is no date',
  text => expect(readDate(text)).toBeUndefined(),
)

test('a date is shown by the clock of Baku, also where the device is a day behind', () => {
  // In UTC this is still 20:00 on 4 March.
  const midnight = baku('2021-03-05T00:00')
  expect(displaySimpleDate(midnight)).toBe('05.03.2021')
  expect(displaySimpleDate(midnight, true)).toBe('2021-03-05')
  expect(displayBirthday(midnight, 'az')).toBe('5 mart 2021')
  expect(displayBirthday(midnight, 'ru')).toBe('5 марта 2021')
  expect(displayBirthday(null, 'ru')).toBe('')
})

// An unreadable bound leaves only its own side open; with two of them the result is undefined, not
// an empty condition.
test.each([
  ['01.03.2021', 'none', { $gte: baku('2021-03-01T00:00') }],
  ['none', '01.03.2021', { $lte: baku('2021-03-01T23:59:59.999') }],
  ['01.03.2021', '31.02.2021', { $gte: baku('2021-03-01T00:00') }],
  ['10.06.2020', '10.06.2020', { $gte: baku('2020-06-10T00:00'), $lte: baku('2020-06-10T23:59:59.999') }],
  ['none', 'none', undefined],
  [undefined, 'soon', undefined],
])('the days from %s to %s', (start, end, query) => expect(getDateIntervalQuery(start, end)).toEqual(query))

// The last ten characters of "10.06.2020 - " are "06.2020 - ", which is no date, so the half-typed
// range gives nothing.
test.each([
  ['10.06.2020 - 10.06.2020', { start: baku('2020-06-10T00:00'), end: baku('2020-06-10T23:59:59.999') }],
  ['10.06.2020 - 09.06.2020', undefined],
  ['10.06.2020 - ', undefined],
])('the period "%s"', (text, period) => expect(readPeriod(splitDateRange(text))).toEqual(period))

// The length is kept, not the calendar month: June has 30 days, and 30 days before 1 June is 2
// May.
test.each([
  ['01.06.2020 - 30.06.2020', '02.05.2020 - 31.05.2020'],
  ['10.06.2020 - 10.06.2020', '09.06.2020 - 09.06.2020'],
  ['01.03.2024 - 07.03.2024', '23.02.2024 - 29.02.2024'],
])('the period before %s is %s, without a gap', (text, before) => {
  const period = readPeriod(splitDateRange(text))!
  const previous = previousPeriod(period)
  expect(dateRangeText(previous)).toBe(before)
  expect(previous.end.getTime()).toBe(period.start.getTime() - 1)
  expect(showDate(previous.start, 'HH:mm:ss')).toBe('00:00:00')
})

describe('ready-made periods', () => {
  // 00:30 on a Monday in Baku, still Sunday further west
  const now = baku('2024-01-01T00:30')

  test.each([
    ['az', 'yesterday', '31.12.2023 - 31.12.2023'],
    ['az', 'thisWeek', '01.01.2024 - 07.01.2024'],
    ['en', 'thisWeek', '31.12.2023 - 06.01.2024'],
    ['ru', 'lastWeek', '25.12.2023 - 31.12.2023'],
    ['az', 'lastMonth', '01.12.2023 - 31.12.2023'],
    ['az', 'lastQuarter', '01.10.2023 - 31.12.2023'],
    ['az', 'lastYear', '01.01.2023 - 31.12.2023'],
  ])('%s %s', (language, key, text) => {
    expect(dateRangeText(dateRangePresets(language, now).find(preset => preset.key === key)!)).toBe(text)
  })

  // The end is counted from the Wednesday, not from the start of its week: 3 January plus 7 days
  // is the 10th.
  test('a plan that starts on a Wednesday takes in the whole of its first week', () => {
    const [week1, week2] = planningPresets('az', baku('2024-01-03T10:00'))
    expect(dateRangeText(week1!)).toBe('01.01.2024 - 10.01.2024')
    expect(dateRangeText(week2!)).toBe('01.01.2024 - 17.01.2024')
  })
})

// Under 3 full months the steps are days, under 60 months, else years. The end of 2024 is 59 full
// months after the start of 2020, so months remain; one day more makes 60 and gives years.
test.each([
  ['2024-01-01', '2024-03-31', 'day', 91, '2024-03-31'],
  ['2024-01-01', '2024-01-01', 'day', 1, '2024-01-01'],
  // The first step begins before the period.
  ['2024-01-15', '2024-04-20', 'month', 4, '2024-04-01'],
  ['2020-01-01', '2024-12-31', 'month', 60, '2024-12-01'],
  ['2020-01-01', '2025-01-01', 'year', 6, '2025-01-01'],
])('from %s to %s a chart has each %s: %i', (start, end, unit, count, last) => {
  const axis = axisOf({ start: baku(`${start}T00:00`), end: baku(`${end}T23:59:59.999`) })
  expect([axis.unit, axis.steps.length, axis.steps.at(-1)]).toEqual([unit, count, baku(`${last}T00:00`)])
})
