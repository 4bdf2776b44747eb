import { putKeyboardAway } from 'client/ui/keyboards'
import type { ReactNode } from 'react'
import type { OpenRecordForm } from './useRecordForm'

interface FormProps {
  form: Pick<OpenRecordForm, 'element' | 'isHeld'>
  id?: string
  className?: string
  /** A short form has it: Enter sends that. */
  onSend?(): unknown
  children: ReactNode
}

/**
 * The fields of a form. Enter sends no long one: somebody who types it has not finished with one field, and what has
 * gone to a customer does not come back. So its button is no `submit`.
 */
export const Form = ({ form, onSend, ...props }: FormProps) => (
  <form
    ref={form.element}
    inert={form.isHeld}
    noValidate
    onSubmit={event => {
      event.preventDefault()
      // React would tell the form that a dialog was opened from, and that one would be sent too.
      event.stopPropagation()
      onSend?.()
    }}
    onKeyDown={onSend ? undefined : putKeyboardAway}
    {...props}
  />
)
