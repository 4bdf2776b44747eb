/** How criteria say that a key is not asked for. */
export const isNothing = (value: unknown) =>
  [undefined, null, '', 'none', Number.NaN].includes(value as string) || (Array.isArray(value) && value.length === 0)
