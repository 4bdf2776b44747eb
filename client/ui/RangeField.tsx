/*
 * Draws two inputs that look like one field and edit a pair of texts. It keeps no text itself:
 * typing in one end calls `onChange` with a new pair, whose other end comes from the current
 * `value`. What the text means, and whether it is wrong, is settled by whoever passes the typing
 * props.
 */
import { Input, type InputWrapperProps } from '@mantine/core'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { type ComponentProps, useId } from 'react'
import styles from './RangeField.module.css'
import type { useReadable } from './typing'

/** Both ends as they are typed; an empty one is open. */
type Range = [from: string, to: string]

export interface RangeFieldProps extends Pick<InputWrapperProps, 'label' | 'description' | 'id'> {
  value: Range
  onChange(range: Range): void
  /** What the two are about, where no label says it. */
  title?: string
  /**
   * Each serves as the name and the id of its input, so both must be unique on the page.
   */
  names?: Range
}

interface ReadRangeProps
  extends RangeFieldProps,
    ReturnType<typeof useReadable>,
    Pick<ComponentProps<'input'>, 'onMouseDown'> {
  placeholders?: Range
  inputMode: 'decimal' | 'text'
}

/** From one value to another; whoever draws it says what can be read. */
export const RangeField = observer(function RangeField(props: ReadRangeProps) {
  // Whatever is not taken out here lands on both inputs; `ref` is taken out because it can hold
  // only one, the first.
  const { value, onChange, label, description, title, id, names, error, ref, placeholders, ...typing } = props
  const madeId = useId()
  // The label needs an id to point to, so the first input gets a made one where no names are
  // given.
  const firstId = names?.[0] ?? madeId
  // Without a title the spoken label is the name alone, with no dash before it.
  const end = (place: 0 | 1) => {
    const name = t(place === 0 ? 'least' : 'most')
    return (
      <input
        {...typing}
        ref={place === 0 ? ref : undefined}
        id={place === 0 ? firstId : names?.[1]}
        name={names?.[place]}
        aria-label={[title, name].filter(Boolean).join(' – ')}
        placeholder={placeholders?.[place] ?? name}
        autoComplete="off"
        value={value[place]}
        onChange={({ currentTarget: { value: typed } }) =>
          onChange(place === 0 ? [typed, value[1]] : [value[0], typed])
        }
      />
    )
  }
  return (
    <Input.Wrapper {...{ id, label, description, error }} labelProps={{ htmlFor: firstId }}>
      <Input component="div" className={styles.field} error={!!error}>
        {end(0)}
        <span aria-hidden>–</span>
        {end(1)}
      </Input>
    </Input.Wrapper>
  )
})
