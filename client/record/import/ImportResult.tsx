/*
 * Shows the state of an import from its log: a loading view until it has ended, then the errors of
 * the file, the count and the errors of the rows. The test for the end is exported, as the dialog
 * offers its button to confirm by the same rule.
 */
import { t } from 'client/platform/texts'
import { Loading } from 'client/ui/Loading'
import { Properties, Property } from 'client/ui/Properties'
import { importTypes } from 'model/platform/codes'
import type { FieldKey } from 'model/record/fieldKeys'
import type { ImportLogRecord, ImportType } from 'model/record/imports'
import styles from './ImportResult.module.css'
import { fileErrors, importCount, rowErrors } from './importErrors'

interface ImportResultProps {
  /** Nothing while it has not arrived. */
  log: ImportLogRecord | undefined
  type: ImportType
  fields: readonly FieldKey[]
}

/**
 * A negative count with no errors means still running. A count of 0 is an end too, and so is any
 * logged error, whatever the count.
 */
export const isEnded = (log: ImportLogRecord | undefined): log is ImportLogRecord =>
  log !== undefined && (log.importedData >= 0 || (log.errorLogs?.length ?? 0) > 0)

/** How an import goes, and in the end how it went. */
export function ImportResult({ log, type, fields }: ImportResultProps) {
  if (!isEnded(log))
    return (
      <div className={styles.running}>
        <h3 className={styles.title}>{t(type === importTypes.Contact ? 'importingContacts' : 'importingCompanies')}</h3>
        <Loading />
      </div>
    )
  const faults = fileErrors(log)
  const errors = rowErrors(log, fields)
  // With errors of the file and a count of 0, only those errors are shown. If 5 records were
  // imported all the same, the count and the row errors follow them.
  return (
    <>
      {faults.length > 0 && (
        <>
          <h3 className={styles.title}>{t('importError')}</h3>
          <Lines texts={faults} />
        </>
      )}
      {(faults.length === 0 || log.importedData > 0) && (
        <Properties>
          <Property label={t('importedData')}>{importCount(log)}</Property>
          <Property label={t('encounteredErrors')} isLong>
            {errors.length > 0 ? <Lines texts={errors} /> : t('noErrors')}
          </Property>
        </Properties>
      )}
    </>
  )
}

/**
 * The index is the key because the same text may occur twice.
 */
export const Lines = ({ texts }: { texts: string[] }) => (
  <ul className={styles.lines}>
    {texts.map((text, index) => (
      <li key={index}>{text}</li>
    ))}
  </ul>
)
