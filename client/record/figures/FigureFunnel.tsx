import { centsText, numberText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { currencyName } from 'client/record/names'
import { stagesIn } from 'client/record/pipelines'
import { FunnelChart } from 'client/ui/Chart'
import { Ellipsis } from 'client/ui/Ellipsis'
import { observer } from 'mobx-react-lite'
import type { CSSProperties } from 'react'
import styles from './FigureFunnel.module.css'
import { groupName, useGroupNames } from './groupNames'
import { shareText } from './shares'
import { type FigureAnswer, largestFirst } from './useFigures'

interface FigureFunnelProps {
  /** Counted by stages or by pipelines. */
  answer: FigureAnswer
  /** What it shows, and the totals, for whoever does not see it. */
  label: string
  /** The stages are as wide as their sums. */
  isSum?: boolean
  /** For a small place: the names stand beside the figures, and there is no line for all together. */
  isCompact?: boolean
}

/** Stages as wide as their figures, each with its name and what it holds. */
export const FigureFunnel = observer(function FigureFunnel(props: FigureFunnelProps) {
  const { answer, label, isSum = false, isCompact = false } = props
  const areNamed = useGroupNames(answer.query.groupOption)
  const stages = stagesOf(answer, isSum)
  const sizeOf = ({ count, amount = 0 }: { count: number; amount?: number }) => (isSum ? amount : count)
  const rows = isCompact ? stages : [...stages, { ...answer, id: 'all', name: t('statistics.all') }]
  const currency = currencyName(answer.query.currency)
  return (
    <div
      className={styles.funnel}
      data-compact={isCompact || undefined}
      style={{ '--stages': stages.length } as CSSProperties}
    >
      <FunnelChart label={label} className={styles.bars} values={stages.map(sizeOf)} />
      <ol>
        {rows.map(({ id, name, ...row }, index) => (
          <li key={id} className={id === 'all' ? styles.sum : undefined} style={{ gridRow: index + 1 }}>
            <Ellipsis>{areNamed && name}</Ellipsis>
            <b>{numberText(row.count)}</b>
            {!isCompact && <small>{id !== 'all' && shareText(sizeOf(row), sizeOf(answer))}</small>}
            {row.amount !== undefined && (
              <span>
                {centsText(row.amount)} <small>{currency}</small>
              </span>
            )}
          </li>
        ))}
      </ol>
    </div>
  )
})

/** The stages of a pipeline in their own order, also those without anything; pipelines by size. */
export function stagesOf({ query, groups, amount }: FigureAnswer, isSum: boolean) {
  const { groupOption = '', pipe = '' } = query
  const found = new Map(largestFirst(groups, isSum ? 'amount' : 'count').map(group => [group.id, group]))
  const stages = groupOption === 'by_line' ? stagesIn('deal', pipe) : []
  const ids = new Set([
    ...stages.filter(({ _id, archive }) => !archive || found.has(_id)).map(({ _id }) => _id),
    ...found.keys(),
  ])
  return [...ids].map(id => ({
    id,
    name: groupName(groupOption, id),
    count: found.get(id)?.count ?? 0,
    amount: found.get(id)?.amount ?? (amount === undefined ? undefined : 0),
  }))
}
