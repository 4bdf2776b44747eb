/*
 * Turns the result of an SMS into an icon and a word. `stateOf` picks both from the result, and
 * SmsState draws them, with the word hidden where room is short.
 */
import { VisuallyHidden } from '@mantine/core'
import { IconAlertTriangle, IconCheck, IconClock, IconHelp } from '@tabler/icons-react'
import { type TextKey, t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import type { SmsResult } from 'model/messaging/sms'
import styles from './SmsState.module.css'

const looks = {
  waiting: IconClock,
  good: IconCheck,
  unknown: IconHelp,
  bad: IconAlertTriangle,
}

/**
 * Typed by the possible values of `content`, so a new reason does not compile until it has a text
 * here.
 */
const failures: Record<NonNullable<SmsResult['content']>, TextKey> = {
  'wrong number': 'sms.wrong_number',
  'wrong text length': 'sms.wrong_text_length',
  failed: 'failed',
}

/** What became of an SMS, and why. */
function stateOf(result: SmsResult | undefined): { look: keyof typeof looks; text: TextKey } {
  // No result at all means that the SMS is still on its way.
  if (!result) return { look: 'waiting', text: 'sending' }
  const { success, content } = result
  if (success) return { look: 'good', text: 'sms.successfull_send' }
  // Has to stand before the last line: undefined is falsy too and would pass for a failure.
  if (success === undefined) return { look: 'unknown', text: 'sms.no_information' }
  // Here `success` is false. With the content 'wrong number' the text is 'sms.wrong_number';
  // without content the icon still warns, but the text says that nothing is known.
  return { look: 'bad', text: content ? failures[content] : 'sms.no_information' }
}

interface SmsStateProps {
  result: SmsResult | undefined
  /** There is no room for its word. */
  isShort?: boolean
}

export const SmsState = observer(function SmsState({ result, isShort = false }: SmsStateProps) {
  const { look, text } = stateOf(result)
  const Icon = looks[look]
  // The short form keeps its word as a tooltip and for screen readers, since the icon itself is
  // hidden from them.
  return (
    <span className={styles.state} data-look={look} title={isShort ? t(text) : undefined}>
      <Icon aria-hidden />
      {isShort ? <VisuallyHidden>{t(text)}</VisuallyHidden> : t(text)}
    </span>
  )
})
