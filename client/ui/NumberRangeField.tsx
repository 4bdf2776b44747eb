/*
 * Hands a range field its typing props, made from the current value; they win over props of the
 * same name.
 */
import { observer } from 'mobx-react-lite'
import { RangeField, type RangeFieldProps } from './RangeField'
import { useTypedAmounts } from './useTypedAmounts'

/** Two inputs, from one amount to another. */
export const NumberRangeField = observer(function NumberRangeField(props: RangeFieldProps) {
  return <RangeField {...props} {...useTypedAmounts(props.value)} inputMode="decimal" />
})
