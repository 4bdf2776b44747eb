import { Textarea, type TextareaProps, TextInput, type TextInputProps } from '@mantine/core'
import { useMergedRef } from '@mantine/hooks'
import { t } from 'client/platform/texts'
import { type Ref, useRef, useState } from 'react'
import { useTyping } from './typing'

interface Limited<Element> {
  value: string
  maxLength: number
  ref?: Ref<Element>
}

/** Of a text that becomes too long nothing is cut: the field says so, and no form is saved with it. */
function useLimit<Element extends HTMLElement>({ value, maxLength, ref }: Limited<Element>) {
  const input = useRef<Element>(null)
  const [stored] = useState(value)
  const isTooLong = value !== stored && value.trim().length > maxLength
  useTyping(input, () => !isTooLong)
  return { ref: useMergedRef(input, ref), wrong: isTooLong && t('longestText', { max: maxLength }) }
}

/** A line of text with a greatest length. */
export function LimitedText({ maxLength, error, ...field }: TextInputProps & Limited<HTMLInputElement>) {
  const { ref, wrong } = useLimit({ ...field, maxLength })
  return <TextInput {...field} ref={ref} error={wrong || error} />
}

/** Several lines with a greatest length together. */
export function LimitedLines({ maxLength, error, ...field }: TextareaProps & Limited<HTMLTextAreaElement>) {
  const { ref, wrong } = useLimit({ ...field, maxLength })
  return <Textarea {...field} ref={ref} error={wrong || error} />
}
