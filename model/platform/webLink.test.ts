/*
 * Checks which typed addresses become links and which are refused.
 */
import { expect, test } from 'vitest'
import { webLink } from './webLink'

test.each([
  ['instagram.com/ann', 'https://instagram.com/ann'],
  ['http://şəki-halva.az', 'http://şəki-halva.az'],
  ['HTTPS://tolvan.example:8080?a=b', 'HTTPS://tolvan.example:8080?a=b'],
  ['javascript:alert(document.cookie)', undefined],
  ['//evil.example', undefined],
  ['a.b:alert(1)', undefined],
  ['@ann', undefined],
  ['', undefined],
])('%s opens %s', (typed, address) => expect(webLink(typed)).toBe(address))
