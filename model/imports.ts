import { z } from 'zod'
import { CreatedAt, Id, OwnId, optionalText, record, text } from './schema'

/** Which field a column of the file goes to. */
export const ImportMapping = record({
  importFieldName: text(),
  /** A record field, or the id of a custom field. */
  mapFieldName: text(),
  isDate: z.boolean().optional(),
  customField: z.boolean().optional(),
  type: optionalText(),
})
export type ImportMapping = z.infer<typeof ImportMapping>

const place = { text: optionalText(), file: optionalText(), line: optionalText() }

export const ImportLogRecord = record({
  _id: OwnId,
  userId: Id,
  fileId: Id,
  /** Rows taken, of all rows. */
  importedData: z.number().default(0),
  allData: z.number().default(0),
  /** What was wrong with the file, and with single rows. */
  errorLogs: z.array(record(place)).optional(),
  invalidDataLogs: z.array(record({ ...place, dataLine: optionalText() })).optional(),
  createdAt: CreatedAt,
})
export type ImportLogRecord = z.infer<typeof ImportLogRecord>
