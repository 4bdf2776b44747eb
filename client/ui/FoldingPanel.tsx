/*
 * Folds a panel by hiding its children, not by removing them, so what was typed in them is still
 * there when it opens again.
 */
import { IconChevronDown } from '@tabler/icons-react'
import { type ReactNode, useState } from 'react'
import styles from './FoldingPanel.module.css'
import { OpeningButton } from './OpeningButton'
import { Panel } from './Panel'

interface FoldingPanelProps {
  title: ReactNode
  startsOpen?: boolean
  /** What is wrong must be seen: it stays open. */
  isWrong?: boolean
  children: ReactNode
}

/** Its head opens and closes it. */
export function FoldingPanel({ title, startsOpen = true, isWrong = false, children }: FoldingPanelProps) {
  const [isUnfolded, setUnfolded] = useState(startsOpen)
  // `isWrong` leaves the state as it is: with `isUnfolded` false the panel is open while it holds
  // and folds again once it ends.
  const isOpen = isUnfolded || isWrong
  const toggle = (
    <OpeningButton className={styles.toggle} aria-expanded={isOpen} onClick={() => setUnfolded(!isOpen)}>
      {title}
      <IconChevronDown aria-hidden />
    </OpeningButton>
  )
  return (
    <Panel title={toggle}>
      <div hidden={!isOpen}>{children}</div>
    </Panel>
  )
}
