/** The document with the texts at these paths replaced; through a list, in all its entries. */
export function mapTexts<Doc extends object>(
  document: Doc,
  paths: readonly string[] = [],
  change: (text: string) => string,
): Doc {
  return paths.reduce((changed, path) => mapAt(changed, path.split('.'), change) as Doc, document)
}

function mapAt(value: unknown, [name, ...rest]: string[], change: (text: string) => string): unknown {
  if (name === undefined) return typeof value === 'string' ? change(value) : value
  if (Array.isArray(value)) return value.map(entry => mapAt(entry, [name, ...rest], change))
  if (typeof value !== 'object' || value === null || !(name in value)) return value
  return { ...value, [name]: mapAt((value as Record<string, unknown>)[name], rest, change) }
}
