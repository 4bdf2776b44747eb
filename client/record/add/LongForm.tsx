import type { ReactNode } from 'react'
import type { OpenRecordForm } from './useRecordForm'

interface LongFormProps {
  form: Pick<OpenRecordForm, 'element' | 'isHeld'>
  id?: string
  className?: string
  /** For a short one, which has a button of its own or is sent with Enter. */
  onSend?(): unknown
  children: ReactNode
}

/** Fields whose buttons stand elsewhere. Enter sends nothing: somebody who types a long form has not finished with one field. */
export const LongForm = ({ form, onSend, ...props }: LongFormProps) => (
  <form
    ref={form.element}
    inert={form.isHeld}
    noValidate
    onSubmit={event => {
      event.preventDefault()
      onSend?.()
    }}
    {...props}
  />
)
