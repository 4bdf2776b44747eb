import { journalActions } from 'model/platform/codes'
import { anyText, CreatedAt, list, OptionalId, OwnId, optionalText, record } from 'model/platform/schema'
import { z } from 'zod'

/** What can be acted on. Deals are called "lead". */
export const journalTypes = [
  'main_company',
  'user',
  'contact',
  'product',
  'company',
  'lead',
  'project',
  'task',
  'note',
  'user_group',
  'user_category',
  'contact_source',
  'fail_reason',
  'email',
  'sms',
  'line',
  'pipe',
  'expense',
  'income',
  'report',
] as const
export type JournalType = (typeof journalTypes)[number]

/** Who did what to which record, with the names of that moment. */
export const JournalEntry = record({
  _id: OwnId,
  action_user: OptionalId,
  action: z.enum(journalActions),
  object_type: z.enum(journalTypes),
  /** For categories: of what. */
  object_type_content: optionalText(),
  /** For tasks and notes: the kind of record that they hang on, and which one. */
  place: optionalText(),
  main_object: OptionalId,
  action_object: OptionalId,
  action_object_name: optionalText(),
  /** For several records at once. */
  action_object_names: list(record({ contactname: optionalText(), companyname: optionalText() })).optional(),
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
