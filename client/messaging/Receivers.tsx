import { Pill, TagsInput, type TagsInputProps } from '@mantine/core'
import { t } from 'client/platform/texts'
import { Hint } from 'client/ui/Hint'
import { useTyping } from 'client/ui/typing'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useRef, useState } from 'react'
import styles from './Receivers.module.css'
import { changesTo, noChanges, type ReceiverChanges, receiversIn, receiversOf } from './receiverChanges'

interface ReceiverRules {
  /** Two spellings with one key are one receiver. */
  keyOf(receiver: string): string
  /** Whether it can be written to. */
  fits(receiver: string): boolean
}

/**
 * Whom a message goes to: those of the records that it is written from, which may change meanwhile, and others. Who was
 * typed or taken out for some records is not for the next ones.
 */
export function useReceivers(known: readonly string[], records: readonly string[], { keyOf, fits }: ReceiverRules) {
  const whose = records.toSorted().join(' ')
  const [last, setLast] = useState({ whose, changes: noChanges })
  const setChanges = (changes: ReceiverChanges) => setLast({ whose, changes })
  if (last.whose !== whose) setChanges(noChanges)
  const { changes } = last
  const latest = useRef({ known, changes })
  latest.current = { known, changes }
  const all = receiversOf(known, changes, keyOf)
  function set(changes: ReceiverChanges) {
    latest.current.changes = changes
    setChanges(changes)
  }
  const typed = new Set(changes.typed)
  return {
    all,
    /** The same at this moment: what stood typed may just have become one. */
    now: () => receiversOf(latest.current.known, latest.current.changes, keyOf),
    /** What the person himself has added and taken out, at this moment. */
    ownNow: () => latest.current.changes,
    /** Sent as they are; the back-end finds the others by their records. */
    typed: all.filter(receiver => typed.has(receiver)),
    removed: changes.removed,
    fits,
    wrong: all.filter(receiver => !fits(receiver)),
    change: (chosen: readonly string[]) => set(changesTo(chosen, known, keyOf)),
    reset: () => set(noChanges),
  }
}

interface ReceiversProps extends Omit<TagsInputProps, 'value' | 'onChange'> {
  receivers: ReturnType<typeof useReceivers>
}

/** What is typed becomes a receiver with Enter, a comma, on leaving the field and before a message is sent. */
export const Receivers = observer(function Receivers({ receivers, error, ...field }: ReceiversProps) {
  const { all, fits, wrong, change } = receivers
  const input = useRef<HTMLInputElement>(null)
  const [typed, setTyped] = useState('')
  const split = (texts: readonly string[]) => texts.flatMap(receiversIn)
  useTyping(input, () => {
    const chosen = split([...all, typed])
    if (typed.trim()) change(chosen)
    setTyped('')
    return chosen.every(fits)
  })
  return (
    <TagsInput
      label={t('contact.emailKime')}
      spellCheck={false}
      autoComplete="off"
      splitChars={[',', ';']}
      classNames={{ input: styles.field }}
      {...field}
      ref={input}
      value={all}
      onChange={chosen => change(split(chosen))}
      searchValue={typed}
      onSearchChange={setTyped}
      acceptValueOnBlur
      error={
        error ??
        (wrong.length > 0 && `${t('validationErrors.regEx', { name: t('contact.emailKime') })} (${wrong.join(', ')})`)
      }
      renderPill={({ value, onRemove, disabled }) => (
        <Pill
          className={wrong.includes(value!) ? styles.wrong : undefined}
          withRemoveButton={!disabled}
          onRemove={onRemove}
          removeButtonProps={{ 'aria-label': `${t('delete')}: ${value}`, 'aria-hidden': false }}
        >
          {value}
        </Pill>
      )}
    />
  )
})

/** Stands over the form where none of the chosen ones can be written to. */
export const NobodyReached = ({ children }: { children: ReactNode }) => (
  <div role="status" className={styles.nobody}>
    <Hint>{children}</Hint>
  </div>
)
