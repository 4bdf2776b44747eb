import { Currencies } from 'client/platform/collections'
import { t } from 'client/platform/texts'
import { PipelineSelect } from 'client/record/fields/PipelineSelects'
import { PersonSelect } from 'client/record/fields/selects'
import { type DateRange, DateRangeField } from 'client/ui/DateRangeField'
import { dateText } from 'client/ui/dateText'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { dateRangeText, readDate } from 'model/platform/dates'
import { type ReactNode, useState } from 'react'
import styles from './FilterBar.module.css'
import type { FigureFilter } from './filter'

interface FieldProps {
  filter: FigureFilter
  /** Sums are in one currency: there is no way to choose none. */
  needsCurrency?: boolean
}

const fields = {
  pipe: ({ filter }: FieldProps) => (
    <PipelineSelect
      id="pipelines"
      kind="deal"
      label={undefined}
      aria-label={t('addon.qif')}
      title={t('addon.qif')}
      prompt={{ value: '', label: t('qif_sec') }}
      value={filter.pipe}
      onChange={pipe => filter.change({ pipe: pipe || undefined })}
    />
  ),
  user: ({ filter }: FieldProps) => (
    <PersonSelect
      id="users"
      label={undefined}
      aria-label={t('addon.cavabdeh')}
      title={t('addon.cavabdeh')}
      disabled={!filter.mayChoosePerson}
      prompt={{ value: '', label: t('statistics.choose_user') }}
      value={filter.user}
      onChange={user => filter.change({ user: user || undefined })}
    />
  ),
  currency: CurrencyFilter,
  period: PeriodFilter,
}

interface FilterBarProps extends FieldProps {
  /** In this order, after what the page brings itself. */
  shows: readonly (keyof typeof fields)[]
  children?: ReactNode
}

/** Chooses what a page counts. */
export const FilterBar = observer(function FilterBar({ shows, children, ...field }: FilterBarProps) {
  return (
    <div className={styles.bar}>
      {children}
      {shows.map(name => {
        const Field = fields[name]
        return <Field key={name} {...field} />
      })}
    </div>
  )
})

function CurrencyFilter({ filter, needsCurrency }: FieldProps) {
  return (
    <SelectField
      id="currencies"
      className={styles.currency}
      aria-label={t('statistics.currency')}
      title={t('statistics.currency')}
      prompt={needsCurrency ? undefined : { value: '', label: t('statistics.choose_currency') }}
      choices={Currencies.find({}, { sort: { name: 1 } }).map(({ _id, name }) => ({ value: _id, label: name }))}
      value={filter.currency}
      onChange={curr => filter.change({ curr })}
    />
  )
}

/** Whole periods go into the address; while one is typed, the last one holds. */
function PeriodFilter({ filter }: FieldProps) {
  const { period, change } = filter
  const chosen = dateRangeText(period)
  const [typed, setTyped] = useState<{ days: DateRange; over: string }>()
  const days: DateRange = typed?.over === chosen ? typed.days : [dateText(period.start), dateText(period.end)]
  return (
    <fieldset
      aria-label={t('addon.vaxt_interval')}
      title={t('addon.vaxt_interval')}
      onBlur={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget)) setTyped(undefined)
      }}
    >
      <DateRangeField
        id="search-daterange"
        value={days}
        onChange={days => {
          const [start, end] = days.map(day => readDate(day.trim()))
          const next = start && end && start <= end ? dateRangeText({ start, end }) : chosen
          setTyped({ days, over: next })
          if (next !== chosen) change({ dateInterval: next })
        }}
      />
    </fieldset>
  )
}
