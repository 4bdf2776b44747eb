import { numberText } from 'client/platform/numbers'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import styles from './FigureShares.module.css'

interface Share {
  id: string
  name: ReactNode
  colour: string
  count: number
  /** Stands at the end: what they come to, or how large a part it is. */
  about?: string
}

interface FigureSharesProps {
  shares: readonly Share[]
  /** How many there are in all: the bars are parts of it. */
  of: number
}

/** Parts of a whole, each with a bar as long as its share. */
export const FigureShares = observer(function FigureShares({ shares, of }: FigureSharesProps) {
  return (
    <ul className={styles.shares}>
      {shares.map(({ id, name, colour, count, about }) => (
        <li key={id}>
          <span>{name}</span>
          <b>{numberText(count)}</b>
          <span>{about}</span>
          <i>
            <i style={{ width: `${of && (100 * count) / of}%`, background: colour }} />
          </i>
        </li>
      ))}
    </ul>
  )
})
