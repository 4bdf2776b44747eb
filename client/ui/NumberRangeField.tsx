import { Input } from '@mantine/core'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useId } from 'react'
import styles from './rangeField.module.css'
import { useTypedAmounts } from './useTypedAmounts'

/** Both ends as they are typed; an empty one is open. */
export type NumberRange = [from: string, to: string]

interface NumberRangeFieldProps {
  value: NumberRange
  onChange(range: NumberRange): void
  label?: ReactNode
  /** What the two are about, where no label says it. */
  title?: string
  id?: string
  names?: NumberRange
}

/** From one amount to another. */
export const NumberRangeField = observer(function NumberRangeField({
  value,
  onChange,
  label,
  title,
  id,
  names,
}: NumberRangeFieldProps) {
  const madeId = useId()
  const firstId = names?.[0] ?? madeId
  const { error, ref, ...typing } = useTypedAmounts(value)
  const end = (place: 0 | 1) => (
    <input
      {...typing}
      ref={place === 0 ? ref : undefined}
      id={place === 0 ? firstId : names?.[1]}
      name={names?.[place]}
      inputMode="decimal"
      aria-label={[title, t(place === 0 ? 'least' : 'most')].filter(Boolean).join(' – ')}
      placeholder={t(place === 0 ? 'least' : 'most')}
      autoComplete="off"
      value={value[place]}
      onChange={({ currentTarget: { value: typed } }) => onChange(place === 0 ? [typed, value[1]] : [value[0], typed])}
    />
  )
  return (
    <Input.Wrapper id={id} label={label} labelProps={{ htmlFor: firstId }} error={error}>
      <Input component="div" className={styles.field} error={!!error}>
        {end(0)}
        <span aria-hidden>–</span>
        {end(1)}
      </Input>
    </Input.Wrapper>
  )
})
