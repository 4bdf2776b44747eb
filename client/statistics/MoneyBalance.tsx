/*
 * Asks for incomes and expenses with the same query and shows them side by side. Ungrouped,
 * `together` folds the two answers into one whose groups are the sides, and a single chart draws
 * them. Grouped, each side has its own ring and total. `sides`, `both` and `hidden` are matched by
 * index, incomes first.
 */
import { amountText, numberText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { type FigureAnswer, type FoundFigures, useFigures } from 'client/record/figures/useFigures'
import { currencyName } from 'client/record/names'
import { colorArray } from 'client/ui/charts'
import { observer } from 'mobx-react-lite'
import { sumOf } from 'model/platform/prices'
import { FigureChart, useHidden } from './FigureChart'
import styles from './MoneyBalance.module.css'
import type { ViewProps } from './statisticsSpec'

const sides = [
  { id: 'income', text: 'report.income', unit: '_income', total: 'report.totalIncome', element: 'inc-chart-elem' },
  { id: 'expense', text: 'report.expense', unit: '_expense', total: 'report.totalAmount', element: 'exp-chart-elem' },
] as const

/** Incomes beside expenses: a line for each, or two rings where they are told apart. */
export const MoneyBalance = observer(function MoneyBalance({ query, choices }: ViewProps<'income_statistics'>) {
  // Both feeds are asked for on every render, before any return, as the rules of hooks require.
  const both = [useFigures('income_statistics', query), useFigures('expense_statistics', query)]
  // Each ring hides its own names; the joint chart uses the first of the two.
  const hidden = [useHidden(), useHidden()] as const
  if (!query.groupOption)
    return (
      <FigureChart
        choices={choices}
        found={together(both)}
        hidden={hidden[0]}
        title={t('menu.income_expense')}
        // They add up to nothing that anybody wants to know.
        hasTotal={false}
      />
    )
  return (
    <div className={styles.halves}>
      {sides.map(({ id, text, unit, total, element }, index) => {
        const found = both[index]!
        // This `query` is the answer's and hides the one from the props, so the currency belongs
        // to the figures shown.
        const { count = 0, amount, query } = found.answer ?? {}
        // The same test as in `FigureChart`, so that the total below a ring is in the measure of
        // the ring.
        const isSum = choices.measure === 'budget' && amount !== undefined
        return (
          <section key={id} className={styles.half}>
            <h2>{t(text)}</h2>
            <FigureChart
              id={element}
              choices={choices}
              found={found}
              hidden={hidden[index]!}
              title={t(text)}
              unit={t(unit)}
              hasTotal={false}
              form="ring"
            />
            {count > 0 && (
              <p>
                {t(total)}: <b>{isSum ? amountText(amount) : numberText(count)}</b>{' '}
                {isSum && currencyName(query?.currency)}
              </p>
            )}
          </section>
        )
      })}
    </div>
  )
})

/** Each side as one of two groups. */
function together(both: FoundFigures[]): FoundFigures {
  // A missing answer drops out here, and the comparison of lengths below then gives no joint
  // answer at all: one side alone is never drawn as the balance.
  const answers = both.flatMap(({ answer }) => answer ?? [])
  const [first] = answers
  // Adds up the groups of one side step by step: counts of 1, 2 and 3, 0 become 4, 2.
  const inSteps = ({ groups, axis }: FigureAnswer, of: 'counts' | 'amounts') =>
    axis.steps.map((_, step) => sumOf(groups.map(group => group[of][step]!)))
  // Ready when both are, changing while either is, with the first error found. The axis is that of
  // the first answer, so both must have the same steps, which is why they share a query. `by_side`
  // makes the chart name the groups by their ids instead of calling both by the title.
  return {
    ready: both.every(({ ready }) => ready),
    isChanging: both.some(({ isChanging }) => isChanging),
    error: both.find(({ error }) => error)?.error,
    answer:
      first && answers.length === both.length
        ? {
            ...first,
            query: { ...first.query, groupOption: 'by_side' },
            count: sumOf(answers.map(({ count }) => count)),
            groups: answers.map((answer, index) => ({
              id: sides[index]!.id,
              colour: colorArray[index]!,
              count: answer.count,
              amount: answer.amount,
              counts: inSteps(answer, 'counts'),
              amounts: inSteps(answer, 'amounts'),
            })),
          }
        : undefined,
  }
}
