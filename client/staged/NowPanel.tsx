import { Panel } from 'client/ui/Panel'
import type { ReactNode } from 'react'
import styles from './NowPanel.module.css'

/** Where a deal or a project stands. Its fields have no pencil: each is saved as soon as it is changed. */
export const NowPanel = ({ children }: { children: ReactNode }) => (
  <Panel>
    <div className={styles.now}>{children}</div>
  </Panel>
)
