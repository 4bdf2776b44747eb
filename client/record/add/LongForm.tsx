import { putKeyboardAway } from 'client/ui/keyboards'
import type { ReactNode } from 'react'
import type { OpenRecordForm } from './useRecordForm'

interface LongFormProps {
  form: Pick<OpenRecordForm, 'element' | 'isHeld'>
  id?: string
  className?: string
  /** For short settings, which Enter saves. */
  onSend?(): unknown
  children: ReactNode
}

/**
 * Enter sends nothing: somebody who types a long form has not finished with one field, and what has gone to a customer does
 * not come back. So its button is no `submit`.
 */
export const LongForm = ({ form, onSend, ...props }: LongFormProps) => (
  <form
    ref={form.element}
    inert={form.isHeld}
    noValidate
    onSubmit={event => {
      event.preventDefault()
      onSend?.()
    }}
    onKeyDown={onSend ? undefined : putKeyboardAway}
    {...props}
  />
)
