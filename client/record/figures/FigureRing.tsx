import { amountText, centsText, numberText } from 'client/platform/numbers'
import { currencyName } from 'client/record/names'
import { RingChart } from 'client/ui/Chart'
import { observer } from 'mobx-react-lite'
import styles from './FigureRing.module.css'
import { groupName, useGroupNames } from './groupNames'
import { type FigureAnswer, largestFirst } from './useFigures'

interface FigureRingProps {
  /** What is told apart. */
  label: string
  answer: FigureAnswer
  /** Stands below the total, such as "deals". */
  unit?: string
  /** The slices are as large as their sums. */
  isSum?: boolean
  /** It has the page to itself, or a small part of it. */
  size?: 'large' | 'small'
}

/** How many there are of each group, or what they come to: a ring, and the same in words beside it. */
export const FigureRing = observer(function FigureRing(props: FigureRingProps) {
  const { label, answer, unit, isSum = false, size } = props
  const { count, amount, query } = answer
  const { groupOption = '', currency } = query
  useGroupNames(groupOption)
  const groups = largestFirst(answer.groups, isSum ? 'amount' : 'count')
  const named = groups.map(group => ({ ...group, name: groupName(groupOption, group.id) }))
  const total = isSum ? amountText(amount) : numberText(count)
  return (
    <div className={styles.place}>
      <div className={styles.ring} data-size={size}>
        <RingChart
          label={`${label}: ${total}`}
          className={styles.chart}
          slices={named.map(({ name, colour, count, amount = 0 }) => ({ name, colour, value: isSum ? amount : count }))}
          total={total}
          unit={isSum ? currencyName(currency) : unit}
          amountText={isSum ? centsText : numberText}
        />
        <ul className={styles.names}>
          {named.map(({ id, name, colour, ...group }) => (
            <li key={id}>
              <i style={{ background: colour }} />
              <span>{name}</span>
              <span data-measure={!isSum || undefined}>{numberText(group.count)}</span>
              {amount !== undefined && (
                <span data-measure={isSum || undefined}>
                  {centsText(group.amount)} <small>{currencyName(currency)}</small>
                </span>
              )}
            </li>
          ))}
        </ul>
      </div>
    </div>
  )
})
