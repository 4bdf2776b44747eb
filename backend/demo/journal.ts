/*
 * Tells a year of activity out of records that already lie in the store, so the demo's contacts,
 * deals, tasks and notes have to be written before it runs. The first pass over the records fills
 * a map of names, which later steps read to name an entry's object or its owner; that is why tasks
 * and notes come after it. Stage changes follow from the dates kept on deals and projects, and a
 * handful of entries for today are made up at the end. Everything goes through one inner function
 * that numbers the entries and drops those dated ahead of now. The result is sorted oldest first.
 */
import { Notes } from 'backend/activity/kinds'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import { Expenses, Incomes, Reports } from 'backend/finance/kinds'
import type { Kind } from 'backend/platform/kinds'
import type { Store } from 'backend/platform/store'
import { Products } from 'backend/products/kinds'
import { Projects } from 'backend/projects/kinds'
import { Tasks } from 'backend/tasks/kinds'
import type { Document } from 'live/selector'
import type { JournalEntry, JournalType } from 'model/activity/journal'
import { type Owned, ownersOf } from 'model/activity/notes'
import type { StagePeriod } from 'model/deals/pipelines'
import type { JournalAction } from 'model/platform/codes'
import { startOfDay } from 'model/platform/dates'
import { nameOf, recordKinds } from 'model/record/recordKinds'
import { chanceOf } from './chance'
import { demoTenant } from './people'
import { pipelines, planningPipelines } from './settings'

/**
 * The fields of several kinds of record in one shape: who made a record stands in author, userId
 * or user_id, depending on its kind. The records are cast to it, so the compiler does not check
 * that a field is there.
 */
interface Made extends Document, Owned {
  createdAt: Date
  author?: string
  userId?: string
  user_id?: string
  responsibleUser?: string
  groupId?: string
}

/** Every so many notes: people write more of them than anybody wants to read about. */
const eachNote = 4

/** The year that lies behind the company, as its records tell it, and what happened today. */
export function foundJournal(store: Store): JournalEntry[] {
  const chance = chanceOf('journal')
  const entries: JournalEntry[] = []
  const all = <Doc extends Document>(kind: Kind<Doc>) => store.table(kind, demoTenant).find()
  const names = new Map<string, string>()

  function tell(
    object_type: JournalType,
    action: JournalAction,
    createdAt: Date,
    action_user: string | undefined,
    more: Partial<JournalEntry>,
  ) {
    // Dates derived from deadlines or stages may lie ahead; such an entry is left out before it
    // takes a number, so the ids stay without gaps.
    if (createdAt.getTime() > Date.now()) return
    // What is passed in more comes last and wins over the fields before it.
    entries.push({ _id: `demoEntry${entries.length + 1}`, action_user, action, object_type, createdAt, ...more })
  }
  const about = ({ _id, groupId }: Made) => ({
    action_object: _id,
    action_object_name: names.get(_id),
    groupId,
  })
  // Takes the first owner alone. Without one it gives an empty object, so spreading it adds
  // nothing.
  const ofOwner = (record: Made) => {
    const [owner] = ownersOf(record)
    if (!owner) return {}
    const { kind, id } = owner
    return { place: recordKinds[kind].filterType, main_object: id, action_object_author: names.get(id) }
  }

  const made = [
    ['contact', 'contact', Contacts],
    ['company', 'company', ClientCompanies],
    ['lead', 'deal', Deals],
    ['project', 'project', Projects],
    ['product', 'product', Products],
    ['expense', 'expense', Expenses],
    ['income', 'income', Incomes],
    ['report', 'report', Reports],
  ] as const
  for (const [type, kind, table] of made)
    for (const record of all<Made>(table as Kind<never>)) {
      // The name has to be set before about runs on the next line, which reads it from the map.
      names.set(record._id, nameOf(kind, record))
      tell(type, 'add', record.createdAt, record.author ?? record.userId, about(record))
    }

  const stages = new Map(
    [...pipelines, ...planningPipelines].flatMap(({ lines }) => lines.map(line => [line._id, line.name])),
  )
  const tellStages = (
    type: 'lead' | 'project',
    record: Made & { lineDates: StagePeriod[]; status?: boolean | null; endDay?: Date | null },
  ) => {
    const { responsibleUser, lineDates, status, endDay } = record
    // The first period is where the record began, and its 'add' entry tells that already. Three
    // periods thus give two changes: first to second, second to third.
    for (const [index, { line_id, sDate }] of lineDates.entries())
      if (index > 0)
        tell(type, 'change_stage', sDate, responsibleUser, {
          ...about(record),
          last_line: stages.get(lineDates[index - 1]!.line_id),
          new_line: stages.get(line_id),
        })
    // The action is put together from the type: a project with an end day gives project_comp when
    // its status is true, and project_fail when it is false or missing.
    if (endDay) tell(type, status ? `${type}_comp` : `${type}_fail`, endDay, responsibleUser, about(record))
  }
  for (const deal of all(Deals)) tellStages('lead', deal as Made & typeof deal)
  for (const project of all(Projects)) tellStages('project', project as Made & typeof project)

  for (const task of all(Tasks)) {
    // Tasks are not in the map of names, so about leaves the name undefined and the mission has to
    // be spread after it.
    const told = { ...about(task as Made), action_object_name: task.mission, ...ofOwner(task) }
    tell('task', 'add', task.createdAt, task.author, told)
    // The moment is drawn between creation and deadline; if it lies ahead of now, tell drops it
    // and the task keeps its 'add' entry alone.
    if (task.done) tell('task', 'done_task', chance.moment(task.createdAt, task.deadline), task.responsibleUser, told)
  }
  for (const [index, note] of all(Notes).entries())
    if (index % eachNote === 0) {
      // A note has no name of its own, so its owner's name moves from the author field to the
      // object's name.
      const { action_object_author: action_object_name, ...owner } = ofOwner(note)
      tell('note', 'add', note.createdAt, note.user_id, { action_object: note._id, action_object_name, ...owner })
    }

  const contacts = all(Contacts) as Made[]
  const companies = all(ClientCompanies) as Made[]
  const gone = ['Test Testov', 'Rəşad Quliyev (köhnə)', 'Sınaq'].map(contactname => ({ contactname }))
  // The dates here merely fill the third place of tell's parameters; the loop below skips them and
  // sets its own.
  const today: Parameters<typeof tell>[] = [
    ['contact', 'edit', new Date(), 'demoUserseller', about(chance.oneOf(contacts))],
    ['company', 'subscribe', new Date(), 'demoUsermurad', about(chance.oneOf(companies))],
    ['contact', 'bulk_del', new Date(), 'demoUsermanager', { action_object_names: gone }],
    ['contact', 'import', new Date(), 'demoUserdemo', { count: 214 }],
    ['company', 'edit', new Date(), 'demoUsermanager', about(chance.oneOf(companies))],
    ['contact_source', 'add', new Date(), 'demoUserdemo', { action_object_name: 'Sərgi 2026' }],
    ['company', 'export', new Date(), 'demoUsermanager', { count: 118 }],
  ]
  // Right after midnight the day is short.
  const begun = startOfDay(Date.now()).getTime()
  // Seven entries need eight steps to fit since midnight. At 00:40 a step is 5 minutes and the
  // oldest entry falls 31 minutes back, at 00:09; from 03:04 on the full 23 minutes apply.
  const step = Math.min(23 * 60_000, (Date.now() - begun) / (today.length + 1))
  for (const [index, [type, action, , user, more]] of today.entries())
    tell(type, action, new Date(Date.now() - (index + 0.2) * step), user, more)
  return entries.sort((a, b) => a.createdAt.getTime() - b.createdAt.getTime())
}
