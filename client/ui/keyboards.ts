const address = { autoCapitalize: 'off', autoCorrect: 'off' } as const

/** What a phone brings up for what is typed into such a field of a record. */
const keyboards = {
  phones: { inputMode: 'tel' },
  emails: { inputMode: 'email', ...address },
  social: { inputMode: 'url', ...address },
  web_site: { inputMode: 'url', ...address },
} as const

/** By the name of the field, or the path to what is typed: "phones" and "phones.number". */
export const keyboardFor = (path: string) => keyboards[path.split('.')[0] as keyof typeof keyboards]
