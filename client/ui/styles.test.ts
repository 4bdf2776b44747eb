/*
 * Searches the text of the components under `client` for classes taken from imported style sheets,
 * and fails with a list of those their sheet lacks.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'

// To the types, a style sheet has whatever class somebody asks for.
test('every class that a component wears stands in its style sheet', () => {
  const components = readdirSync('client', { recursive: true, encoding: 'utf8' }).filter(name => name.endsWith('.tsx'))
  const worn = components.flatMap(component => {
    const path = join('client', component)
    const code = readFileSync(path, 'utf8')
    return [...code.matchAll(/^import (\w+) from '(.+\.module\.css)'/gm)].flatMap(([, name, from = '']) => {
      // A path without a leading dot counts from the working directory, as `client` does above.
      const sheet = readFileSync(from.startsWith('.') ? join(dirname(path), from) : from, 'utf8')
      // Import lines go first: with `card` from './card.module.css', the path would count as a
      // class `module`.
      const classes = [...code.replace(/^import .*/gm, '').matchAll(new RegExp(`\\b${name}\\.(\\w+)`, 'g'))]
      return classes.map(([, word]) => ({ path, word, isThere: new RegExp(`\\.${word}\\b`).test(sheet) }))
    })
  })
  // Had the patterns matched nothing, the check below would pass on an empty list.
  expect(worn.length).toBeGreaterThan(0)
  expect(worn.filter(({ isThere }) => !isThere)).toEqual([])
})
