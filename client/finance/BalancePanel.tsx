/*
 * Subscribes to the balances of one report and draws a line for each, sorted by currency. The
 * `_id` of a balance is its currency, so it serves as key, label and sort value alike. resultOf
 * gives the leading figure, and the figures that a balance has follow it.
 */
import { useSubscription } from 'client/platform/connection'
import { centsText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { Panel } from 'client/ui/Panel'
import { observer } from 'mobx-react-lite'
import { resultOf } from 'model/finance/money'
import styles from './BalancePanel.module.css'
import { byCurrency } from './Sums'

/**
 * The order here is the order on the page. A figure that is undefined is left out, while a zero is
 * shown.
 */
const figures = [
  ['expense', 'report.totalAmount'],
  ['income', 'report.totalIncome'],
  ['advance', 'report.totalAdvance'],
] as const

/** What a report comes to, a line for each currency, the result first. It counts all that the report holds. */
export const BalancePanel = observer(function BalancePanel({ report }: { report: string }) {
  const { docs } = useSubscription('reportBalance', report)
  // Without balances, as before the first ones arrive, there is no empty frame.
  if (docs.length === 0) return null
  return (
    <Panel isFlush>
      {docs
        .toSorted((a, b) => byCurrency(a._id, b._id))
        .map(balance => {
          // There may be no result; the line then starts with the word for currency and shows no
          // amount.
          const result = resultOf(balance)
          return (
            <dl key={balance._id} className={styles.line} aria-label={balance._id}>
              <div className={styles.result}>
                <dt>{result ? t(result.isOwed ? 'report.paymentAmount' : 'profit') : t('expense.currency')}</dt>
                <dd>
                  {result && centsText(result.amount)} <small>{balance._id}</small>
                </dd>
              </div>
              {figures.map(
                ([figure, label]) =>
                  balance[figure] !== undefined && (
                    <div key={figure}>
                      <dt>{t(label)}</dt>
                      <dd>{centsText(balance[figure])}</dd>
                    </div>
                  ),
              )}
            </dl>
          )
        })}
    </Panel>
  )
})
