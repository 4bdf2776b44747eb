import type { ComponentProps, ReactNode } from 'react'
import styles from './Segments.module.css'

/** Anything besides goes to the button. */
interface Segment<Value> extends Omit<ComponentProps<'button'>, 'value'> {
  value: Value
  label: ReactNode
}

interface SegmentsProps<Value> {
  /** What is chosen here, for those who cannot see it. */
  label: string
  value: Value
  onChange(value: Value): void
  options: readonly Segment<Value>[]
  className?: string
}

/** A choice between a few things, all in view. */
export function Segments<Value extends string | number>(props: SegmentsProps<Value>) {
  const { label, value: chosen, onChange, options, className = '' } = props
  return (
    <fieldset className={`${styles.segments} ${className}`} aria-label={label}>
      {options.map(({ value, label, ...button }) => (
        <button key={value} type="button" {...button} aria-pressed={value === chosen} onClick={() => onChange(value)}>
          {label}
        </button>
      ))}
    </fieldset>
  )
}
