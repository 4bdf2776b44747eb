import type { FieldError } from './schema'

/** The text under a refused field, below "validationErrors."; `name` stands for its label, `count` for the broken bound. */
const texts: Record<FieldError['type'], string> = {
  required: 'required',
  minCount: 'required',
  minString: 'minString',
  maxString: 'maxString',
  minNumber: 'minNumber',
  maxNumber: 'maxNumber',
  regEx: 'regEx',
  expectedType: 'expectedType',
  notAllowed: 'expectedType',
  invalid: 'expectedType',
  minDate: 'invalidDate',
  maxDate: 'invalidDate',
  maxCount: 'expectedType',
}

type Translate = (key: string, places?: { name: string; count?: number }) => string

/** The message that stands under each refused field. `labels` begins the text keys of the fields' labels, as in "expense.amount". */
export function mapErrors(errors: FieldError[], labels: string, translate: Translate): Record<string, string> {
  const messages: Record<string, string> = {}
  for (const { name, type, min, max } of errors) {
    // The label of "phones.0.number" is that of all numbers.
    const label = translate(`${labels}.${name.replace(/\.\d+/g, '')}`)
    messages[name] ??= translate(`validationErrors.${texts[type]}`, { name: label, count: max ?? min })
  }
  return messages
}
