import { getCallableNumber } from 'model/platform/phones'

/** What an exchange gets for a number as people write it; nothing for a text that is none. */
export function numberToDial(typed: string): string {
  const number = typed.trim()
  // A code for the exchange follows a number, and changes with a single sign.
  if (/[*#]/.test(number)) return /^[+-]?\d[\d *#()+-]*$/.test(number) ? number : ''
  return getCallableNumber(number)
}
