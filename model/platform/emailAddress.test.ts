/*
 * Checks that a text is one whole address, and that a typed beginning finds an address whatever
 * its case.
 */
import { expect, test } from 'vitest'
import { addressesLike, isEmailChecker } from './emailAddress'

// A quoted part must be followed directly by the at sign, which rejects a display name before "<".
test.each([
  ['aysel.quliyeva+crm@mail.example.az', true],
  ['əli@example.com', true],
  ['"Sales team"@example.com', true],
  ['admin@[192.168.0.1]', true],
  ['info@müəssisə.az', true],
  ['info@xn--e1afmkfd.xn--p1ai', true],
  ['aysel@example', false],
  ['aysel..q@example.com', false],
  ['aysel@example.com, elvin@example.com', false],
  ['"a" <thief@example.com>, "b"@example.com', false],
  ['aysel@example.com\nBcc: thief@example.com', false],
])('%s is an e-mail address: %s', (text, valid) => expect(isEmailChecker(text)).toBe(valid))

// A lone blank trims to an empty text, which would otherwise begin every address.
test.each([
  ['RUSLAN.veliyev@', true],
  ['ruslan.veliyev@mail.example ', true],
  ['veliyev', false],
  [' ', false],
])('whoever types "%s" may mean Ruslan.Veliyev@mail.example: %s', (typed, isLike) =>
  expect(addressesLike(typed)('Ruslan.Veliyev@mail.example')).toBe(isLike),
)
