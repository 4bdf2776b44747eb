/*
 * Turns a part of a record list into rows of readable cells for a file. `exportOf` checks the
 * right to export, gets the rows from `pageOf`, and keeps the fields that were both asked for and
 * visible; `readable` then makes the text of each cell. Names and cells are matched by position
 * alone: the built-in fields first, the company's own after them. Any change to that order has to
 * be made in both places.
 */
import type { Me } from 'backend/platform/me'
import { textIn } from 'backend/platform/texts'
import type { Document } from 'live/selector'
import { visibleColumns } from 'model/accounts/rights'
import { exportDateFormat, exportRange } from 'model/platform/codes'
import { showDate } from 'model/platform/dates'
import type { ExportRequest, ExportResult } from 'model/record/exports'
import type { FieldKey } from 'model/record/fieldKeys'
import { type RecordKind, recordKinds, typeOf } from 'model/record/recordKinds'
import { numbered } from './csv'
import { happened } from './happened'
import { pageOf, type RecordList } from './lists'
import { ownFieldsOf } from './ownFields'

type Say = ReturnType<typeof textIn>
type Cell = ExportResult['results'][number][string]

/**
 * One range of a list, or the ticked rows wherever they stand, with the fields that were asked for and that the person
 * may see.
 */
export function exportOf<Name extends RecordKind, Row extends Document & { custom?: Record<string, string> }>(
  me: Me,
  list: RecordList<Name, Row>,
  fieldKeys: FieldKey[],
  { fieldM, customFields, limit, sort, searchQuery, search }: ExportRequest,
): ExportResult {
  const { module } = recordKinds[list.kind]
  me.needs(module, 'export')
  // `limit` is the end of the range, not its length. If a range had 500 rows, a limit of 1000
  // would skip the first 500. Ticked rows are read from the start, or they would be skipped as
  // well.
  const offset = search ? 0 : Math.max(0, limit - exportRange)
  const rows = pageOf(me, list, exportRange, offset, sort, searchQuery, search && new Set(search._id.$in))

  const say = textIn(me.user.profile.language)
  // A field that was asked for but may not be seen is left out without an error.
  const fields = visibleColumns(me.rights, module, fieldKeys).filter(({ field }) => fieldM.includes(field))
  const ownFields = ownFieldsOf(me, list.kind).filter(({ _id }) => customFields.some(asked => asked._id === _id))
  // The names become the keys of each row, where two alike would overwrite one another. Built-in
  // and own fields are therefore numbered together.
  const allFieldNames = numbered([...fields.map(({ name }) => say(name)), ...ownFields.map(({ name }) => name)])
  // The index fits `allFieldNames` because the built-in fields stand first there. A date field
  // that is empty in all rows is not listed.
  const dateFieldNames = fields.flatMap(({ field }, index) =>
    rows.some(row => row[field as keyof Row] instanceof Date) ? allFieldNames[index]! : [],
  )
  const results = rows.map(row => {
    const cells = [
      ...fields.map(({ field }) => readable(field, row[field as keyof Row], say)),
      ...ownFields.map(({ _id }) => row.custom?.[_id] ?? ''),
    ]
    return Object.fromEntries(allFieldNames.map((name, index) => [name, cells[index]!]))
  })
  // An empty export leaves no trace in the journal.
  if (results.length > 0) happened(me, { type: typeOf(list.kind), action: 'export', count: results.length })
  return { results, allFieldNames, dateFieldNames }
}

const statusTexts: Record<string, string> = { true: 'lead.status_ugurlu', false: 'lead.status_ugursuz' }

/** What a list's row holds, as somebody reads it who has only the file. */
function readable(field: string, value: unknown, say: Say): Cell {
  // Has to come before the next line: a status of null means an open record and has a text, while
  // null in other fields gives an empty cell.
  if (field === 'status' && value === null) return say('lead.status_aciq')
  if (value === undefined || value === null) return ''
  // A birthday is written without a time, other dates in the format for exports.
  if (value instanceof Date) return showDate(value, field === 'birthday' ? 'YYYY-MM-DD' : exportDateFormat)
  // A text has a `link`, too: a function from the first days of the web.
  if (Array.isArray(value))
    return value.map(entry => (typeof entry === 'string' ? entry : (entry.number ?? entry.value ?? entry.link)))
  if (field === 'status') return say(statusTexts[String(value)] ?? '')
  if (field === 'gender') return value === 'none' ? '' : say(`accounts.${value}`)
  // Only `none` has a text of its own; another group falls through and is given as it stands in
  // the row.
  if (field === 'groupId' && value === 'none') return say('company.herkes')
  // Numbers stay numbers, so that the file can hold them as such.
  return typeof value === 'number' ? value : String(value)
}
