import styles from './StatePill.module.css'

interface StatePillProps {
  state: 'open' | 'good' | 'bad' | 'quiet'
  text: string
}

/** How a record stands: its word, tinted. */
export const StatePill = ({ state, text }: StatePillProps) => (
  <span className={styles.pill} data-state={state}>
    {text}
  </span>
)
