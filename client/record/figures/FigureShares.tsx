import { centsText, numberText } from 'client/platform/numbers'
import { currencyName } from 'client/record/names'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import styles from './FigureShares.module.css'

export interface Share {
  id: string
  name: ReactNode
  colour: string
  count: number
  amount?: number
}

interface FigureSharesProps {
  shares: readonly Share[]
  /** All of them: the bars are parts of it. */
  of: number
  currency?: string
}

/** Parts of a whole, each with a bar as long as its share. */
export const FigureShares = observer(function FigureShares({ shares, of, currency }: FigureSharesProps) {
  return (
    <ul className={styles.shares}>
      {shares.map(({ id, name, colour, count, amount }) => (
        <li key={id}>
          <span>{name}</span>
          <b>{numberText(count)}</b>
          <span>{amount !== undefined && `${centsText(amount)} ${currencyName(currency)}`}</span>
          <i>
            <i style={{ width: `${of && (100 * count) / of}%`, background: colour }} />
          </i>
        </li>
      ))}
    </ul>
  )
})
