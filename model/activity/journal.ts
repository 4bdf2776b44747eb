import { journalActions } from 'model/platform/codes'
import { method, publication, sharedArgs } from 'model/platform/contract'
import { anyText, CreatedAt, list, longest, OptionalId, OwnId, optionalText, record } from 'model/platform/schema'
import type { KindFacts } from 'model/record/kindFacts'
import { kindNames, kindOfType, type RecordType, recordKinds, typeOf } from 'model/record/recordKinds'
import { z } from 'zod'

/** What can be acted on besides records with lists. */
const otherTypes = [
  'main_company',
  'user',
  'note',
  'user_group',
  'user_category',
  'contact_source',
  'fail_reason',
  'email',
  'sms',
  'line',
  'pipe',
] as const
export type JournalType = (typeof otherTypes)[number] | RecordType

export const isOtherType = (type: string) => (otherTypes as readonly string[]).includes(type)

/** One of several records; the group that alone may see it is not told. */
const NamedThere = record({ contactname: optionalText(), companyname: optionalText(), groupId: OptionalId })

/** Who did what to which record, with the names of that moment. */
export const JournalEntry = record({
  _id: OwnId,
  action_user: OptionalId,
  /** Who acted, where it was no person of the company: a web form, a payment. */
  action_user_name: optionalText(),
  action: z.enum(journalActions),
  object_type: z.enum([...otherTypes, ...kindNames.map(typeOf)] as JournalType[]),
  /** What the entries of a category are. */
  object_type_content: optionalText(),
  /** The kind of record that a task or a note hangs on, and which one. */
  place: optionalText(),
  main_object: OptionalId,
  action_object: OptionalId,
  action_object_name: optionalText(),
  /** The names where it was done to several records at once. */
  action_object_names: list(NamedThere).optional(),
  /** What a task's entry shows. */
  action_object_author: optionalText(),
  /** The person followed or no longer followed. */
  subscribe: OptionalId,
  last_pipe: optionalText(),
  new_pipe: optionalText(),
  last_line: optionalText(),
  new_line: optionalText(),
  count: z.number().optional(),
  /** The group that alone may see the record: a deleted one cannot be asked any more. */
  groupId: OptionalId,
  action_data_emails: list(anyText()).optional(),
  action_data_phones: list(anyText()).optional(),
  createdAt: CreatedAt,
})
export type JournalEntry = z.infer<typeof JournalEntry>

/** The text that tells of it, in the journal and in notifications. */
export function journalText(entry: Partial<JournalEntry>): string {
  const { object_type: type, action, place, object_type_content, last_pipe, new_pipe } = entry
  if (type === 'email') return `actions.emails_${action}`
  if (type === 'sms' || type === 'line' || type === 'pipe') return `actions.${type}_${action}`
  if (type === 'user_category')
    return `actions.${type}.${object_type_content === 'contact' ? 'contact' : 'company'}.${action}`
  if (action === 'change_pipeline' || action === 'change_stage')
    return `actions.${type}.${last_pipe === new_pipe ? 'change_stage' : 'change_pipeline'}`
  const kind = kindOfType[type ?? '']
  const facts: KindFacts | undefined = kind && recordKinds[kind]
  return facts?.texts ? `${facts.texts}.tell.${action}` : ['actions', type, place, action].filter(Boolean).join('.')
}

/** A line of the feed. The ids of records that are gone are missing, so that nothing leads to them. */
export const JournalRow = JournalEntry.omit({ groupId: true }).extend({
  action_object_names: list(NamedThere.omit({ groupId: true })).optional(),
})
export type JournalRow = z.infer<typeof JournalRow>

/** A feed goes no further back: whoever looks for something older asks for its time. */
export const mostInJournal = 1_500

/** Whose actions, "01.12.2026 - 31.12.2026", on which record, and by whom once more, by user name. "none" stands for all. */
const wanted = sharedArgs(
  anyText({ max: 100 }),
  anyText({ max: 100 }),
  anyText({ max: 100 }),
  anyText({ max: longest.name }).optional(),
)

export const journalMethods = {
  journalPaginatCount: method(wanted, z.number()),
}

export const journalPublications = {
  journal: publication([z.number().int().min(1).max(mostInJournal), ...wanted], { journal: JournalRow }),
}
