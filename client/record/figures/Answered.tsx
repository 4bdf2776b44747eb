import { reasonOf } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { EmptyState } from 'client/ui/EmptyState'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import styles from './Answered.module.css'
import type { FigureAnswer, FoundFigures } from './useFigures'

interface AnsweredProps {
  found: FoundFigures | readonly FoundFigures[]
  /** Also where nothing was counted. */
  isNeeded?: boolean
  /** Draws the answers once all of them are there. What is no function stands there before. */
  children: ReactNode | ((...answers: FigureAnswer[]) => ReactNode)
}

/** What was counted, or why there is nothing to see. */
export const Answered = observer(function Answered({ found, isNeeded, children }: AnsweredProps) {
  const all = [found].flat()
  const error = all.find(({ error }) => error)?.error
  if (error) return <Nothing text={reasonOf(error)} />
  if (typeof children !== 'function') return children
  const answers = all.flatMap(({ answer }) => answer ?? [])
  if (answers.length < all.length) return <div className={styles.nothing} aria-busy />
  const isEmpty = !isNeeded && answers.every(({ count }) => count === 0)
  return isEmpty ? <Nothing text={t('yeterince_melumat_yoxdur')} /> : children(...answers)
})

const Nothing = ({ text }: { text: string }) => (
  <div className={styles.nothing}>
    <EmptyState text={text} />
  </div>
)

export const isBusy = (...found: FoundFigures[]) =>
  found.some(({ answer, error, isChanging }) => isChanging || !(answer || error))
