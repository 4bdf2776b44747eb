import { z } from 'zod'
import { emailAddress } from './emailAddress'
import { newId } from './ids'
import { withoutHalves } from './letters'
import { largestAmount, roundToTwo } from './prices'

/** A document. Keys that it does not name are dropped when it is checked. */
export const record = z.object

/** How many characters a text may have. Where nothing else is said, it is a name. */
export const longest = { name: 500, link: 2_000, token: 5_000, note: 200_000, email: 500_000 }

/** A list that somebody sends. Zod refuses one that is too long before it looks at the entries. */
export const list = <Entry extends z.core.SomeType>(entry: Entry, { max = 500 } = {}) => z.array(entry).max(max)

/** Refuses what has more characters as JSON, before it looks at anything else. */
export const upTo = <Output, Input>(max: number, schema: z.ZodType<Output, Input>) =>
  z.custom<Input>(given => (JSON.stringify(given) ?? '').length <= max).pipe(schema)

/** Keys of the sender's choice, with such values. */
export const dictionary = <Value extends z.core.SomeType>(value: Value, { max = 10_000 } = {}) =>
  upTo(max, z.record(z.string(), value))

/** No address can carry half a character, and on disk all of them would be the same one. */
const string = () => z.string().overwrite(withoutHalves)

/** The id of a record that must be named. Without its halves it would be another one. */
export const Id = z
  .string()
  .trim()
  .min(1)
  .max(100)
  .regex(/^\P{Surrogate}*$/u)
/** The same where files are named by it, so that it leads nowhere else. */
export const PlainId = Id.regex(/^[\w-]{10,60}$/)
/** A record's own id, made here when the form has not made one. */
export const OwnId = Id.default(newId)
/** The id of another record; empty or missing when there is none. */
export const OptionalId = string().trim().max(100).optional()
/** Each record is named once, however often it was chosen. */
const ids = (rule?: { max: number }) => list(Id, rule).overwrite(ids => [...new Set(ids)])
export const Ids = ids()
/** The ids of records that there may be thousands of: the people of a company, the receivers of a mail. */
export const ManyIds = ids({ max: 5_000 })
/** The id of an entry that has to be chosen from a list; "none" is what lists call no choice. */
export const ChosenId = Id.superRefine((id, { addIssue }) => {
  if (id === 'none') addIssue(missing())
})

/** Money, kept to the cent. */
export const Amount = z.number().min(-largestAmount).max(largestAmount).overwrite(roundToTwo)

export const CreatedAt = z.date().default(() => new Date())

/** A text that must be there; blanks alone are nothing. */
export function text({ min = 1, max = longest.name, pattern }: { min?: number; max?: number; pattern?: RegExp } = {}) {
  const schema = string().trim().min(min, { abort: true }).max(max, { abort: true })
  return pattern ? schema.regex(pattern) : schema
}

export const optionalText = ({ max = longest.name } = {}) => string().trim().max(max).optional()

/** A text as it was sent, be it empty. */
export const anyText = ({ max = longest.name } = {}) => string().max(max)

export const email = ({ max }: { max?: number } = {}) => text({ max, pattern: emailAddress })

/** Who may see a record: everybody, or one user group only. */
export const GroupId = string().trim().max(100).default('none')

/** Checked like the schema, but never trimmed or converted: what was emptied in it means something. */
export const asTyped = <Schema extends z.ZodType>(schema: Schema) => z.lazy(() => schema)

/** The issue of a field that must be there because of what other fields say. */
export const missing = (...path: (string | number)[]) => ({ code: 'custom' as const, path, input: undefined })

/** An object whose inside is its owner's business. */
export const openObject = (rule?: { max: number }) => dictionary(z.unknown(), rule)

/** One text in the three languages, each of which may be missing. */
export const translations = (rule: { max?: number } = {}) =>
  record({ az: optionalText(rule), en: optionalText(rule), ru: optionalText(rule) })

type Changeable<Field> = Field extends z.ZodOptional
  ? Field
  : Field extends z.ZodDefault<infer Inner>
    ? z.ZodExactOptional<Inner>
    : Field extends z.core.SomeType
      ? z.ZodExactOptional<Field>
      : never
/** Nobody changes afterwards who made a record, and when. */
const ofBeginning = ['_id', 'author', 'createdAt'] as const
type BeginningOfRecord = (typeof ofBeginning)[number]
type Changes<Shape> = { [Name in keyof Shape as Exclude<Name, BeginningOfRecord>]: Changeable<Shape[Name]> }

/**
 * What an edit of such a document may send: any of its fields, and `undefined` to clear an optional one. `partial()`
 * will not do: it would fill in the defaults of all fields that were not sent, and so overwrite them.
 */
export function changesOf<Shape extends z.ZodRawShape>(schema: z.ZodObject<Shape>): z.ZodObject<Changes<Shape>> {
  const fields = Object.entries<z.core.SomeType>(schema.shape)
    .filter(([name]) => isChangeable(name))
    .map(([name, field]) => {
      if (field instanceof z.ZodOptional) return [name, field]
      return [name, z.exactOptional(field instanceof z.ZodDefault ? field.unwrap() : field)]
    })
  return z.object(Object.fromEntries(fields)) as unknown as z.ZodObject<Changes<Shape>>
}

const isChangeable = (name: string) => !(ofBeginning as readonly string[]).includes(name)

/**
 * What a form holds, as the new document it means: unknown keys and empty texts dropped, texts trimmed, values converted,
 * defaults filled in. `validate` tells whether it is complete.
 */
export function clean<Schema extends z.ZodObject>(schema: Schema, document: object): z.output<Schema> {
  return tidy(schema, document) as z.output<Schema>
}

/**
 * A row for somebody to read: the fields that the schema names, as far as the document has them. What he may not see was
 * taken out before, and no default may stand in for it.
 */
export const partOf = <Schema extends z.ZodObject>(schema: Schema, document: object) =>
  Object.fromEntries(Object.entries(document).filter(([name]) => Object.hasOwn(schema.shape, name))) as z.output<Schema>

function tidy(schema: z.core.$ZodType, given: unknown): unknown {
  const { def } = (schema as z.core.$ZodTypes)._zod
  // A form's empty field and a missing one are the same.
  const value = typeof given === 'string' ? given.trim() || undefined : given
  if (def.type === 'optional') return tidy(def.innerType, value)
  if (def.type === 'nullable') return value === null ? null : tidy(def.innerType, value)
  if (def.type === 'default') {
    const tidied = tidy(def.innerType, value)
    return tidied === undefined ? def.defaultValue : tidied
  }

  if (value === undefined || value === null) return undefined
  switch (def.type) {
    case 'object':
      return isPlainObject(value) ? tidyFields(def.shape, value) : value
    case 'array':
      return [value]
        .flat()
        .map(entry => tidy(def.element, entry))
        .filter(entry => entry !== undefined)
    case 'string':
      return typeof value === 'number' || typeof value === 'boolean' ? String(value) : value
    case 'number':
      return typeof value === 'string' && Number.isFinite(Number(value)) ? Number(value) : value
    case 'date':
      return typeof value === 'number' || isIsoDate(value) ? new Date(value) : value
    case 'boolean':
      return oneOf([true, false], value)
    case 'enum':
      return oneOf(Object.values(def.entries), value)
    case 'literal':
      return oneOf(def.values, value)
    default:
      return value
  }
}

function tidyFields(shape: z.core.$ZodShape, fields: Record<string, unknown>) {
  const tidied = Object.entries(shape).map(([name, field]) => [name, tidy(field, fields[name])] as const)
  return Object.fromEntries(tidied.filter(([, value]) => value !== undefined))
}

const isPlainObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Other spellings mean different days in different countries: forms read those themselves. */
const isIsoDate = (value: unknown): value is string =>
  typeof value === 'string' && /^\d{4}-\d\d-\d\d/.test(value) && !Number.isNaN(Date.parse(value))

const oneOf = (choices: readonly unknown[], value: unknown) =>
  choices.find(choice => String(choice) === String(value)) ?? value

export interface FieldError {
  /** The path of the field: "auth.user", "phones.0.number". */
  name: string
  type:
    | 'required'
    | 'expectedType'
    | 'regEx'
    | 'notAllowed'
    | 'invalid'
    | `${'min' | 'max'}${'String' | 'Number' | 'Date' | 'Count'}`
  min?: number
  max?: number
}

/** What a form asks for that has only some of the fields. */
export const partOfSchema = <Schema extends z.ZodObject>(schema: Schema, has: (field: string) => boolean) =>
  record(Object.fromEntries(Object.entries(schema.shape).filter(([field]) => has(field)))) as unknown as Schema

/** What is wrong with a document, or with the named fields of it only. */
export function validate(schema: z.ZodType, document: unknown, keys?: readonly string[]): FieldError[] {
  const { error } = schema.safeParse(document, { reportInput: true })
  const errors = (error?.issues ?? []).map(asFieldError)
  return keys ? errors.filter(({ name }) => keys.some(key => name === key || name.startsWith(`${key}.`))) : errors
}

const sizes: Record<string, 'String' | 'Number' | 'Date' | 'Count'> = {
  string: 'String',
  number: 'Number',
  date: 'Date',
}

function asFieldError(issue: z.core.$ZodIssue): FieldError {
  const name = issue.path.join('.')
  const { input } = issue
  if (input === undefined || input === null || (typeof input === 'string' && !input.trim()))
    return { name, type: 'required' }
  switch (issue.code) {
    case 'invalid_type':
      return { name, type: 'expectedType' }
    case 'too_small':
      return { name, type: `min${sizes[issue.origin] ?? 'Count'}`, min: Number(issue.minimum) }
    case 'too_big':
      return { name, type: `max${sizes[issue.origin] ?? 'Count'}`, max: Number(issue.maximum) }
    case 'invalid_format':
      return { name, type: 'regEx' }
    case 'invalid_value':
      return { name, type: 'notAllowed' }
    default:
      return { name, type: 'invalid' }
  }
}
