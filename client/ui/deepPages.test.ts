/*
 * Mails with far too many nested tags must shrink to their words, while long but shallow ones must
 * come back unchanged.
 */
import { expect, test } from 'vitest'
import { wordsIfDeep } from './deepPages'

test.each([
  ['tables within tables', '<table><tr><td>'],
  ['tables that something else seems to close', '<table></b>'],
  ['words in bold that never end', '<B><br>'],
  ['tables that only seem to stand side by side', '<b><table><td></b></table>'],
])('of a mail with far too many %s only the words are shown', (_what, tags) => {
  // The style's own text must not appear among the words, and "&lt;" must stay escaped, because
  // the result is HTML again.
  const html = `<style>b > i {}</style>Salam ${tags.repeat(100_000)}5 &lt; 6<p>Leyla`
  const words = wordsIfDeep(html)
  // Measured before spaces are collapsed here: 100,000 line breaks must already be one.
  expect(words.length).toBeLessThan(100)
  expect(words.replace(/\s+/g, ' ')).toBe('<div style="white-space:pre-line">Salam 5 &lt; 6 Leyla</div>')
})

test.each([
  '<p>Salam<br><img src="cid:1">',
  '<table><tr><td>1<td>2</table>',
  '<div><b>Salam</b></div>',
  '<ul><li>1<li>2</ul>',
  '<table><tr><td><span><b>1</b></span><td><span>2</span></table>',
])('a long mail is shown as it is: %s', html => {
  // Ten thousand tables are exactly the number still let through.
  expect(wordsIfDeep(html.repeat(10_000))).toBe(html.repeat(10_000))
})
