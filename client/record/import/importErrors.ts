/*
 * Turns the log of an import into text for people: a count, the reasons a file failed and the
 * reasons single rows did. A trial import puts the file sentences before those of the rows and
 * shows them as one list. Missing parts of a log count as zero or as an empty list, so a log
 * without errors gives no sentences.
 */
import { numberText } from 'client/platform/numbers'
import { hasText, t, textOf } from 'client/platform/texts'
import type { FieldKey } from 'model/record/fieldKeys'
import type { ImportLogRecord } from 'model/record/imports'

/** "497 of 500" */
export const importCount = ({ importedData = 0, allData = 0 }: Partial<ImportLogRecord>): string =>
  t('ofDataContacts', { imported: numberText(importedData), all: numberText(allData) })

/** Why a file could not be read, a sentence each. */
export const fileErrors = ({ errorLogs = [] }: Pick<ImportLogRecord, 'errorLogs'>): string[] =>
  errorLogs.map(({ text = '' }) => {
    const [, number] = /Number of columns is inconsistent.*line (\d+)/.exec(text) ?? []
    return number ? t('importInconsistentColumns', { number }) : text
  })

/** Why rows were refused and what others had to do without, with their lines in the file. */
export const rowErrors = (
  { invalidDataLogs = [] }: Pick<ImportLogRecord, 'invalidDataLogs'>,
  fields: readonly FieldKey[],
): string[] =>
  invalidDataLogs.flatMap(({ text = '[]', dataLine = '' }) =>
    (JSON.parse(text) as { type: string; name: string; value?: string; max?: number }[]).map(
      ({ type, name, value, max }) => {
        // A name that is not among the fields is shown itself, so the sentence still says what it
        // is about.
        const label = textOf(fields.find(({ field }) => field === name)?.name ?? name)
        const key = `validationErrors.${type}`
        // A type without a text of its own gets the general sentence instead of a bare key.
        const why = textOf(hasText(key) ? key : 'validationErrors.expectedType', {
          name: label,
          value,
          count: max,
        })
        // Digits alone, as in "12", take the singular; "3, 7" does not match and takes the plural.
        return `${why} (${t(/^\d+$/.test(dataLine) ? 'atLine' : 'atLines', dataLine)})`
      },
    ),
  )
