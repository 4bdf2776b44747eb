/*
 * Picks a merchant and, where `canAdd` is set, lets a missing one be made on the spot: the typed
 * name goes into the dialog, and the new entry comes back through the same `onChange` as a picked
 * one.
 */
import { AddEntry } from 'client/record/entries/addingTo'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { RecordPicker, type RecordPickerProps } from './RecordPicker'

interface MerchantPickerProps extends Omit<RecordPickerProps, 'kind' | 'onAddNew'> {
  /** Draws a "+" for a merchant that is missing. */
  canAdd?: boolean
}

/** Who was paid. */
export const MerchantPicker = observer(function MerchantPicker({ canAdd = false, ...props }: MerchantPickerProps) {
  // Closing only turns `opened` off, so the dialog stays mounted; another name changes its key and
  // starts it afresh.
  const [adding, setAdding] = useState<{ name: string; opened: boolean }>()
  return (
    <>
      <RecordPicker
        kind="merchant"
        {...props}
        onAddNew={canAdd ? name => setAdding({ name, opened: true }) : undefined}
      />
      {adding && (
        <AddEntry
          key={adding.name}
          of="merchant"
          called={adding.name}
          opened={adding.opened}
          onClose={() => setAdding({ ...adding, opened: false })}
          onAdded={(id, name) => props.onChange({ id, name })}
        />
      )}
    </>
  )
})
