/*
 * Wraps `RangeField` for text that `readDuration` can read, and lays its own error reading, help
 * text and placeholders over whatever the caller passed.
 */
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { readDuration } from 'model/platform/durations'
import { RangeField, type RangeFieldProps } from './RangeField'
import { useReadable } from './typing'

/** From one length of time to another, such as "20s" to "10m". */
export const DurationRangeField = observer(function DurationRangeField(props: RangeFieldProps) {
  // A blank end, "" or "  ", is not wrong; only text that `readDuration` gives undefined for is.
  const isWrong = (typed: string) => typed.trim() !== '' && readDuration(typed) === undefined
  const reading = useReadable(() => props.value.some(isWrong) && t('telephony.wrongDuration'))
  return (
    <RangeField
      {...props}
      {...reading}
      description={t('helpDuration')}
      placeholders={['20s', '10m']}
      inputMode="text"
    />
  )
})
