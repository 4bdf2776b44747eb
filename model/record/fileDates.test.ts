/*
 * Pins down how a date format typed by a person is read. Each table row goes through
 * `fileDates(format).read` and is written out again with `showDate`, so the rows compare texts
 * instead of moments. An empty expected text means that nothing was read.
 */
import { readDate, showDate } from 'model/platform/dates'
import { expect, test } from 'vitest'
import { fileDates } from './fileDates'

// The row of 20:00 UTC expects the next day, so days have to be shown four hours ahead of UTC.
// "24.12.1990" under "MM.DD.YYYY" gives nothing: there is no month 24, and the day-first form is
// not tried because the two look alike.
test.each([
  ['DD.MM.YYYY', '24.12.1990', '24.12.1990'],
  ['dd.mm.yyyy', '24.12.1990', '24.12.1990'],
  ['DD.mm.YYYY', '5.3.1985', '05.03.1985'],
  ['DD/mm/YYYY', '05/03/1985', '05.03.1985'],
  ['dd.mm.yyyy hh:mm', '05.03.1985 17:40', '05.03.1985 17:40'],
  ['GG.AA.İİİİ', '05.03.1985', '05.03.1985'],
  ['дд.мм.гггг', '05.03.1985', '05.03.1985'],
  ['d.m.Y', '05.03.1985', '05.03.1985'],
  ['m/d/yyyy', '3/5/1985 12:07:00 AM', '05.03.1985 00:07'],
  ['M/D/YYYY h:mm tt', '3/5/1985 5:40 PM', '05.03.1985 17:40'],
  ['DD MMM YYYY', '05 Mar 1985', '05.03.1985'],
  ['YYYY-MM-DD', '1985-03-04T20:00:00.000Z', '05.03.1985'],
  ['DD.MM.YY', '24.12.50', '24.12.1950'],
  ['DD.MM.YY', '24.12.11', '24.12.2011'],
  ['M/D/YY', '12/24/1990', '24.12.1990'],
  // Nobody else would have written these, whatever the format says.
  ['M/D/YYYY', '1990-12-24', '24.12.1990'],
  ['YYYY-MM-DD HH:mm', '5.3.1985', '05.03.1985'],
  // These may mean another day.
  ['MM.DD.YYYY', '24.12.1990', ''],
  ['MM.DD.YY', '24.12.1990', ''],
  ['DD.MM.YYYY', '31.02.1990', ''],
  ['DD.MM.YYYY', '24.12.0190', ''],
  ['DD.MM.YYYY', '24.12.2190', ''],
  ['DD.MM.YYYY', '24.12.50', ''],
  ['DD.MM.YYYY', '33231', ''],
])('said to be %s, %s is "%s"', (format, text, day) => {
  const read = fileDates(format)!.read(text)
  // Midnight is cut off, so a time shows only where one was read, as in "00:07".
  expect(showDate(read, 'DD.MM.YYYY HH:mm').replace(' 00:00', '')).toBe(day)
})

test('the example shows what is read', () => {
  const day = readDate('24.07.1991')!
  for (const format of ['DD.mm.YYYY', 'm/d/yy', 'yyyy-MM-dd hh:mm']) {
    const { show, read } = fileDates(format)!
    expect(read(show(day))).toEqual(day)
  }
})

// "HH:mm" is taken off whole as a time, which leaves no parts to compare.
test.each(['', 'YYYY', 'DD.MM', 'DD.MM.YYYY DD', 'Tarix', 'DD.DD.YYYY', 'HH:mm'])(
  '"%s" tells no day, month and year apart',
  format => expect(fileDates(format)).toBeUndefined(),
)
