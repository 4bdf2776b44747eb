/*
 * Lets somebody choose format, size and fields, asks the server for the rows, and writes the
 * answer to a file. Submitting the form runs `exportRows`, which builds the request from the
 * list's sorting, search and ticked entries; `save` sends it and passes the result to `write`. The
 * dialog closes once the file has been handed over, and stays open when there is nothing to write
 * or the writing fails.
 */
import { Button, Checkbox, Input } from '@mantine/core'
import { showAlert } from 'client/platform/alerts'
import { useSave } from 'client/platform/save'
import { saveFile } from 'client/platform/saveFile'
import { t, textOf } from 'client/platform/texts'
import type { ExportMethod, OpenList } from 'client/record/list/listSpec'
import { useTicked } from 'client/record/list/selection'
import { Dialog } from 'client/ui/Dialog'
import { SaveButton } from 'client/ui/SaveButton'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { exportRange } from 'model/platform/codes'
import type { ExportResult } from 'model/record/exports'
import { useState } from 'react'
import styles from './ExportDialog.module.css'
import { type ExportFormat, fileWriters } from './writers'

interface ExportDialogProps {
  opened: boolean
  onClose(): void
  /** What prepares the rows. */
  method: ExportMethod
  list: OpenList
}

/**
 * Each value is also the key under which `fileWriters` keeps the writer of that format.
 */
const formats: { value: ExportFormat; label: string }[] = [
  { value: 'csv', label: 'CSV' },
  { value: 'json', label: 'JSON' },
  { value: 'excel', label: 'Excel' },
]

/** "1-500", "501-1000" and so on; the last one may be longer than the list. */
const rangesOf = (total: number) =>
  Array.from({ length: Math.max(1, Math.ceil(total / exportRange)) }, (_, index) => {
    // With 500 to a range and a total of 1200, ceil(1200 / 500) gives three ranges, ending at 500,
    // 1000 and 1500. An empty list still gets one, through Math.max, so the select has something
    // to show.
    const end = (index + 1) * exportRange
    // The end alone stands for the range: the third one has the value "1500" and the label
    // "1001-1500".
    return { value: String(end), label: `${end - exportRange + 1}-${end}` }
  })

/** Writes a part of a list to a file, with the fields that the person wants. */
export const ExportDialog = observer(function ExportDialog({ opened, onClose, method, list }: ExportDialogProps) {
  const { search, sort, total, definitions, fields } = list
  const [format, setFormat] = useState<ExportFormat>('csv')
  // Kept as text, since the values of the choices are texts; it becomes a number in the request.
  const [range, setRange] = useState(String(exportRange))
  // Holds what is unticked, not what is ticked, so all fields are in at first, and one that joins
  // the list later is in as well.
  const [leftOut, setLeftOut] = useState<string[]>([])
  const [keepsSearch, setKeepsSearch] = useState(true)
  const { busy, save } = useSave()
  // Counted anew in each drawing, so the choices follow the total while the dialog is open.
  const ranges = rangesOf(total)
  // Others may have deleted what the chosen range held.
  const limit = ranges.some(({ value }) => value === range) ? range : String(exportRange)
  // Where some are ticked, those go into the file alone.
  const ticked = useTicked(list, opened)

  // Serves both kinds of fields: the list's own go by `field`, the defined ones by `_id`.
  const isWanted = (key: string) => !leftOut.includes(key)
  const fieldBox = (key: string, label: string) => (
    <Checkbox
      key={key}
      value={key}
      label={label}
      checked={isWanted(key)}
      onChange={() => setLeftOut(isWanted(key) ? [...leftOut, key] : leftOut.filter(other => other !== key))}
    />
  )

  function exportRows() {
    const fieldM = fields.map(({ field }) => field).filter(isWanted)
    // At least one of the list's own fields has to stay ticked; defined ones are not counted here.
    if (fieldM.length === 0) return showAlert('danger', t('chooseFieldsToExport'))
    // `searchQuery` and `search` are left out entirely when they don't apply. Ticked entries go as
    // a condition on `_id`, next to the search if that is kept, and `limit` is sent even while its
    // select is hidden.
    const request = {
      fieldM,
      customFields: definitions.flatMap(({ _id }) => (isWanted(_id) ? { _id } : [])),
      limit: Number(limit),
      sort,
      ...(keepsSearch && { searchQuery: search.criteria }),
      ...(ticked.length > 0 && { search: { _id: { $in: ticked } } }),
    }
    // Nothing waits for this promise; what comes next is in `write`. That function belongs to the
    // drawing in which the form was sent, so a format chosen in the meantime does not change the
    // file.
    void save(method, [request], { after: write })
  }

  async function write({ results, allFieldNames, dateFieldNames }: ExportResult) {
    // No rows means no file, and the dialog stays open for another choice.
    if (results.length === 0) return showAlert('warning', t('melumat_yoxdur'))
    // What writes the format may not arrive.
    const file = await fileWriters[format](results, allFieldNames, dateFieldNames).catch(() => undefined)
    // A failed writer has become undefined through the catch above, so it ends in a message and
    // not in an unhandled rejection.
    if (!file) return showAlert('danger', t('error'))
    saveFile(file.name, file.content)
    // Comes last, so that either early return leaves the dialog and its choices in place.
    onClose()
  }

  return (
    <Dialog
      id="exportModal"
      opened={opened}
      onClose={onClose}
      title={t('exportData')}
      size={600}
      foot={
        <>
          <SaveButton type="submit" form="exportForm" busy={busy}>
            {t('export')}
          </SaveButton>
          <Button variant="default" disabled={busy} onClick={onClose}>
            {t('settings.close')}
          </Button>
        </>
      }
    >
      <form
        id="exportForm"
        className={styles.form}
        onSubmit={event => {
          // Without this the browser would submit the form itself and load the page again. The
          // save button stands outside the form and reaches it through its `form` attribute.
          event.preventDefault()
          exportRows()
        }}
      >
        <div className={styles.pair}>
          <SelectField<ExportFormat>
            name="exportType"
            label={t('exportType')}
            choices={formats}
            value={format}
            onChange={setFormat}
          />
          {ticked.length > 0 ? (
            <Input.Wrapper label={t('dataSize')} labelElement="div">
              <p className={styles.ticked}>{t('table.selected', { count: ticked.length })}</p>
            </Input.Wrapper>
          ) : (
            <SelectField name="exportSize" label={t('dataSize')} choices={ranges} value={limit} onChange={setRange} />
          )}
        </div>
        <fieldset>
          <legend className={styles.legend}>{t('exportFields')}</legend>
          <div className={styles.fields}>
            {fields.map(({ field, name }) => fieldBox(field, textOf(name)))}
            {definitions.map(({ _id, name }) => fieldBox(_id, name))}
          </div>
        </fieldset>
        <fieldset>
          <legend className={styles.legend}>{t('searchCriteria')}</legend>
          <Checkbox
            id="saveSearch"
            label={t('keep')}
            checked={keepsSearch}
            onChange={event => setKeepsSearch(event.currentTarget.checked)}
          />
        </fieldset>
      </form>
    </Dialog>
  )
})
