import { readAmount } from 'client/platform/numbers'
import type { TextKey } from 'client/platform/texts'
import type { DictionaryName } from 'client/record/fields/choices'
import type { PickableKind } from 'client/record/fields/pickerKinds'
import type { PickedRecord } from 'client/record/fields/RecordPicker'
import type { Answer, Rights } from 'model/accounts/rights'
import { clockAt, getDateIntervalQuery, readDate } from 'model/platform/dates'
import { readDuration } from 'model/platform/durations'
import type { CustomFieldDefinition } from 'model/record/customFields'
import { type CustomFieldForm, valuesForAdd } from 'model/record/customFieldValues'
import type { TagRecord } from 'model/record/dictionaries'
import { type OwnerKind, type RecordKind, recordKinds } from 'model/record/recordKinds'
import { chosenTags } from 'model/record/tags'

/** Where a filter form stands: the search page, the panel beside a list, the dialog that picks products. */
export type FilterHost = 'page' | 'panel' | 'dialog'

/** What stands in a filter form, by the names of its controls. Those that nobody has touched are missing. */
export type FilterValues = Readonly<Record<string, unknown>>

/** All that a search depends on besides the form itself. */
export interface FilterContext {
  host: FilterHost
  rights: Rights
  tags: readonly TagRecord[]
  /** The company's own fields of these records. */
  definitions: readonly CustomFieldDefinition[]
  now: Date
  /** While a board stands in place of the list, the pipeline that it shows. */
  boardPipeline?: string
  /** Whose tasks the task page shows: that is chosen beside the list, not in the form. */
  taskUser?: string
}

type Pair = [from: string, to: string]

/** What each kind of control holds. */
export interface Held {
  text: string
  amount: string
  choice: string
  pipeline: string
  stage: string
  record: PickedRecord | null
  /** Tasks belong to records of several kinds. */
  owner: { kind?: OwnerKind; record: PickedRecord | null }
  tags: readonly string[]
  days: Pair
  numbers: Pair
  durations: Pair
  times: Pair
  percents: Pair
  /** Day and month, and the year. */
  birthday: Pair
  tick: boolean
  ownFields: CustomFieldForm
}

export type Entry = readonly [value: string, label: TextKey]

/** What some controls need to know and others do not. */
interface Details {
  /** This text is the record's name, which a list looks for while it is typed. */
  isName?: boolean
  /** The entry of a choice that asks nothing. */
  prompt?: Entry
  /** The entries of a choice that are always there, and the list that brings the others. */
  entries?: readonly Entry[]
  from?: DictionaryName | 'people' | 'groups'
  /** What kind of record it looks for. */
  of?: PickableKind
  /** How long a tag can be. */
  maxLength?: number
  /** What the two inputs of a range are called. */
  names?: Pair
}

interface Conditions {
  /** Left out: every host has it. */
  hosts?: readonly FilterHost[]
  /** Everybody has it, whatever fields the group may see. */
  isOpen?: boolean
  /** A right besides that to the field itself. */
  needs?(rights: Rights): Answer
  /** Another choice in the form brings it out. */
  when?(values: FilterValues, context: FilterContext): boolean
  /** Boards have columns for it: there it is not drawn, and still holds what it held. */
  isListOnly?: boolean
}

export interface Control<Key extends string = string, Input extends keyof Held = keyof Held>
  extends Details,
    Conditions {
  /** Its first key in a search: the right to that field is the right to the control. */
  key: Key
  input: Input
  id: string
  label: TextKey
  /** What it holds while nobody has touched it. */
  start: Held[Input]
  /** What it adds to the search. */
  ask(values: FilterValues, context: FilterContext): object
  /** The same where the control is not there, if that differs from an untouched one. */
  absent?: object
}

/** All that one kind of record can be searched by, in the order in which it stands on the screen. */
export interface SearchForm<Kind extends RecordKind = RecordKind> {
  kind: Kind
  controls: readonly Control[]
}

export const searchForm = <Kind extends RecordKind>(
  kind: Kind,
  controls: readonly Control<keyof (typeof recordKinds)[Kind]['criteria'] & string>[],
): SearchForm<Kind> => ({ kind, controls })

/** What a form searches: records of a kind, or other rows. */
export type Searched = SearchForm | readonly Control[]

export const kindOf = (form: Searched): RecordKind | undefined => ('kind' in form ? form.kind : undefined)

type Reading<Input extends keyof Held> = (held: Held[Input], context: FilterContext, values: FilterValues) => object
type Options<Input extends keyof Held> = Details & Conditions & { read?: Reading<Input>; absent?: object }

/** Makes the lines of the tables: `text('post', 'post_contact', 'contact.vezife')`. */
const line =
  <Input extends keyof Held>(input: Input, start: Held[Input], readAs: (key: string) => Reading<Input>) =>
  <Key extends string>(
    key: Key,
    id: string,
    label: TextKey,
    { read = readAs(key), ...options }: Options<Input> = {},
  ): Control<Key, Input> => {
    const first = (input === 'choice' && options.prompt ? options.prompt[0] : start) as Held[Input]
    const ask = (values: FilterValues, context: FilterContext) =>
      read((values[key] ?? first) as Held[Input], context, values)
    return { key, input, id, label, start: first, ask, ...options }
  }

const asItIs = (key: string) => (held: unknown) => ({ [key]: held })
const nobody: Pair = ['', '']

export const text = line('text', '', asItIs)
export const amount = line('amount', '', key => typed => ({ [key]: readAmount(typed) }))
export const choice = line('choice', '', asItIs)
export const record = line('record', null, key => picked => ({ [key]: picked?.id ?? null }))
export const tick = line('tick', false, key => isTicked => (isTicked ? { [key]: true } : {}))
/** For a name that no tag has nothing is found. */
export const tags = line('tags', [], key => (names, context) => ({ [key]: chosenTags(names, context.tags) }))
export const days = line('days', nobody, key => ends => ({ [key]: getDateIntervalQuery(...ends) }))
export const numbers = line('numbers', nobody, key => ([start, end]) => ({
  [key]: { start: numberIn(start), end: numberIn(end) },
}))
/** The ends are two keys of the search. */
export const durations = line('durations', nobody, key => ([start, end]) => ({
  [`${key}S`]: readDuration(start),
  [`${key}E`]: readDuration(end),
}))
/** Hours of a day, as the company works; the ends are two keys of the search. */
export const times = line('times', nobody, key => ([start, end]) => ({ [`${key}S`]: start, [`${key}E`]: end }))
export const percents = line('percents', ['0', '100'], asItIs)
export const birthday = line('birthday', nobody, () => askBirthday)
export const owner = line('owner', { record: null }, () => askOwner)
export const ownFields = line('ownFields', {}, key => (form, { definitions }) => {
  const values = valuesForAdd(definitions, form)
  return Object.keys(values).length > 0 ? { [key]: values } : {}
})

/** A board has the pipeline that it shows, and all stages of it. */
export const pipeline = line('pipeline', '', key => (id, { boardPipeline = id }) => ({ [key]: boardPipeline }))
export const stage = line('stage', '', key => (id, { boardPipeline }) => ({ [key]: boardPipeline ? '' : id }))

/** Two keys of the search in place of one pair. */
export const from =
  (start: string, end: string, read: (typed: string) => number | string) =>
  (ends: Pair): object => ({ [start]: read(ends[0]), [end]: read(ends[1]) })

/** Not a number: that end is open. */
export const numberIn = (typed: string) => readAmount(typed) ?? Number.NaN
export const wholeIn = (typed: string) => Math.trunc(numberIn(typed))

const askOwner = ({ kind, record }: Held['owner']) =>
  kind && record ? { [recordKinds[kind].ownerField]: record.id } : {}

/** The day of one year, all days of a year, or the day in whatever year. */
function askBirthday([day, year]: Pair, { now }: FilterContext) {
  if (day && year) return { birthday: getDateIntervalQuery(`${day}.${year}`, `${day}.${year}`) }
  if (year) return { birthday: getDateIntervalQuery(`01.01.${year}`, `31.12.${year}`) }
  const thisYear = clockAt(now).year()
  // 29 February is a day of the latest leap year.
  const years = Array.from({ length: 9 }, (_, back) => thisYear - back)
  return { birthdayString: years.map(each => readDate(`${day}.${each}`)).find(Boolean) }
}
