import { TextInput, type TextInputProps } from '@mantine/core'
import { useDebouncedCallback } from '@mantine/hooks'
import { useAnswer } from 'client/platform/answer'
import { call } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { keyboardFor } from 'client/ui/keyboards'
import { required } from 'client/ui/required'
import { useTyping } from 'client/ui/typing'
import type { CallError } from 'live/CallError'
import { observer } from 'mobx-react-lite'
import { isUsername, takenTexts, type UniqueField } from 'model/people/account'
import { emailAddress } from 'model/platform/emailAddress'
import { isTooShort } from 'model/platform/passwords'
import { isPhoneNumber } from 'model/platform/phones'
import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'

/** What ties it to a form, and whatever a text field takes: its id, another label. */
interface AccountFieldProps extends Omit<TextInputProps, 'value' | 'onChange'> {
  value: string
  onChange(text: string): void
}

interface UniqueFieldProps extends AccountFieldProps {
  /** Whose account it is; left out: a new one. */
  userId?: string
}

export const FirstNameField = (props: AccountFieldProps) => (
  <CheckedField name="firstname" label={t('accounts.name')} required {...props} />
)

export const LastNameField = (props: AccountFieldProps) => (
  <CheckedField name="lastname" label={t('accounts.surname')} required {...props} />
)

export const PhoneField = (props: UniqueFieldProps) => (
  <CheckedField
    name="mobile"
    label={t('accounts.phone')}
    required
    {...keyboardFor('phones')}
    problemIn={typed => typed !== '' && !isPhoneNumber(typed) && t('accounts.patternPhone')}
    unique="mobile"
    {...props}
  />
)

export const EmailField = (props: UniqueFieldProps) => (
  <CheckedField
    name="email"
    label={t('accounts.emailKadr')}
    required
    {...keyboardFor('emails')}
    problemIn={typed => !emailAddress.test(typed.trim()) && t('accounts.patternEmail')}
    unique="email"
    {...props}
  />
)

export const UsernameField = (props: UniqueFieldProps) => (
  <CheckedField
    name="username"
    label={t('accounts.username')}
    required
    autoCapitalize="off"
    spellCheck={false}
    problemIn={typed => !isUsername(typed) && t('accounts.patternUsername')}
    unique="username"
    {...props}
  />
)

/** Where it is not required, an empty one leaves the password as it is. */
export const PasswordField = (props: AccountFieldProps) => (
  <CheckedField
    name="password"
    type="password"
    label={t('accounts.passwordKadr')}
    autoComplete="new-password"
    problemIn={typed => typed !== '' && isTooShort(typed) && t('accounts.sifrele_qisadir')}
    {...props}
  />
)

export const ConfirmationField = ({ password, ...props }: AccountFieldProps & { password: string }) => (
  <CheckedField
    name="confirmPassword"
    type="password"
    label={t('accounts.confirmpassword')}
    autoComplete="new-password"
    problemIn={typed => typed !== password && t('accounts.sifreler_uygun_deil')}
    {...props}
  />
)

/** What a refused save says about such a field, for the `refused` of its form. */
export function takenField({ error, reason = '' }: CallError): Record<string, string> | false {
  const text = takenTexts[reason as UniqueField]
  return text !== undefined && text === error && { [reason]: t(text) }
}

/** The same for a form that is saved by itself: `refused` of its save. */
export const marksTaken = (form: { setErrors(errors: Record<string, string>): void }) => (refusal: CallError) => {
  const errors = takenField(refusal)
  if (errors) flushSync(() => form.setErrors(errors))
  return !!errors
}

const questions = {
  username: 'checkExistUsername',
  email: 'checkExistEmail',
  mobile: 'checkExistMobileNumber',
} as const satisfies Record<UniqueField, string>

/** Somebody who types no letter for so long, in milliseconds, has come to an end, or does not know what is wrong. */
const pause = 500

interface CheckedFieldProps extends UniqueFieldProps {
  problemIn?(typed: string): string | false
  /** No two people have the same. */
  unique?: UniqueField
}

/** What is wrong with a text stands under it as soon as one pauses, goes when it is right, and stops a save. */
const CheckedField = observer(function CheckedField(props: CheckedFieldProps) {
  const { value, onChange, error, problemIn = () => false, unique, userId, ...field } = props
  const input = useRef<HTMLInputElement>(null)
  /** The last text at which somebody has paused. */
  const [read, setRead] = useState<string>()
  const [taken, setTaken] = useState<string>()
  const readSoon = useDebouncedCallback(setRead, pause)

  const wrong = (typed: string) => {
    if (field.required && !typed.trim()) return required(String(field.label))
    return problemIn(typed) || (unique !== undefined && typed === taken && t(takenTexts[unique]))
  }
  useTyping(input, () => {
    flushSync(() => setRead(value))
    return !wrong(value)
  })
  useAnswer(
    async () => {
      if (!unique || !read?.trim() || problemIn(read)) return undefined
      const isTaken = await call(questions[unique], read, ...(userId ? [userId] : []))
      return isTaken ? read : undefined
    },
    setTaken,
    [read],
  )
  const problem = (read !== undefined && wrong(read) && wrong(value)) || error

  return (
    <TextInput
      autoComplete="off"
      {...field}
      ref={input}
      value={value}
      error={problem}
      classNames={{ input: problem ? 'error' : '' }}
      onChange={({ currentTarget }) => {
        onChange(currentTarget.value)
        readSoon(currentTarget.value)
      }}
    />
  )
})
