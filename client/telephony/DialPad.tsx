/*
 * A form for dialling: a text field, twelve keys and the button that calls. The text belongs to
 * the parent, which hands it in and gets each change back through onType, whether it was typed or
 * pressed on a key. The parent also owns the ref to the field, and the keys work on that same
 * element. A submit reaches onDial only when nothing is being saved and no refusal is given.
 */
import { TextInput, Tooltip, UnstyledButton } from '@mantine/core'
import { IconPhone } from '@tabler/icons-react'
import { markWhole, withKey } from 'client/platform/markWhole'
import { type TextKey, t } from 'client/platform/texts'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import { type RefObject, useEffect, useRef } from 'react'
import styles from './DialPad.module.css'

const keys = {
  1: '',
  2: 'ABC',
  3: 'DEF',
  4: 'GHI',
  5: 'JKL',
  6: 'MNO',
  7: 'PQRS',
  8: 'TUV',
  9: 'WXYZ',
  '*': '',
  0: '+',
  '#': '',
}
/**
 * The order has to be spelled out: an object lists its integer keys first and ascending, so the
 * keys above would begin with 0 and end with * and #. At run time every entry is a string,
 * whatever the type says, which is why the comparisons below turn the key into text.
 */
const order = [...'123456789*0#'] as unknown as (keyof typeof keys)[]
/** Whoever holds the "0" for so long means the "+". */
const longPress = 1000

interface DialPadProps {
  /** Gets the focus when somebody opens the panel. */
  field: RefObject<HTMLInputElement | null>
  typed: string
  /** It is the number of the last call. */
  isLast: boolean
  onType(text: string): void
  onDial(): void
  busy: boolean
  /** Why nobody can be called. */
  refusal?: TextKey
}

export const DialPad = observer(function DialPad({
  field,
  typed,
  isLast,
  onType,
  onDial,
  busy,
  refusal,
}: DialPadProps) {
  // A ref and no state, as the moment of the press changes nothing on screen and needs no redraw.
  const pressed = useRef(0)
  function press(key: string) {
    onType(withKey(field.current!, key))
    // A press can take the focus to the key; back in the field, the person can go on typing or
    // call with Enter.
    field.current!.focus()
  }
  // The pad is drawn anew after each call.
  useEffect(() => {
    // The whole number is selected, so the next digit replaces it instead of being added to its
    // end.
    if (isLast) field.current!.setSelectionRange(0, typed.length)
  }, [])
  return (
    <form
      id="phone-ph"
      className={styles.pad}
      onSubmit={event => {
        // Otherwise the browser would send the form itself and load the page anew.
        event.preventDefault()
        if (!busy && !refusal) onDial()
      }}
    >
      <TextInput
        ref={field}
        id="displayText"
        classNames={{ input: styles.number }}
        size="md"
        aria-label={t('number')}
        placeholder="123 45 67"
        autoComplete="off"
        inputMode="tel"
        maxLength={100}
        value={typed}
        onMouseDown={markWhole}
        onChange={event => onType(event.currentTarget.value)}
      />
      <div className={styles.keys}>
        {order.map(key => (
          <UnstyledButton
            key={key}
            id={`${key}` === '0' ? 'longPressZero' : undefined}
            onPointerDown={() => {
              pressed.current = performance.now()
            }}
            onClick={({ detail }) => {
              // A click from the keyboard has a detail of 0 and no pointer press before it, so the
              // stored time would mean nothing. With a pointer, a press at 5000 and a click at
              // 6200 make 1200 ms, which gives "+" on the zero; a click at 5400 gives "0".
              const isLong = detail > 0 && performance.now() - pressed.current >= longPress
              press(`${key}` === '0' && isLong ? '+' : `${key}`)
            }}
          >
            {key}
            <small aria-hidden>{keys[key]}</small>
          </UnstyledButton>
        ))}
      </div>
      <Tooltip label={refusal && t(refusal)} disabled={!refusal} multiline maw={260}>
        <div>
          <SaveButton
            id="btn-call"
            type="submit"
            size="md"
            fullWidth
            busy={busy}
            disabled={!!refusal}
            leftSection={<IconPhone />}
          >
            {t('call')}
          </SaveButton>
        </div>
      </Tooltip>
    </form>
  )
})
