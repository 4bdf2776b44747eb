/*
 * Lays out the fields of an expense report, for a new one and for one being edited alike. What is
 * typed lives in the form object from useReportForm; the components here read from it and write
 * back through its field props. Apart from the title, a field is drawn only if the form's shows
 * allows it. The advances are a list of rows, each with an amount and a currency.
 */
import { Input } from '@mantine/core'
import { t } from 'client/platform/texts'
import { Form } from 'client/record/add/Form'
import { markedField } from 'client/record/add/useRecordForm'
import { currencies } from 'client/record/fields/choices'
import { GroupSelect, PersonSelect } from 'client/record/fields/selects'
import { TagInput } from 'client/record/fields/TagInput'
import { currencyName, ownCurrency } from 'client/record/names'
import { AddRowButton } from 'client/ui/AddRowButton'
import { AmountField } from 'client/ui/AmountField'
import columns from 'client/ui/columns.module.css'
import { DateField } from 'client/ui/DateField'
import { FieldGrid, WideField } from 'client/ui/FieldGrid'
import { LimitedText } from 'client/ui/LimitedText'
import { Panel } from 'client/ui/Panel'
import { SelectField } from 'client/ui/SelectField'
import { useRows } from 'client/ui/useRows'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { DescriptionField } from './DescriptionField'
import styles from './ReportForm.module.css'
import { type AdvanceRow, newAdvance, type OpenReportForm } from './useReportForm'

/** The fields of an expense report. */
export const ReportForm = observer(function ReportForm({ form, id }: { form: OpenReportForm; id: string }) {
  // True for each field of a new report; for one that exists it depends on what the person may
  // see. The title is drawn without asking.
  const { shows } = form
  // Binds the form, so that a field needs only its name, and the type refuses a name that the form
  // does not hold. Advances takes form.field instead and is given its rows separately.
  const field = (name: keyof OpenReportForm['typed']) => markedField(form, name)
  return (
    <Form form={form} id={id} className={columns.columns}>
      <Panel title={t('product.esas_melumat')}>
        <FieldGrid>
          <WideField>
            <LimitedText
              id="title"
              name="title"
              label={t('report.title')}
              placeholder={t('report.title')}
              required
              maxLength={50}
              autoComplete="off"
              spellCheck={false}
              {...field('title')}
            />
          </WideField>
          {shows('advances') && (
            <WideField>
              <Advances {...form.field('advances')} value={form.typed.advances} />
            </WideField>
          )}
          {shows('startDate') && (
            <DateField id="startDate" name="startDate" label={t('report.startDate')} {...field('startDate')} />
          )}
          {shows('endDate') && (
            <DateField id="endDate" name="endDate" label={t('report.endDate')} {...field('endDate')} />
          )}
        </FieldGrid>
      </Panel>
      <Panel title={t('product.elave_melumat')}>
        <FieldGrid isSingle>
          {shows('responsibleUser') && (
            <PersonSelect
              id="responsibleUser"
              name="responsibleUser"
              label={t('expense.responsibleUser')}
              {...field('responsibleUser')}
            />
          )}
          {shows('tags') && <TagInput id="tags" {...field('tags')} />}
          {shows('groupId') && <GroupSelect id="groupId" name="groupId" {...field('groupId')} />}
          {shows('description') && <DescriptionField {...field('description')} />}
        </FieldGrid>
      </Panel>
    </Form>
  )
})

/**
 * Advances keeps no copy of the rows: they come in as value and go out through onChange, so the
 * form stays their one owner.
 */
interface AdvancesProps {
  /**
   * The id of a row is its React key, the id of its amount field and the value of the advanceid
   * and currencyid attributes, so it must be unique in the list and stay the same between renders.
   */
  value: AdvanceRow[]
  /**
   * Takes the whole list, not the one row that changed.
   */
  onChange(rows: AdvanceRow[]): void
  error?: ReactNode
}

/** Money that somebody got in advance, in any number of currencies. An empty amount is none. */
const Advances = observer(function Advances({ value: rows, onChange, error }: AdvancesProps) {
  // change takes a complete row, hence the spreads below: typing 7 in a row with value '5' and
  // currency '' gives the same id, value '7' and currency ''. Leaving out the spread would lose
  // the id. A row that isNew takes the focus.
  const { lines, add } = useRows(rows, onChange)
  // The label belongs to the amount of the first row; with no rows it points nowhere. A row with
  // an empty currency shows the company's own in the select, but the row itself stays empty until
  // somebody chooses, and useReportForm fills the currency in when it sends.
  return (
    <>
      <Input.Wrapper label={t('report.advance')} labelProps={{ htmlFor: rows[0]?.id }} error={error}>
        <div className={styles.advances}>
          {lines.map(({ row, isNew, change }) => (
            <div key={row.id} className={styles.advance}>
              <AmountField
                id={row.id}
                {...{ advanceid: row.id }}
                aria-label={t('report.advance')}
                autoFocus={isNew}
                hasCents
                value={row.value}
                onChange={value => change({ ...row, value })}
              />
              <SelectField
                {...{ currencyid: row.id }}
                aria-label={t('expense.currency')}
                choices={currencies()}
                nameOfMissing={currencyName(row.currency)}
                value={row.currency || ownCurrency()}
                onChange={currency => change({ ...row, currency })}
              />
            </div>
          ))}
        </div>
      </Input.Wrapper>
      <AddRowButton id="addAnotherAdvance" what={t('report.advance')} onClick={() => add(newAdvance())} />
    </>
  )
})
