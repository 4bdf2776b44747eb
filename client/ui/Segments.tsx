import type { ReactNode } from 'react'
import styles from './Segments.module.css'

interface SegmentsProps<Value> {
  /** What is chosen here, for those who cannot see it. */
  label: string
  value: Value
  onChange(value: Value): void
  /** `title` names an icon. */
  options: readonly { value: Value; label: ReactNode; title?: string; id?: string }[]
  className?: string
}

/** A choice between a few things, all in view. */
export function Segments<Value extends string | number>(props: SegmentsProps<Value>) {
  const { label, value, onChange, options, className = '' } = props
  return (
    <fieldset className={`${styles.segments} ${className}`} aria-label={label}>
      {options.map(option => (
        <button
          key={option.value}
          type="button"
          id={option.id}
          title={option.title}
          aria-label={option.title}
          aria-pressed={option.value === value}
          onClick={() => onChange(option.value)}
        >
          {option.label}
        </button>
      ))}
    </fieldset>
  )
}
