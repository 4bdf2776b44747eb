import { emailAddress } from 'model/platform/emailAddress'
import { isPhoneNumber } from 'model/platform/phones'
import { readAmount } from 'model/platform/prices'
import type {
  CustomFieldDefinition,
  CustomFieldKind,
  CustomFieldOption,
  CustomFieldSettings,
} from 'model/record/customFields'
import { offeredOptions } from 'model/record/customFieldValues'
import type { WebFormField, WebFormRecord } from './webForms'

/** A question as a visitor sees it. */
export interface Question extends Pick<WebFormField, '_id' | 'required' | 'type' | 'content' | 'value'> {
  /** What is typed, or how an option is chosen. */
  input: 'text' | 'tel' | 'email' | 'number' | 'url' | 'longText' | 'select' | 'radio' | 'checkbox'
  options: CustomFieldOption[]
  /** A field of the company's own has it. */
  definition?: CustomFieldDefinition
}

const builtIn: Record<string, Question['input']> = { name: 'text', mobile: 'tel', formEmail: 'email', note: 'longText' }

/** What methods call the fields that the company has given to the records of a question. */
export const ownFieldKinds = { contact: 'contact', company: 'companies', lead: 'leads' } as const satisfies Record<
  WebFormField['type'],
  CustomFieldKind
>

const chosenBy = ({ type, multi, content = 'text' }: CustomFieldDefinition): Question['input'] =>
  (
    ({
      input: content,
      textarea: 'longText',
      radiobox: 'radio',
      checkbox: 'checkbox',
      select: multi ? 'checkbox' : 'select',
    }) as const
  )[type]

/** The field of the company's own that a question asks for. */
export const definitionOf = (
  { type, content }: Pick<WebFormField, 'type' | 'content'>,
  own: readonly CustomFieldSettings[],
) => own.find(settings => settings.type === ownFieldKinds[type])?.settings.find(field => field._id === content)

/** They have the order of the form. One about a field that the company has deleted is not asked any more. */
export const questionsOf = (
  { fields }: Pick<WebFormRecord, 'fields'>,
  own: readonly CustomFieldSettings[],
): Question[] =>
  fields.flatMap(({ _id, required, type, content, value }) => {
    const question = { _id, required, type, content, value }
    const known = builtIn[content]
    if (known) return { ...question, input: known, options: [] }
    const definition = definitionOf({ type, content }, own)
    return definition
      ? { ...question, input: chosenBy(definition), options: offeredOptions(definition), definition }
      : []
  })

/** What a visitor has typed or chosen, by the ids of the questions. */
export type Answers = Record<string, string[] | undefined>

/** What is wrong with an answer: a key of the texts for public forms. */
export function problemIn({ input, required, options }: Question, given: readonly string[] = []) {
  const typed = given.join('').trim()
  if (!typed) return required ? 'missing' : undefined
  // The company may have taken away what was chosen since the page was opened: that is no fault of the visitor.
  if (options.length > 0) return undefined
  if (input === 'tel') return isPhoneNumber(typed) ? undefined : 'wrongPhone'
  if (input === 'email') return emailAddress.test(typed) ? undefined : 'wrongEmail'
  // Whether it is a number is the same in every language.
  if (input === 'number') return readAmount(typed, 'en') === undefined ? 'wrongNumber' : undefined
  return undefined
}
