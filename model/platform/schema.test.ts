/*
 * Follows a document through its schema. `clean` converts and completes what a form holds,
 * `validate` turns what is still wrong into field errors, and `changesOf` derives the stricter
 * schema of an edit. All three are tried on the one `Store` below.
 */
import { expect, test, vi } from 'vitest'
import { z } from 'zod'
import { emailLink } from './emailAddress'
import { CreatedAt, changesOf, clean, email, Id, Ids, OwnId, optionalText, record, text, validate } from './schema'

/**
 * `owner` and `account` differ in their mail: an empty `owner` is complete, while an empty
 * `account` still lacks one.
 */
const Store = record({
  _id: OwnId,
  name: text({ max: 10 }),
  code: optionalText(),
  groupId: z.string().default('none'),
  count: z.number().min(0).default(0),
  opened: z.date().nullable().default(null),
  branches: Ids.optional(),
  owner: record({ mail: email().optional(), seen: z.boolean().default(false) }).optional(),
  account: record({ mail: email() }).optional(),
  createdAt: CreatedAt,
})

test('a new document is tidied, completed and made anew', () => {
  const typed = {
    name: ' Main ',
    code: '  ',
    count: '12',
    branches: 'north',
    owner: { mail: '', extra: 1 },
    colour: 'red',
  }
  // A copy from before the call, to show that `clean` leaves the form's own object alone.
  const before = structuredClone(typed)
  const cleaned = clean(Store, typed)
  expect(cleaned).toMatchObject({ name: 'Main', count: 12, groupId: 'none', opened: null, branches: ['north'] })
  expect(cleaned.owner).toEqual({ seen: false })
  expect(cleaned).not.toHaveProperty('colour')
  expect(cleaned).not.toHaveProperty('code')
  expect(typed).toEqual(before)
})

test('text that was cut inside a character loses the half: no address could carry it', () => {
  const cut = 'office\ud83d@mail.example'
  expect(text().parse(cut)).toBe('office@mail.example')
  // `text` drops the half before its checks run, but `Id` refuses it, as a shortened id could name
  // another record.
  expect(Id.safeParse(cut).success).toBe(false)
  expect(emailLink(cut)).toBe('mailto:office@mail.example')
})

test('two documents cleaned one after the other have their own ids and times', () => {
  vi.useFakeTimers({ now: 1000 })
  const first = clean(Store, { name: 'One' })
  vi.setSystemTime(2000)
  const second = clean(Store, { name: 'Two' })
  // Restored before the expectations: a failed one throws, and would leave the fake clock to later
  // tests.
  vi.useRealTimers()
  expect(first._id).toMatch(/^[A-Za-z0-9]{17}$/)
  expect(second._id).not.toBe(first._id)
  expect([first.createdAt, second.createdAt]).toEqual([new Date(1000), new Date(2000)])
})

test('an edit says only what was changed', () => {
  const changes = { _id: 'other', createdAt: new Date(), name: 'New', code: undefined }
  // `toStrictEqual` tells a key that is `undefined` from one that is missing. Here `code` must
  // survive as a request to clear it, and no default such as `count: 0` may appear.
  expect(changesOf(Store).parse(changes)).toStrictEqual({ name: 'New', code: undefined })
  expect(validate(changesOf(Store), { name: undefined })).toEqual([{ name: 'name', type: 'required' }])
})

// Rows are cleaned first, so blanks become a missing name. What cannot be converted, such as
// "many" or "01.02.2021", stays text and fails by its type.
test.each([
  [{ name: 'Main' }, []],
  [{}, [{ name: 'name', type: 'required' }]],
  [{ name: '   ' }, [{ name: 'name', type: 'required' }]],
  [{ name: 'A long name' }, [{ name: 'name', type: 'maxString', max: 10 }]],
  [{ name: 'Main', count: -1 }, [{ name: 'count', type: 'minNumber', min: 0 }]],
  [{ name: 'Main', count: 'many' }, [{ name: 'count', type: 'expectedType' }]],
  [{ name: 'Main', opened: '01.02.2021' }, [{ name: 'opened', type: 'expectedType' }]],
  [{ name: 'Main', owner: { mail: 'nobody' } }, [{ name: 'owner.mail', type: 'regEx' }]],
  [{ name: 'Main', account: {} }, [{ name: 'account.mail', type: 'required' }]],
])('%j has the errors %j', (typed, errors) => expect(validate(Store, clean(Store, typed))).toEqual(errors))

// The missing name is an error too, but is filtered out. "owner" also covers the paths that begin
// with "owner.".
test('only the named fields are checked', () => {
  const typed = { count: -1, owner: { mail: 'nobody' } }
  expect(validate(Store, typed, ['count']).map(({ name }) => name)).toEqual(['count'])
  expect(validate(Store, typed, ['owner']).map(({ name }) => name)).toEqual(['owner.mail'])
})
