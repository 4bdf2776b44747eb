/*
 * Checks that `letter` leaves the plain text as given, while its HTML escapes names and makes the
 * paragraph holding just the link a button.
 */
import { expect, test } from 'vitest'
import { letter } from './mail'

test('the link of a letter is a button in HTML; names stay text', () => {
  const link = 'https://crm.example/verify-email/abc'
  const { text, html } = letter(`<b>Ann</b>, please confirm:\n\n${link}\n\n Thank you.`, link, 'Confirm')
  expect(text).toContain(`\n${link}\n`)
  expect(html).toContain('<p>&lt;b&gt;Ann&lt;/b&gt;, please confirm:</p>')
  expect(html).toMatch(/<a href="https:\/\/crm\.example\/verify-email\/abc" [^>]*>Confirm<\/a>/)
})
