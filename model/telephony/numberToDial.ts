import { getCallableNumber } from 'model/platform/phones'

/** What an exchange gets for a number as people write it; nothing for a text that is none. */
export function numberToDial(typed: string): string {
  const number = typed.trim()
  // A code for the exchange follows a number, and changes with a single sign.
  if (/[*#]/.test(number)) return /^[+-]?\d[\d *#()+-]*$/.test(number) ? number : ''
  return getCallableNumber(number)
}

/**
 * The last number stays in its field, to be called again or corrected. What is typed beside it takes its place; another
 * number that is pasted over it may have the same digits in it.
 */
export function withoutLast(typed: string, last: string): string {
  if (typed === last) return typed
  if (typed.startsWith(last)) return typed.slice(last.length)
  return typed.endsWith(last) ? typed.slice(0, -last.length) : typed
}
