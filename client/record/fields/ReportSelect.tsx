/*
 * Lets a person pick several reports and keeps two sorts of chosen ids apart: those that can be
 * shown as choices, and those that cannot. Only the first sort reaches the field; the second is
 * put back in front of whatever the field reports on a change.
 */
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { SeveralField, type SeveralFieldProps } from 'client/ui/SeveralField'
import { useGoneChoices } from 'client/ui/useGoneChoices'
import { observer } from 'mobx-react-lite'
import type { MoneyKind } from 'model/finance/money'
import { aboutReport } from './choices'
import styles from './ReportSelect.module.css'

interface ReportSelectProps extends Omit<SeveralFieldProps, 'choices'> {
  of: MoneyKind
}

/**
 * Any number of expense reports. Those that the person does not see stay chosen; one that was deleted waits to be taken
 * out.
 */
export const ReportSelect = observer(function ReportSelect({ of, value, onChange, ...field }: ReportSelectProps) {
  const { docs, ready } = useSubscription('all.reports.for.select')
  useSubscription('thisComaniesResponsibleUsers')
  const reports = docs.map(({ _id, title }) => ({ value: _id, label: title }))
  // A choice from useGoneChoices may have no document here. The empty object keeps aboutReport
  // from destructuring undefined.
  const aboutOf = (id: string) => aboutReport(docs.find(({ _id }) => _id === id) ?? {})
  const gone = useGoneChoices(value, reports)
  const choices = [...reports, ...gone]
  const isListed = (id: string) => choices.some(choice => choice.value === id)
  // With a value of a, b, c where b is not listed, the field shows a and c. When c is taken out
  // there, onChange gets b, a: the hidden id survives but moves to the front.
  const listed = value.filter(isListed)
  return (
    <SeveralField
      id="reports_select"
      name="report"
      label={t('expense.report')}
      placeholder={listed.length > 0 ? undefined : t('chooseOne')}
      nothingFoundMessage={t('report.noneFound')}
      {...field}
      classNames={{ input: of === 'expense' ? 'reports_select_init' : 'reports_select_init_income' }}
      disabled={field.disabled || !ready}
      error={field.error || (gone.length > 0 && t('choiceIsGone'))}
      choices={choices}
      renderOption={({ option }) => (
        <div>
          {option.label}
          <small className={styles.about}>{aboutOf(option.value)}</small>
        </div>
      )}
      value={listed}
      onChange={chosen => onChange([...value.filter(id => !isListed(id)), ...chosen])}
    />
  )
})
