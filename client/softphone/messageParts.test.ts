/*
 * Pins down how a chat message is cut into texts, line ends, links and pictures.
 */
import { expect, test } from 'vitest'
import { messageParts } from './messageParts'

const lineEnd = { isLineEnd: true }
const shared = 'https://files.example/s/tea.png'

// Only an address that ends in "?dl=0" gets "?dl=1" for its picture; with "&raw=1" behind it, it
// stays as it is.
test.each([
  ['<b>Salam</b>', [{ text: '<b>Salam</b>' }]],
  ['a\r\nb\n\rc', [{ text: 'a' }, lineEnd, lineEnd, { text: 'b' }, lineEnd, { text: 'c' }]],
  ['see https://a.example/x\ty z', [{ text: 'see ' }, { link: 'https://a.example/x\ty' }, { text: ' z' }]],
  ['http://a.example/tea.PNG', [{ link: 'http://a.example/tea.PNG' }]],
  ['http://a.example/tea.png', [{ link: 'http://a.example/tea.png', picture: 'http://a.example/tea.png' }]],
  [`${shared}?dl=0`, [{ link: `${shared}?dl=0`, picture: `${shared}?dl=1` }]],
  [`${shared}?dl=0&raw=1`, [{ link: `${shared}?dl=0&raw=1`, picture: `${shared}?dl=0&raw=1` }]],
])('%j', (body, parts) => expect(messageParts(body)).toEqual(parts))
