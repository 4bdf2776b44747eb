import { TextInput, type TextInputProps } from '@mantine/core'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'

interface SecretFieldProps extends Omit<TextInputProps, 'type' | 'description'> {
  /** There is one. Nobody gets to see it, and an empty field keeps it. */
  isStored: boolean
  /** It was stored for another host or user name, so it has to be typed again. */
  isElsewhere?: boolean
  description?: string
}

/** Takes a password or a key of an outside service. */
export const SecretField = observer(function SecretField({
  isStored,
  isElsewhere = false,
  description,
  ...field
}: SecretFieldProps) {
  const isKept = isStored && !isElsewhere
  const about = isKept ? t('secretStored') : isStored && t('secretElsewhere')
  return (
    <TextInput
      description={(about || description) && [about, description].filter(Boolean).join(' ')}
      placeholder={isKept ? '••••••••' : undefined}
      {...field}
      type="password"
      required={field.required && !isKept}
      // A browser would offer the person's own password for this site.
      autoComplete="new-password"
      withAsterisk={field.withAsterisk && !isKept}
    />
  )
})
