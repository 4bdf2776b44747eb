import { method, publication } from 'model/platform/contract'
import { Id } from 'model/platform/schema'
import { z } from 'zod'
import { ImportColumn, ImportLogRecord, ImportRequest, ImportType } from './imports'

export const importMethods = {
  /** The columns of a file that the person has uploaded. */
  parseImportData: method([Id, ImportType], z.array(ImportColumn)),
  /** How many rows would arrive, what would not, or not whole, and how many entries would be made for each field. */
  checkImport: method(
    [ImportRequest],
    ImportLogRecord.pick({ importedData: true, allData: true, errorLogs: true, invalidDataLogs: true })
      .extend({ added: z.record(z.string(), z.number()) })
      .partial(),
  ),
  /** Begins, and gives the id of the log that tells how it goes. */
  importData: method([ImportRequest], Id),
  /** A file that is being imported stays until it is read. */
  removeImportFile: method([Id], z.void()),
}

export const importPublications = {
  importLogById: publication([Id], { importLogs: ImportLogRecord }),
}
