/*
 * Gives the signed-out screens a common form, with a tab title, a heading, fields and links.
 * AccountForm runs onSubmit and then moves the focus to the first field marked as invalid.
 * AccountField supplies that mark: an error given to TextInput sets aria-invalid on its input.
 */
import { TextInput, type TextInputProps } from '@mantine/core'
import { useTabTitle } from 'client/ui/useTabTitle'
import type { FormEvent, ReactNode } from 'react'
import { flushSync } from 'react-dom'
import styles from './AccountForm.module.css'

interface AccountFormProps {
  title: string
  about?: string
  className?: string
  onSubmit(): void
  children: ReactNode
  links?: ReactNode
}

/** The form of one signed-out screen. */
export function AccountForm({ title, about, className = '', onSubmit, children, links }: AccountFormProps) {
  useTabTitle(title)
  const submit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    // Renders the state that onSubmit sets before the next line looks for invalid fields. Without
    // it the search would still see the old fields. Errors that arrive later, after an answer, do
    // not move the focus.
    flushSync(onSubmit)
    event.currentTarget.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()
  }
  return (
    <>
      <h1 className={styles.title}>{title}</h1>
      {about && <p className={styles.about}>{about}</p>}
      <form className={`${styles.form} ${className}`} onSubmit={submit} noValidate>
        {children}
      </form>
      <div className={styles.links}>{links}</div>
    </>
  )
}

interface AccountFieldProps extends Omit<TextInputProps, 'onChange' | 'error'> {
  id: string
  label: string
  value: string
  onChange(value: string): void
  isWrong?: boolean
  /** What is wrong, when a sentence helps. */
  problem?: string
}

/**
 * The remaining props are spread last, so a caller can override the size or the placeholder.
 */
export function AccountField({ id, label, value, onChange, isWrong, problem, ...input }: AccountFieldProps) {
  return (
    <div className={styles.field}>
      <label className="label_input" htmlFor={id}>
        {label}
      </label>
      <TextInput
        id={id}
        size="md"
        value={value}
        placeholder={label}
        onChange={event => onChange(event.currentTarget.value)}
        error={problem ?? isWrong}
        classNames={{ input: isWrong ? 'error' : '' }}
        {...input}
      />
    </div>
  )
}
