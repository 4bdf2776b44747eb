import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { beginningOf } from './beginningOf'
import styles from './FoldedText.module.css'

/** A text as it was typed; of a long one the beginning, until somebody wants the rest. */
export const FoldedText = observer(function FoldedText({ text }: { text: string }) {
  const [isOpen, setOpen] = useState(false)
  const beginning = beginningOf(text)
  return (
    <div>
      <p className={styles.text} data-folded={(beginning && !isOpen) || undefined}>
        {beginning && !isOpen ? `${beginning}…` : text}
      </p>
      {beginning && (
        <button type="button" className={styles.more} aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
          {t(isOpen ? 'showLess' : 'showMore')}
        </button>
      )}
    </div>
  )
})
