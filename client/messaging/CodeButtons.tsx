import { Button } from '@mantine/core'
import { type TextKey, t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { allMergeCodes, type MergeCode } from 'model/platform/mergeCodes'
import styles from './CodeButtons.module.css'

interface CodeButtonsProps {
  codes?: readonly MergeCode[]
  buttonClass?: string
  onPick(code: string): void
}

/** Codes that each receiver gets with a name of his own in their place. */
export const CodeButtons = observer(function CodeButtons({
  codes = allMergeCodes,
  buttonClass,
  onPick,
}: CodeButtonsProps) {
  return (
    <div className={styles.codes}>
      {codes.map(({ _id, code, name }) => (
        <Button
          key={_id}
          id={_id}
          className={buttonClass}
          variant="default"
          size="compact-sm"
          title={t(name as TextKey)}
          // The cursor stays where it is in the text.
          onMouseDown={event => event.preventDefault()}
          onClick={() => onPick(code)}
        >
          {code}
        </Button>
      ))}
    </div>
  )
})
