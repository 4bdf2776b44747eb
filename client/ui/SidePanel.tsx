import { Drawer } from '@mantine/core'
import { useMounted } from '@mantine/hooks'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import dialog from './Dialog.module.css'
import styles from './SidePanel.module.css'
import { useStepBack } from './useStepBack'

interface SidePanelProps {
  opened: boolean
  onClose(): void
  title: ReactNode
  /** Its buttons, always in view. */
  foot?: ReactNode
  children: ReactNode
}

/** Slides in over the page from the right, for what needs more room than a dialog: search criteria, for one. */
export const SidePanel = observer(function SidePanel({ opened, onClose, title, foot, children }: SidePanelProps) {
  const closeOnTop = useStepBack(opened, onClose)
  // One that is drawn open would not know where the focus was.
  const isMounted = useMounted()
  return (
    <Drawer.Root opened={opened && isMounted} onClose={closeOnTop} closeOnClickOutside={false}>
      <Drawer.Overlay onClick={onClose} id="c-mask" className="c-mask" />
      <Drawer.Content>
        <div id="c-menu--slide-right" className={`c-menu c-menu--slide-right ${styles.panel}`}>
          <Drawer.Title className={styles.title}>{title}</Drawer.Title>
          <div className={styles.body}>{children}</div>
          {foot && <footer className={styles.foot}>{foot}</footer>}
          {/* Last, so that the focus starts in the first field. */}
          <Drawer.CloseButton className={`c-menu__close ${dialog.close}`} iconSize={18} aria-label={t('close')} />
        </div>
      </Drawer.Content>
    </Drawer.Root>
  )
})
