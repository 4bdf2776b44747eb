import { ActionIcon } from '@mantine/core'
import { IconChevronDown, IconPhone } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { CountBadge } from 'client/ui/CountBadge'
import { useMeant } from 'client/ui/useMeant'
import { observer } from 'mobx-react-lite'
import type { OwnCall } from 'model/telephony/phoneMethods'
import { type MouseEvent, type ReactNode, useRef } from 'react'
import { createPortal } from 'react-dom'
import styles from './PhoneFrame.module.css'

interface PhoneFrameProps {
  bar: HTMLElement | null
  isOpen: boolean
  /** What it shows. */
  pane?: string
  onToggle(isOpen: boolean): void
  calls: readonly OwnCall[]
  /** What he calls was dialled in this window, and not on another phone of his. */
  isDialledHere: boolean
  /** There is room for a button that closes the panel; the one in the top bar does so too. */
  hasClose?: boolean
  waitingCount?: number
  /** The running call, which the top bar shows on every page. */
  pill?: ReactNode
  children: ReactNode
}

/** The panel floats over the corner of every page, so that none has to move; its button stands in the top bar. */
export const PhoneFrame = observer(function PhoneFrame({
  bar,
  isOpen,
  pane,
  onToggle,
  calls,
  isDialledHere,
  hasClose = false,
  waitingCount = 0,
  pill,
  children,
}: PhoneFrameProps) {
  const name = t('telephony.phone')
  const launcher = useRef<HTMLButtonElement>(null)
  const [current] = calls
  /** During this call he has closed the panel, which comes up by itself again with the next state of it. */
  const closedDuring = useRef<string>(undefined)
  // What he has begun himself has not come under his hand unawares.
  const isOwn = () =>
    isDialledHere &&
    calls.length === 1 &&
    !current!.isIncoming &&
    !current!.answeredAt &&
    current!._id !== closedDuring.current
  // When another call is the current one, "Hang up" comes to lie where something else was, or the other way round.
  const isCallMeant = useMeant(current?._id, true)
  // Those who wait only move each other.
  const isWaitingMeant = useMeant(calls.map(({ _id }) => _id).join(), true)
  // The panel also opens by itself, over whatever stood there, and shows its calls.
  const isPanelMeant = useMeant(isOpen && pane)
  function hear(event: MouseEvent) {
    const target = event.target as Element
    // A digit that is lost makes another number, and whoever calls by Enter stands in the field.
    const isTyping = target.closest('form') && (event.detail === 0 || !target.closest('[type=submit]'))
    const isMeant = target.closest('li') ? isWaitingMeant : isCallMeant
    if (isTyping || isOwn() || (isMeant() && isPanelMeant())) return
    event.preventDefault()
    event.stopPropagation()
  }
  function toggle(wanted: boolean) {
    // What he opens himself he can press at once.
    isPanelMeant()
    if (!wanted) closedDuring.current = current?._id
    onToggle(wanted)
  }
  function close() {
    toggle(false)
    launcher.current?.focus()
  }
  return (
    <>
      {bar &&
        createPortal(
          <>
            <div className={styles.call} onClickCapture={hear}>
              {pill}
            </div>
            <ActionIcon
              ref={launcher}
              className={`chat-launcher ${isOpen ? 'active' : ''} ${styles.launcher}`}
              size={32}
              aria-label={waitingCount > 0 ? `${name}: ${waitingCount}` : name}
              aria-expanded={isOpen}
              aria-controls="phone"
              title={name}
              onClick={() => toggle(!isOpen)}
            >
              <IconPhone size={18} />
              <CountBadge className={styles.count} count={waitingCount} isNew />
            </ActionIcon>
          </>,
          bar,
        )}
      {/* Closed, it goes on: a softphone inside is in a call. */}
      <section
        id="phone"
        className={`chat-wrapper ${isOpen ? 'is-open' : ''} ${styles.panel} ${current && pane !== 'queues' ? styles.inCall : ''}`}
        aria-label={name}
        onClickCapture={hear}
        onKeyDown={({ key }) => key === 'Escape' && close()}
      >
        <div className={styles.content}>
          {hasClose && (
            <ActionIcon className={styles.close} aria-label={t('close')} title={t('close')} onClick={close}>
              <IconChevronDown />
            </ActionIcon>
          )}
          {children}
        </div>
      </section>
    </>
  )
})
