import { type TextKey, t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import type { RefObject } from 'react'
import styles from './SkipButton.module.css'

interface SkipButtonProps {
  text: TextKey
  /** Takes the focus, so it needs a `tabIndex`. */
  to: RefObject<HTMLElement | null>
}

/** For the keyboard alone: the way past what has many stops. */
export const SkipButton = observer(function SkipButton({ text, to }: SkipButtonProps) {
  return (
    <button type="button" className={styles.skip} onClick={() => to.current?.focus()}>
      {t(text)}
    </button>
  )
})
