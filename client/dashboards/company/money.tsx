/*
 * Sets incomes beside expenses, with the profit and, for deals, the debt. The same component
 * serves two parts of the page, and isOfDeals decides the query, the title, the width and whether
 * a pipeline matters. The two main answers go through Answered into a list of linked sums and a
 * column chart, while the debt is added to the list when it has come.
 */
import { centsText, numberText } from 'client/platform/numbers'
import { canSee } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { Answered, isBusy } from 'client/record/figures/Answered'
import { currencyName } from 'client/record/names'
import { pipelineName } from 'client/record/pipelines'
import { moneyStatistics } from 'client/statistics/MoneyStatistics'
import { pathOf } from 'client/statistics/statisticsSpec'
import { ColumnChart } from 'client/ui/Chart'
import { observer } from 'mobx-react-lite'
import { sumOf } from 'model/platform/prices'
import { Link } from 'react-router'
import styles from './money.module.css'
import { figureQuery, Part, type PartOfPage, statisticsOf, useSums } from './Part'

/** Incomes beside expenses: of projects that came from deals, or all others. */
export const Money = observer(function Money({ filter, isOfDeals = false }: PartOfPage & { isOfDeals?: boolean }) {
  // The pipeline is taken out first and put back only for money that came from deals, so a
  // pipeline chosen over the page does not narrow the other part.
  const { pipe, ...chosen } = figureQuery(filter)
  const query = { ...chosen, ...(isOfDeals && { pipe }) }
  const asked = { ...query, lead: isOfDeals, status: 'all' } as const
  const incomes = useSums('income_statistics', asked)
  const expenses = useSums('expense_statistics', asked)
  // The hook has to run at every drawing, so the condition is in its name: false asks for nothing.
  // The debt is thus asked for only in the part about deals and with the right to see it.
  const owed = useSums(isOfDeals && canSee('deals', 'debt') ? 'debt' : false, query)
  const currency = currencyName(filter.currency)
  const title = t(isOfDeals ? 'expIncOfLeads' : 'expIncWithoutLeads')
  // The pipe is given even when undefined, because it is spread over the filter's address in
  // statisticsOf. There it replaces a pipeline standing in that address, and undefined values are
  // then dropped from the link.
  const linkTo = (tab: (typeof moneyStatistics.tabs)[number]['id']) =>
    statisticsOf('inc/exp', 'inc-exp', filter, {
      lead: isOfDeals,
      pipe: query.pipe || undefined,
      path: pathOf(moneyStatistics, tab),
    })
  // The debt is kept out, so neither the busy state nor the drawing of the part waits for it.
  const found = [incomes, expenses]
  return (
    <Part
      title={title}
      detail={isOfDeals && (pipelineName('deal', pipe) || t('all_pipelines'))}
      to={linkTo('inc_exp')}
      width={isOfDeals ? 'narrow' : 'wide'}
      isBusy={isBusy(...found)}
    >
      <Answered found={found} isNeeded>
        {({ count: incomes, amount: earned = 0 }, { count: expenses, amount: spent = 0 }) => {
          // Inside this function incomes and expenses are the counts of records, no longer the
          // feeds of the same names above; the sums are earned and spent, 0 where an answer has
          // none.
          const sides = [
            { tab: 'income', name: t('_income'), colour: 'var(--color-series-1)', count: incomes, value: earned },
            { tab: 'expense', name: t('_expense'), colour: 'var(--color-series-2)', count: expenses, value: spent },
          ] as const
          // The profit adds the expenses with their sign turned: 500 earned and 320 spent make
          // 180, and more spent than earned gives a negative sum. Names serve as React keys, so
          // each line needs its own.
          const lines = [
            ...sides.map(({ tab, name, count, value }) => ({
              name: `${name} ${numberText(count)}`,
              value,
              to: linkTo(tab),
            })),
            { name: t('dashboard.profit'), value: sumOf([earned, -spent]), to: linkTo('inc_exp') },
            // What is owed stands in no statistics.
            ...(owed.answer ? [{ name: t('debt'), value: owed.answer.amount ?? 0, to: undefined }] : []),
          ]
          return (
            <div className={styles.halves}>
              <dl className={`stat-list ${styles.figures}`}>
                {lines.map(({ name, value, to }) => (
                  <div key={name}>
                    <dt>{to ? <Link to={to}>{name}</Link> : name}</dt>
                    <dd>
                      {centsText(value)} <small>{currency}</small>
                    </dd>
                  </div>
                ))}
              </dl>
              <Answered found={found}>
                {() => (
                  <ColumnChart
                    label={`${title}: ${sides.map(({ name, value }) => `${name} ${centsText(value)} ${currency}`).join(', ')}`}
                    columns={sides}
                    amountText={numberText}
                  />
                )}
              </Answered>
            </div>
          )
        }}
      </Answered>
    </Part>
  )
})
