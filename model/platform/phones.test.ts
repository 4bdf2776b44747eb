/*
 * Runs phone numbers in many spellings through the functions that compare, keep, dial and show
 * them. Most of these rest on the cleaned number, without zeros in front and without the country
 * code 994, so the first table fixes that form beside its results. Later tables feed the output of
 * one function into another, since a number that was kept or shown must still reach the same
 * phone.
 */
import { expect, test } from 'vitest'
import {
  cleanNumber,
  fullNumber,
  getCallableNumber,
  isLocalMobileNumber,
  isPhoneNumber,
  keyBeginnings,
  phoneKey,
  phoneNumberToDial,
  plainNumber,
  samePhone,
  separateNumbers,
  shownNumber,
  withCountrySign,
} from './phones'

// The first part with at least five digits counts: in "Ofis 2: 404-55-66, …" the lone 2 is passed
// over. "103" has no such part, so its digits are taken as they are. A number from Baku is dialled
// without its 12, which turns 124045566 into 4045566.
test.each([
  ['+994 50 123 45 67', '501234567', '0501234567', true],
  ['050-123-45-67', '501234567', '0501234567', true],
  ['0099450 1234567', '501234567', '0501234567', true],
  ['+994 (0) 50 123 45 67', '501234567', '0501234567', true],
  ['(012) 404-55-66', '124045566', '4045566', false],
  ['404 55 66', '4045566', '4045566', false],
  ['022 123 45 67', '221234567', '0221234567', false],
  ['103', '103', '103', false],
  ['+994 50 111 22 10 (daxili 12345)', '501112210', '0501112210', true],
  ['Ofis 2: 404-55-66, 050 111 22 10', '4045566', '4045566', false],
  ['050-777-45-67/055-777-45-68', '507774567', '0507774567', true],
  ['050/777-45-67', '507774567', '0507774567', true],
  ['(012) 404-55-66/67', '124045566', '4045566', false],
  ['012 404 55 66 - 67', '124045566', '4045566', false],
  ['+994-50-777-45-67', '507774567', '0507774567', true],
  ['050 777 45 09 055 777 45 70', '507774509', '0507774509', true],
  ['404 55 66 404 55 67', '4045566', '4045566', false],
  ['sip:0501234567@10.0.0.1', '501234567', '0501234567', true],
  ['anonymous@192.168.1.5', '', '', false],
  ['abc', '', '', false],
  ['+7 950 123 45 67', '79501234567', '0079501234567', false],
  ['+7 900 000 00 01', '79000000001', '0079000000001', false],
  ['', '', '', false],
])('%s is compared as "%s", dialled as "%s", a local mobile: %s', (typed, clean, dialled, mobile) => {
  expect(cleanNumber(typed)).toBe(clean)
  expect(getCallableNumber(typed)).toBe(dialled)
  expect(isLocalMobileNumber(typed)).toBe(mobile)
})

// A plus is added to 11 to 15 digits that begin with neither 0 nor 994. Two shapes of 11 digits
// are left out: 8 before ten digits and 90 before nine. So 442079460958 gets its 00, but
// 90501234567 stays as it is.
test.each([
  ['442079460958', '00442079460958'],
  ['+442079460958', '00442079460958'],
  ['994501234567', '0501234567'],
  ['0501234567', '0501234567'],
  ['4045566', '4045566'],
  ['89123456789', '89123456789'],
  ['90501234567', '90501234567'],
  ['101', '101'],
  ['anonymous', ''],
])('whoever called as %s is called back at "%s"', (said, dialled) => {
  expect(getCallableNumber(plainNumber(withCountrySign(said)))).toBe(dialled)
})

// Length decides where the beginning is ambiguous: 905321234567 has 12 digits and counts as
// foreign, 90501234567 has 11 and does not. A "(0)" behind a country code is dropped, except
// behind 39, where it belongs to the number.
test.each([
  ['90 532 123 45 67', '+905321234567', '00905321234567'],
  ['12125550123', '+12125550123', '0012125550123'],
  ['90501234567', '90501234567', '90501234567'],
  ['99450123456', '99450123456', '99450123456'],
  ['8 (912) 345-67-89', '89123456789', '89123456789'],
  ['9123456790', '9123456790', '9123456790'],
  ['(212) 555-0123', '2125550123', '2125550123'],
  ['020 7946 0958', '02079460958', '02079460958'],
  ['0171 1234567', '01711234567', '01711234567'],
  ['030 123456', '030123456', '030123456'],
  ['+7 912 345-67-89', '+79123456789', '0079123456789'],
  ['Ofis: (+44) 20 7946 0958 ext. 5', '+442079460958', '00442079460958'],
  ['00 49 171 1234567', '+491711234567', '00491711234567'],
  ['+49 (0)171 1234567', '+491711234567', '00491711234567'],
  ['(+44) (0)20 7946 0958', '+442079460958', '00442079460958'],
  ['+39 (0)6 1234 5678', '+390612345678', '00390612345678'],
  ['050 123 45 67', '+994501234567', '0501234567'],
  ['994501234567', '+994501234567', '0501234567'],
  ['012 404 55 66', '+994124045566', '4045566'],
  ['404-55-66', '+994124045566', '4045566'],
  ['103', '103', '103'],
])(
  '%s is dialled as people mean it, also once we have kept it: a phone dials %s, an exchange %s',
  (typed, phone, exchange) => {
    // The kept and the shown form go through the same checks as the typed one, so neither may lose
    // a plus or a leading zero that dialling needs.
    for (const number of [typed, plainNumber(typed), shownNumber(typed)]) {
      expect([phoneNumberToDial(number), getCallableNumber(number)]).toEqual([phone, exchange])
      expect(samePhone(number, typed)).toBe(true)
    }
  },
)

// Seven digits get 12 in front before they are compared, so 4045566 equals 124045566. Two texts
// without digits both have an empty key, which matches nothing.
test.each([
  ['+994 (50) 123-45-67', '0501234567', true],
  ['404-55-66', '+994 12 404 55 66', true],
  ['+7 950 123 45 67', '007 950 1234567', true],
  ['+7 950 123 45 67', '950 123 45 67', false],
  ['+7 950 123 45 67', '050 123 45 67', false],
  ['no number', '-', false],
  [undefined, undefined, false],
])('%s and %s are one number: %s', (a, b, same) => expect(samePhone(a, b)).toBe(same))

// "099 412 34 56" without its zero begins with 994 like a country code; its nine digits and the
// missing plus tell it apart. "050 123 45" leaves seven digits, but a number of that length may
// not begin with 0.
test.each([
  ['+994 50 123-45-67', true],
  ['099 412 34 56', true],
  ['+994 (0)99 412 34 56', true],
  ['404 55 66', true],
  ['+7 950 123 45 67', true],
  ['994', false],
  ['+994 50 1234', false],
  ['9945012345', false],
  ['050 123 45', false],
  ['050 123 45 67 Aysel', false],
  ['', false],
])('"%s" is a whole number: %s', (typed, isWhole) => expect(isPhoneNumber(typed)).toBe(isWhole))

// Beginnings shorter than five digits are dropped: "+994 50 12" leaves 5012 and finds nobody, "050
// 123" leaves 50123 and does. Without a plus or zero several readings are tried, so "404-55-6"
// also matches as 12404556.
test.each([
  ['050 123', '+994 50 123 45 67', true],
  ['+994 50 12', '050-123-45-67', false], // half of the mobile phones begin so
  ['+994 50 123', '050-123-45-67', true],
  ['00994501234567', '050-123-45-67', true],
  ['994501234', '050-123-45-67', true],
  ['099 412 3', '099 412 34 56', true],
  ['099 412 3', '012 412 34 56', false],
  ['404-55-6', '(012) 404-55-66', true],
  ['+7 950 123', '+7 950 123 45 67', true],
  ['+7 950 123', '095 012 34 56', false],
  ['no number', '050-123-45-67', false],
])('whoever types %s may mean %s: %s', (typed, number, isMeant) =>
  expect(keyBeginnings(typed).some(beginning => phoneKey(number).startsWith(beginning))).toBe(isMeant),
)

test.each([
  ['500149924', '050 014 99 24'],
  ['+994 12 404-55-66', '012 404 55 66'],
  ['4045566', '404 55 66'],
  ['+7 950 123-45-67', '+79501234567'],
  ['8 950 123-45-67', '89501234567'],
  ['103', '103'],
  ['anonymous', 'anonymous'],
])('people read %s as %s', (number, shown) => {
  expect(shownNumber(number)).toBe(shown)
  // The country code replaces the zero of an area code or mobile prefix. "404 55 66" has no such
  // zero, so it reads the same in both forms.
  const isLocal = /^0\d\d /.test(shown)
  expect(fullNumber(number)).toBe(isLocal ? `+994 ${shown.slice(1)}` : shown)
})

// The text stays whole if splitting would lose something: "67" is no phone number by itself, and
// the names would be left over between the numbers.
test.each([
  ['050 123 45 67, 012 404 55 66', ['050 123 45 67', '012 404 55 66']],
  ['012 404 55 66-67', ['012 404 55 66-67']],
  ['050 123 45 67 Aysel, 055 111 22 33 Rauf', ['050 123 45 67 Aysel, 055 111 22 33 Rauf']],
])('"%s" is shown as %j', (text, numbers) => expect(separateNumbers(text)).toEqual(numbers))
