/*
 * Walks the argument schemas of the methods and publications in the api and collects the paths
 * where a value has no upper size. The walk carries the path down, so a second argument that is a
 * list of texts, both without limit, yields "1" and "1[]". The test expects an empty list, so a
 * failure names the places to limit.
 */
import { expect, test } from 'vitest'
import type { z } from 'zod'
import { methods, publications } from './api'
import type { Method, Publication } from './platform/contract'

const limits = ['max_length', 'length_equals']

/** Where in its arguments somebody may send as much as he likes. */
function unlimited(schema: z.core.$ZodType, path: string): string[] {
  const { def } = (schema as z.core.$ZodTypes)._zod
  // A maximum or an exact length counts as a limit; a minimum alone leaves the path in the result.
  const own = def.checks?.some(check => limits.includes(check._zod.def.check)) ? [] : [path]
  switch (def.type) {
    case 'string':
      return own
    case 'array':
      // A short list can still hold endless texts, so the list and its elements are judged
      // separately.
      return [...own, ...unlimited(def.element, `${path}[]`)]
    case 'object':
      return Object.entries(def.shape).flatMap(([name, field]) => unlimited(field, `${path}.${name}`))
    case 'tuple':
      return def.items.flatMap((item, index) => unlimited(item, `${path}${index}`))
    case 'union':
      return def.options.flatMap(option => unlimited(option, path))
    case 'lazy':
      return unlimited(def.getter(), path)
    case 'pipe':
      // A pipe is not walked but tried out: it is reported when it accepts an object holding a
      // text of a million characters.
      return (schema as z.ZodType).safeParse({ key: 'x'.repeat(1_000_000) }).success ? [path] : []
    case 'optional':
    case 'nullable':
    case 'default':
    case 'catch':
    case 'nonoptional':
    case 'readonly':
      return unlimited(def.innerType, path)
    case 'number':
    case 'boolean':
    case 'date':
    case 'enum':
    case 'literal':
      return []
    default:
      // A type not named above is reported, so a new kind of schema has to be considered here
      // before it passes.
      return [path]
  }
}

test.each(Object.entries<Method | Publication>({ ...methods, ...publications }))(
  '%s takes no text, list or object of any size',
  (_, { args }) =>
    expect(unlimited(args, ''), 'Use `text`, `list`, `dictionary` and the like of the schemas.').toEqual([]),
)
