import { Tooltip } from '@mantine/core'
import { centsText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { currencyName, ownCurrency } from 'client/record/names'
import { observer } from 'mobx-react-lite'
import styles from './Sums.module.css'

interface SumsProps {
  /** What has come together in each currency, by its id. Until it is known, its place is kept. */
  sums: Record<string, number> | undefined
}

/** The company's own currency stands before the others. */
export const byCurrency = (a: string, b: string) => {
  const own = currencyName(ownCurrency())
  return Number(b === own) - Number(a === own) || a.localeCompare(b)
}

/** So many stand there; the others are named in a tooltip. */
const shown = 3

/** What a list adds up to in each currency, the company's own first. */
export const Sums = observer(function Sums({ sums }: SumsProps) {
  if (!sums) return <div className={styles.sums} data-waiting />
  const named = Object.entries(sums)
    .map(([id, sum]) => ({ id, name: currencyName(id), amount: centsText(sum) }))
    .filter(({ name }) => name)
    .sort((a, b) => byCurrency(a.name, b.name))
  if (named.length === 0) return null
  const others = named.slice(shown)
  return (
    <ul className={styles.sums} aria-label={t('lead.budce')}>
      {named.slice(0, shown).map(({ id, name, amount }) => (
        <li key={id}>
          <b>{amount}</b> {name}
        </li>
      ))}
      {others.length > 0 && (
        <Tooltip label={others.map(({ name, amount }) => `${amount} ${name}`).join(', ')}>
          <li>+{others.length}</li>
        </Tooltip>
      )}
    </ul>
  )
})
