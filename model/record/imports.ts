import { importTypes } from 'model/platform/codes'
import { CreatedAt, GroupId, Id, list, OwnId, optionalText, record, text } from 'model/platform/schema'
import { z } from 'zod'
import { fileDates } from './fileDates'

export const ImportType = z.enum(importTypes)
export type ImportType = z.infer<typeof ImportType>

/** A column of an uploaded file. */
export const ImportColumn = record({
  name: z.string(),
  /** What stands in it first. */
  value: z.string(),
})
export type ImportColumn = z.infer<typeof ImportColumn>

/** Which field a column of the file goes to. */
export const ImportMapping = record({
  importFieldName: text(),
  /** A record field, or the id of a custom field. */
  mapFieldName: text(),
  isDate: z.boolean().optional(),
  customField: z.boolean().optional(),
  /** The kind of phone, e-mail address or profile. */
  type: optionalText(),
})
export type ImportMapping = z.infer<typeof ImportMapping>

/** As many columns as a file may have. */
const mostMappings = 500

export const ImportRequest = record({
  fileId: Id,
  type: ImportType,
  mappings: list(ImportMapping, { max: mostMappings }).refine(
    mappings => new Set(mappings.map(({ importFieldName }) => importFieldName)).size === mappings.length,
    {
      message: 'A column goes to one field only',
    },
  ),
  /** How the file writes dates. */
  dateFormat: text({ max: 50 }).refine(format => fileDates(format) !== undefined),
  /** Who looks after the new records, and who may see them. */
  responsibleUser: Id,
  groupId: GroupId,
})
export type ImportRequest = z.infer<typeof ImportRequest>

const place = { text: optionalText(), file: optionalText(), line: optionalText() }

export const ImportLogRecord = record({
  _id: OwnId,
  userId: Id,
  fileId: Id,
  /** Rows taken, of all rows; below 0 until the last one was read. */
  importedData: z.number().default(-1),
  allData: z.number().default(0),
  /** Why the file could not be read. */
  errorLogs: z.array(record(place)).optional(),
  /** Refused rows: `text` is a list of field errors as JSON, `dataLine` the line in the file. */
  invalidDataLogs: z.array(record({ ...place, dataLine: optionalText() })).optional(),
  createdAt: CreatedAt,
})
export type ImportLogRecord = z.infer<typeof ImportLogRecord>
