import { method } from 'model/platform/contract'
import { anyText, Id, list, ManyIds, record } from 'model/platform/schema'
import { z } from 'zod'
import { searchOf } from './criteria'
import { SortOrder } from './lists'
import type { RecordKind } from './recordKinds'

const ExportResult = record({
  /** A record each: what stands under the name of a column, readable without the program. */
  results: z.array(z.record(z.string(), z.union([z.string(), z.number(), z.array(z.string())]))),
  allFieldNames: z.array(z.string()),
  /** Columns whose texts are dates, for files that tell the two apart. */
  dateFieldNames: z.array(z.string()),
})
export type ExportResult = z.infer<typeof ExportResult>

const ExportRequest = <Kind extends RecordKind>(kind: Kind) =>
  record({
    /** The keys of the record fields. */
    fieldM: list(anyText()).min(1),
    customFields: list(record({ _id: Id })),
    /** Up to which record of the list; the file begins with the first one of that range. */
    limit: z.number().int().min(1),
    sort: SortOrder,
    searchQuery: searchOf(kind).optional(),
    /** The ticked ones alone. */
    search: record({ _id: record({ $in: ManyIds }) }).optional(),
  })
export type ExportRequest = z.output<ReturnType<typeof ExportRequest<RecordKind>>>

/** The method that prepares a file of such records. */
export const exportOf = <Kind extends RecordKind>(kind: Kind) => method([ExportRequest(kind)], ExportResult)
