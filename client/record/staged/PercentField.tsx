/*
 * Lets the probability of a deal or project be typed and stores it when the field loses focus.
 * `typed` is the draft and `stored` the text of the figure that came in as a prop; `keep` compares
 * the two and calls the method it was given only where they differ.
 */
import { canEdit } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import { AmountField } from 'client/ui/AmountField'
import { observer } from 'mobx-react-lite'
import type { MethodTaking } from 'model/api'
import { readAmount } from 'model/platform/prices'
import { recordKinds } from 'model/record/recordKinds'
import type { StagedKind } from 'model/record/staged'
import { useState } from 'react'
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
  // 0 and `undefined` both show as an empty field.
  const stored = percent ? String(percent) : ''
  const [typed, setTyped] = useState(stored)
  const { busy, save } = useSave()
  async function keep() {
    const percent = readAmount(typed)
    // Text that cannot be read as a number stays in the field and is not sent. An empty field goes
    // on and counts as 0.
    if (typed.trim() && percent === undefined) return
    const next = Math.trunc(percent ?? 0)
    // Compared after the fraction is cut off: with "12" stored, "12.7" becomes 12, nothing is sent
    // and the field shows "12" again.
    if (String(next || '') === stored) return setTyped(stored)
    // 0 is sent as `null`, which clears the figure. When saving fails, the stored figure comes
    // back.
    if (!(await save(method, [id, next || null], { done: texts.done }))) setTyped(stored)
  }
  return (
    <AmountField
      id="perc_value_profile"
      className={styles.percent}
      aria-label={t(texts.label)}
      rightSection="%"
      rightSectionPointerEvents="none"
      disabled={busy || !canEdit(recordKinds[kind].module, kind === 'deal' ? 'lead_perc' : 'project_perc')}
      value={typed}
      onChange={setTyped}
      onBlurCapture={keep}
    />
  )
})
