/*
 * Shows a percentage in a field that saves itself on Enter or when the focus leaves it. While
 * somebody types, typed hides the percent from the props. Then keep checks the text and passes it
 * to choose, which saves it through method, and afterwards the props show again.
 */
import { readAmount } from 'client/platform/numbers'
import { canEdit } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import { AmountField } from 'client/ui/AmountField'
import { useLastChoice } from 'client/ui/useLastChoice'
import { observer } from 'mobx-react-lite'
import type { MethodTaking } from 'model/api'
import { recordKinds, type StagedKind } from 'model/record/recordKinds'
import { type CSSProperties, useState } from 'react'
import styles from './NowPanel.module.css'

interface PercentFieldProps {
  kind: StagedKind
  id: string
  percent: number | undefined
  method: MethodTaking<[id: string, percent: number | null]>
  texts: Record<'label' | 'done', TextKey>
}

/** How probable success is. Empty takes the figure away. */
export const PercentField = observer(function PercentField({ kind, id, percent, method, texts }: PercentFieldProps) {
  /** Only until it is saved: after that the field follows what colleagues do. */
  const [typed, setTyped] = useState<string>()
  const [isWrong, setWrong] = useState(false)
  const { save } = useSave()
  // A missing percentage and 0 count as the same: both start as 0 here, and 0 is sent as null.
  const { choose } = useLastChoice(percent ?? 0, next => save(method, [id, next || null], { done: texts.done }))
  // An emptied field is an empty string, not undefined, so it stays empty and does not jump back
  // to the old figure.
  const text = typed ?? (percent ? String(percent) : '')
  async function keep() {
    // Leaving the field without having typed saves nothing.
    if (typed === undefined) return
    // Fractions are cut off, so 45.9 becomes 45. Blank text gives 0, and text that cannot be read
    // gives NaN.
    const next = Math.trunc(typed.trim() ? (readAmount(typed) ?? Number.NaN) : 0)
    // Written as a negation because NaN fails both comparisons and must end up here as well.
    if (!(next >= 0 && next <= 100)) return setWrong(true)
    await choose(next)
    // Whoever typed on during the saving keeps the newer text; only the text that was saved is
    // dropped.
    setTyped(now => (now === typed ? undefined : now))
  }
  return (
    <AmountField
      id="perc_value_profile"
      className={`leadPercentage ${styles.percent}`}
      aria-label={t(texts.label)}
      isPercent
      disabled={!canEdit(recordKinds[kind].module, kind === 'deal' ? 'lead_perc' : 'project_perc')}
      style={{ '--digits': text.length } as CSSProperties}
      value={text}
      error={isWrong && t('percentWrong')}
      onChange={text => {
        setTyped(text)
        setWrong(false)
      }}
      onBlurCapture={keep}
      onKeyDown={event => {
        if (event.key === 'Enter') void keep()
      }}
    />
  )
})
