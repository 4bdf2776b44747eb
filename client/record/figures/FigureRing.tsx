import { centsText, numberText } from 'client/platform/numbers'
import { currencyName } from 'client/record/names'
import { RingChart } from 'client/ui/Chart'
import { Ellipsis } from 'client/ui/Ellipsis'
import { observer } from 'mobx-react-lite'
import styles from './FigureRing.module.css'
import { groupName, useGroupNames } from './groupNames'
import type { FigureAnswer } from './useFigures'

interface FigureRingProps {
  /** What is told apart. */
  label: string
  answer: FigureAnswer
  /** Of the total: "deals". */
  unit?: string
}

/** How many there are of each group: a ring, and the same in words beside it. */
export const FigureRing = observer(function FigureRing({ label, answer, unit }: FigureRingProps) {
  const { groups, count, amount, query } = answer
  const { groupOption = '', currency } = query
  useGroupNames(groupOption)
  const named = groups.map(group => ({ ...group, name: groupName(groupOption, group.id) }))
  const total = numberText(count)
  return (
    <div className={styles.ring}>
      <RingChart
        label={`${label}: ${total}`}
        className={styles.chart}
        slices={named.map(({ name, colour, count }) => ({ name, colour, value: count }))}
        total={total}
        unit={unit}
        amountText={numberText}
      />
      <ul className={styles.names}>
        {named.map(({ id, name, colour, ...group }) => (
          <li key={id}>
            <i style={{ background: colour }} />
            <Ellipsis>{name}</Ellipsis>
            <b>{numberText(group.count)}</b>
            {amount !== undefined && <span>{`${centsText(group.amount)} ${currencyName(currency)}`}</span>}
          </li>
        ))}
      </ul>
    </div>
  )
})
