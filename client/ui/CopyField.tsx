import { Button, Textarea, type TextareaProps } from '@mantine/core'
import { IconCopy } from '@tabler/icons-react'
import { showAlert } from 'client/platform/alerts'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { useRef } from 'react'
import styles from './CopyField.module.css'

interface CopyFieldProps extends TextareaProps {
  value: string
  /** Draws a button that copies it, with this id. */
  copyId?: string
}

/** An address, a key or a piece of code to be taken elsewhere: a click into it selects all of it. */
export const CopyField = observer(function CopyField({ value, copyId, ...field }: CopyFieldProps) {
  const input = useRef<HTMLTextAreaElement>(null)

  async function copy() {
    input.current!.select()
    if (await isCopied(value)) showAlert('success', t('copied'))
    else showAlert('danger', t('webForm.copyFailed'))
  }

  return (
    <div className={styles.field}>
      <Textarea
        {...field}
        ref={input}
        classNames={{ input: styles.text }}
        value={value}
        readOnly
        autosize
        spellCheck={false}
        onFocus={event => event.currentTarget.select()}
      />
      {copyId && (
        <Button id={copyId} variant="default" leftSection={<IconCopy />} onClick={() => void copy()}>
          {t('copy')}
        </Button>
      )}
    </div>
  )
})

/** Without https browsers offer only the old way, which copies what is selected. */
async function isCopied(text: string): Promise<boolean> {
  try {
    if (!navigator.clipboard) return document.execCommand('copy')
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    return false
  }
}
