import { isDesktop } from 'client/platform/device'
import type { KeyboardEvent } from 'react'

const address = { autoCapitalize: 'off', autoCorrect: 'off' } as const

/** What a phone brings up for what is typed into such a field of a record. */
const keyboards = {
  phones: { inputMode: 'tel' },
  emails: { inputMode: 'email', ...address },
  social: { inputMode: 'url', ...address },
  web_site: { inputMode: 'url', ...address },
} as const

/** The keyboard by the name of the field, or the path to what is typed: "phones" and "phones.number". */
export const keyboardFor = (path: string) => keyboards[path.split('.')[0] as keyof typeof keyboards]

/** What people on phones press "return" for, unless the field has a use for it. */
export function putKeyboardAway({ key, target, currentTarget, defaultPrevented }: KeyboardEvent) {
  if (key !== 'Enter' || defaultPrevented || isDesktop()) return
  // Dialogs that were opened from the form tell it of their keys too.
  if (target instanceof HTMLInputElement && currentTarget.contains(target)) target.blur()
}
