/*
 * Checks which text key `journalText` builds for an entry, one table row for each case, from plain
 * records to types with a key form of their own.
 */
import { expect, test } from 'vitest'
import { type JournalEntry, journalText } from './journal'

// The expectation puts "actions." in front, so rows leave it out. A missing `place` is dropped,
// not left as an empty part: "task.add". A missing `last_pipe` differs from "B", which makes it a
// change of pipeline.
test.each<[Partial<JournalEntry>, string]>([
  [{ object_type: 'contact', action: 'add' }, 'contact.add'],
  [{ object_type: 'task', action: 'done_task', place: 'lead' }, 'task.lead.done_task'],
  [{ object_type: 'task', action: 'add' }, 'task.add'],
  [{ object_type: 'user_category', action: 'del' }, 'user_category.company.del'],
  [{ object_type: 'user_category', action: 'del', object_type_content: 'contact' }, 'user_category.contact.del'],
  // What it says follows from the pipelines, whatever the action is called.
  [{ object_type: 'lead', action: 'change_pipeline', last_pipe: 'A', new_pipe: 'A' }, 'lead.change_stage'],
  [{ object_type: 'project', action: 'change_stage', new_pipe: 'B' }, 'project.change_pipeline'],
  [{ object_type: 'email', action: 'send' }, 'emails_send'],
  [{ object_type: 'pipe', action: 'add' }, 'pipe_add'],
])('%o is told by "actions.%s"', (entry, text) => expect(journalText(entry)).toBe(`actions.${text}`))
