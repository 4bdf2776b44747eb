/*
 * Draws the small icon that tells how far a sent message has come, with the same words as a
 * tooltip and for screen readers. A table leads from the status to icon, text and look.
 */
import { VisuallyHidden } from '@mantine/core'
import { type Icon, IconAlertTriangle, IconCheck, IconChecks, IconClock } from '@tabler/icons-react'
import { type TextKey, t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import type { WazzupMessageRecord } from 'model/messaging/messages'
import styles from './MessageMark.module.css'

/**
 * Two statuses share this entry, so they look the same to whoever reads the chat.
 */
const failed = { icon: IconAlertTriangle, text: 'whatsapp.failed', look: 'failed' } as const

const marks: Partial<Record<WazzupMessageRecord['status'], { icon: Icon; text: TextKey; look?: string }>> = {
  0: { icon: IconClock, text: 'whatsapp.waiting' },
  1: { icon: IconCheck, text: 'whatsapp.sent' },
  2: { icon: IconChecks, text: 'whatsapp.delivered' },
  3: { icon: IconChecks, text: 'whatsapp.read', look: 'read' },
  13: failed,
  33: failed,
}

/** What has become of a message of ours. */
export const MessageMark = observer(function MessageMark({ status }: Pick<WazzupMessageRecord, 'status'>) {
  // OpenChat asks for a mark under each message. A status that the table lacks, such as the 99 of
  // messages that are not our own, draws nothing.
  const mark = marks[status]
  if (!mark) return null
  return (
    <span className={styles.mark} data-look={mark.look} title={t(mark.text)}>
      <mark.icon size={14} aria-hidden />
      <VisuallyHidden>{t(mark.text)}</VisuallyHidden>
    </span>
  )
})
