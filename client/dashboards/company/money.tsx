import { centsText, numberText } from 'client/platform/numbers'
import { canSee } from 'client/platform/rights'
import { reasonOf } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { currencyName } from 'client/record/names'
import { pipelineName } from 'client/record/pipelines'
import { ColumnChart } from 'client/ui/Chart'
import { EmptyState } from 'client/ui/EmptyState'
import { observer } from 'mobx-react-lite'
import { sumOf } from 'model/platform/prices'
import { Link } from 'react-router'
import styles from './money.module.css'
import { isBusy, Part, type PartOfPage, queryOf, statisticsOf, useSums } from './Part'

/** Incomes beside expenses: of projects that came from deals, or all others. */
export const Money = observer(function Money({ filter, isOfDeals = false }: PartOfPage & { isOfDeals?: boolean }) {
  const { pipe, ...chosen } = queryOf(filter)
  const query = { ...chosen, ...(isOfDeals && { pipe }) }
  const asked = { ...query, lead: isOfDeals, status: 'all' } as const
  const incomes = useSums('income_statistics', asked)
  const expenses = useSums('expense_statistics', asked)
  const owed = useSums(isOfDeals && canSee('deals', 'debt') ? 'debt' : false, query)
  const error = incomes.error ?? expenses.error
  const earned = incomes.answer?.amount ?? 0
  const spent = expenses.answer?.amount ?? 0
  const isKnown = !!incomes.answer && !!expenses.answer
  const isEmpty = isKnown && incomes.answer!.count + expenses.answer!.count === 0
  const currency = currencyName(filter.currency)
  const title = t(isOfDeals ? 'expIncOfLeads' : 'expIncWithoutLeads')
  const linkTo = (path: number) =>
    statisticsOf('inc/exp', 'inc-exp', filter, { lead: isOfDeals, pipe: query.pipe || undefined, path })
  const sides = [
    { name: t('_income'), colour: 'var(--color-series-1)', count: incomes.answer?.count, value: earned },
    { name: t('_expense'), colour: 'var(--color-series-2)', count: expenses.answer?.count, value: spent },
  ]
  return (
    <Part
      title={title}
      detail={isOfDeals && (pipelineName('deal', pipe) || t('all_pipelines'))}
      to={linkTo(2)}
      width={isOfDeals ? 'narrow' : 'wide'}
      isBusy={isBusy(incomes, expenses)}
    >
      {error && reasonOf(error)}
      {isKnown && (
        <div className={styles.halves}>
          <dl className={`stat-list ${styles.figures}`}>
            {[
              ...sides.map(({ name, count, value }) => ({ name, count, value })),
              { name: t('profit'), count: undefined, value: sumOf([earned, -spent]) },
              ...(owed.answer ? [{ name: t('debt'), count: undefined, value: owed.answer.amount ?? 0 }] : []),
            ].map(({ name, count, value }, index) => {
              const text = [name, count !== undefined && numberText(count)].filter(Boolean).join(' ')
              // What is owed stands in no statistics.
              const to = index < 3 && linkTo(index)
              return (
                <div key={name}>
                  <dt>{to ? <Link to={to}>{text}</Link> : text}</dt>
                  <dd>
                    {centsText(value)} <small>{currency}</small>
                  </dd>
                </div>
              )
            })}
          </dl>
          {isEmpty ? (
            <EmptyState text={t('yeterince_melumat_yoxdur')} />
          ) : (
            <ColumnChart
              label={`${title}: ${sides.map(({ name, value }) => `${name} ${centsText(value)} ${currency}`).join(', ')}`}
              columns={sides}
              amountText={numberText}
            />
          )}
        </div>
      )}
    </Part>
  )
})
