import { centsText, numberText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { sumOf } from 'model/platform/prices'
import styles from './FigureList.module.css'
import { shareText } from './shares'
import type { FigureAnswer, FigureGroup } from './useFigures'

interface FigureListProps {
  answer: FigureAnswer
  nameOf(group: FigureGroup): string
  /** What amounts are in. */
  currency: string
  /** Those that the chart beside it leaves out. The total stays what it is. */
  hidden: ReadonlySet<FigureGroup['id']>
  onToggle(id: FigureGroup['id']): void
  /** Says how much of all each has. */
  sharesOf?: 'count' | 'amount'
  hasTotal?: boolean
}

/** All that a chart shows, in words and figures; a name takes its line out of the chart and brings it back. */
export const FigureList = observer(function FigureList(props: FigureListProps) {
  const { answer, nameOf, currency, hidden, onToggle, sharesOf, hasTotal = true } = props
  const { groups, count, amount } = answer
  // What was given back has no slice.
  const whole = sharesOf && sumOf(groups.map(group => Math.max(0, group[sharesOf] ?? 0)))
  const sum = (amount: number | undefined) => amount !== undefined && <td>{centsText(amount)}</td>
  return (
    <table className={styles.list}>
      <thead>
        <tr>
          <td />
          <th scope="col">{t('statistics.count')}</th>
          {amount !== undefined && <th scope="col">{`${t('statistics.budget')}, ${currency}`}</th>}
          {sharesOf && <td />}
        </tr>
      </thead>
      {answer.query.groupOption && (
        <tbody>
          {groups.map(group => (
            <tr key={group.id}>
              <th scope="row">
                <button type="button" aria-pressed={!hidden.has(group.id)} onClick={() => onToggle(group.id)}>
                  <i style={{ background: group.colour }} />
                  <span>{nameOf(group)}</span>
                </button>
              </th>
              <td>{numberText(group.count)}</td>
              {sum(group.amount ?? (amount === undefined ? undefined : 0))}
              {sharesOf && whole !== undefined && <td>{shareText(group[sharesOf] ?? 0, whole)}</td>}
            </tr>
          ))}
        </tbody>
      )}
      {hasTotal && (
        <tfoot>
          <tr>
            <th scope="row">{t('statistics.all')}</th>
            <td>{numberText(count)}</td>
            {sum(amount)}
            {sharesOf && <td />}
          </tr>
        </tfoot>
      )}
    </table>
  )
})
