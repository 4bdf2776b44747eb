/*
 * Draws the controls that narrow a page of figures. The page names the controls it wants, and each
 * is looked up in one table and handed the same `filter`. A control shows what the filter says and
 * writes a choice back through `filter.change`, which replaces the address, so the choice returns
 * from there on the next drawing. Only the period keeps state of its own, for days that are still
 * being typed.
 */
import { t } from 'client/platform/texts'
import { currencies } from 'client/record/fields/choices'
import { PipelineSelect } from 'client/record/fields/PipelineSelects'
import { PersonSelect } from 'client/record/fields/selects'
import { type DateRange, DateRangeField } from 'client/ui/DateRangeField'
import { dateText, isWrongDate, tidyDate } from 'client/ui/dateText'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { dateRangeText, readPeriod } from 'model/platform/dates'
import { type ReactNode, useState } from 'react'
import styles from './FilterBar.module.css'
import type { FigureFilter } from './filter'

interface FieldProps {
  filter: FigureFilter
  /** By this, outside scripts and styles know it. */
  id?: string
  /** Sums are in one currency: there is no way to choose none. */
  needsCurrency?: boolean
}

/**
 * The keys are the names that pages list in `shows` and `first`. `CurrencyFilter` and
 * `PeriodFilter` stand further down and can be used here because function declarations are
 * hoisted; as `const` they would not exist yet.
 */
const fields = {
  pipe: ({ filter, id = 'pipelines' }: FieldProps) => (
    <PipelineSelect
      id={id}
      kind="deal"
      label={undefined}
      aria-label={t('addon.qif')}
      title={t('addon.qif')}
      prompt={{ value: '', label: t('statistics.choose_pipeline') }}
      value={filter.pipe}
      onChange={pipe => filter.change({ pipe: pipe || undefined })}
    />
  ),
  // Also drops `main`: without `user`, an address with `main=true` means the current user, so
  // choosing everybody would lead straight back to one's own figures.
  user: ({ filter, id = 'users' }: FieldProps) => (
    <PersonSelect
      id={id}
      label={undefined}
      aria-label={t('addon.cavabdeh')}
      title={t('addon.cavabdeh')}
      disabled={!filter.mayChoosePerson}
      prompt={{ value: '', label: t('statistics.choose_user') }}
      value={filter.user}
      onChange={user => filter.change({ user: user || undefined, main: undefined })}
    />
  ),
  currency: observer(CurrencyFilter),
  period: PeriodFilter,
}

type FieldName = keyof typeof fields

interface FilterBarProps extends Omit<FieldProps, 'id'> {
  /** They stand in this order, after what the page brings itself. */
  shows: readonly FieldName[]
  /** Stand before that. */
  first?: readonly FieldName[]
  /** Names of their elements, where a page has others than most. */
  ids?: Partial<Record<FieldName, string>>
  children?: ReactNode
}

/** Chooses what a page counts. */
export const FilterBar = observer(function FilterBar(props: FilterBarProps) {
  const { shows, first = [], ids, children, ...field } = props
  // Where `ids` has no entry the id is undefined, and the default in the control's own parameters
  // applies.
  const draw = (name: FieldName) => {
    const Field = fields[name]
    return <Field key={name} id={ids?.[name]} {...field} />
  }
  return (
    <div className={styles.bar}>
      {first.map(draw)}
      {children}
      {shows.map(draw)}
    </div>
  )
})

/**
 * Passes the empty text on as it is, unlike the pipeline and the person. Were `curr` taken out of
 * the address, the filter would fall back to its first currency, and "all currencies" could not be
 * chosen.
 */
function CurrencyFilter({ filter, id = 'currencies', needsCurrency }: FieldProps) {
  return (
    <SelectField
      id={id}
      className={filter.currency && styles.currency}
      aria-label={t('statistics.currency')}
      title={t('statistics.currency')}
      prompt={needsCurrency ? undefined : { value: '', label: t('statistics.choose_currency') }}
      choices={currencies()}
      value={filter.currency}
      onChange={curr => filter.change({ curr })}
    />
  )
}

/** Whole periods go into the address; while one is typed, the last one holds. */
function PeriodFilter({ filter, id = 'search-daterange' }: FieldProps) {
  const { period: last, change } = filter
  const chosen = dateRangeText(last)
  // Typed days count only while `over` equals the period in the address. When that changes by
  // another way, such as Back, they no longer match and the field shows the new period.
  const [typed, setTyped] = useState<{ days: DateRange; over: string }>()
  const days: DateRange = typed?.over === chosen ? typed.days : [dateText(last.start), dateText(last.end)]
  return (
    <fieldset
      aria-label={t('addon.vaxt_interval')}
      title={t('addon.vaxt_interval')}
      onBlur={({ currentTarget, relatedTarget }) => {
        // Focus that moves between elements of the fieldset has not left it, so the typed days
        // stay.
        if (currentTarget.contains(relatedTarget)) return
        // The field says what is wrong with it.
        if (!typed?.days.map(tidyDate).some(isWrongDate)) setTyped(undefined)
      }}
    >
      <DateRangeField
        id={id}
        value={days}
        onChange={days => {
          // Days that make no period yet keep `next` at `chosen`: they are remembered, but the
          // address stays. Once they can be read, `over` already holds the new text, so they still
          // match after the address has changed.
          const period = readPeriod(days)
          const next = period ? dateRangeText(period) : chosen
          setTyped({ days, over: next })
          if (next !== chosen) change({ dateInterval: next })
        }}
      />
    </fieldset>
  )
}
