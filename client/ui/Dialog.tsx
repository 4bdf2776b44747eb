import { Modal, type ModalProps } from '@mantine/core'
import { useMounted } from '@mantine/hooks'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useLayoutEffect, useRef } from 'react'
import styles from './Dialog.module.css'
import { useStepBack } from './useStepBack'

export interface DialogProps {
  opened: boolean
  onClose(): void
  title: ReactNode
  /** The record that it is about. */
  subject?: string
  /** Its buttons, the main one first. */
  foot?: ReactNode
  size?: ModalProps['size']
  id?: string
  /** What the cross is known by, and what it does besides closing. */
  cross?: { id: string; onClick?(): void }
  /** While it is closed, all that was typed and chosen in it waits. */
  keepsContent?: boolean
  children?: ReactNode
}

/** What a dialog of its own gets from whoever opens it. */
export type OpenedProps = Pick<DialogProps, 'title' | 'opened' | 'onClose'>

/**
 * Gives the focus back to what opened the dialog, also when a form has taken it back at its end. A deleted record may have
 * taken the opener with it: then one goes on in the page.
 */
function useWayBack(isShown: boolean) {
  const content = useRef<HTMLDivElement>(null)
  const opener = useRef<Element>(null)
  useLayoutEffect(() => {
    if (isShown) opener.current = document.activeElement
  }, [isShown])
  function goBack() {
    const { activeElement, body } = document
    if (activeElement !== body && !content.current?.contains(activeElement)) return
    const isThere = opener.current !== body && opener.current?.isConnected
    const next = isThere ? opener.current : document.querySelector('main')
    ;(next as HTMLElement | null)?.focus({ preventScroll: true })
  }
  return { content, goBack }
}

/** For buttons that something inside the dialog knows more of than whoever opens it. */
export const DialogFoot = ({ children }: { children: ReactNode }) => <div className={styles.foot}>{children}</div>

/** Keeps the focus inside and gives it back at the end. Escape, a click beside it and a step back close it. */
export const Dialog = observer(function Dialog({
  opened,
  onClose,
  title,
  subject,
  foot,
  size,
  id,
  cross,
  keepsContent,
  children,
}: DialogProps) {
  const closeOnTop = useStepBack(opened, onClose)
  // One that is drawn open would not know where the focus was.
  const isShown = useMounted() && opened
  const { content, goBack } = useWayBack(isShown)
  // It stays until the dialog has faded.
  const lastSubject = useRef(subject)
  if (opened) lastSubject.current = subject
  return (
    <Modal.Root
      id={id}
      opened={isShown}
      keepMounted={keepsContent}
      keepMountedMode="display-none"
      onClose={closeOnTop}
      onExitTransitionEnd={goBack}
      closeOnClickOutside={false}
      size={size}
      centered
      radius="md"
    >
      <Modal.Overlay onClick={onClose} />
      <Modal.Content className={styles.content}>
        <div ref={content} className={styles.dialog}>
          <Modal.Title className={styles.title}>
            {title}
            {lastSubject.current && <span className={styles.subject}> {lastSubject.current}</span>}
          </Modal.Title>
          <Modal.Body className={styles.body}>
            {children}
            {foot && <DialogFoot>{foot}</DialogFoot>}
          </Modal.Body>
          {/* Last, so that the focus starts in the first field. */}
          <Modal.CloseButton {...cross} className={styles.close} iconSize={18} aria-label={t('close')} />
        </div>
      </Modal.Content>
    </Modal.Root>
  )
})
