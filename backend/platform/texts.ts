import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import type { i18n } from 'i18next'
import { type LanguageCode, languageCodes } from 'model/platform/reference'
import { textOptions } from 'model/platform/textOptions'

const folder = join(import.meta.dirname, '../../texts')
interface NamedValues {
  gender?: 'male' | 'female'
  count?: number
  [name: string]: string | number | undefined
}
type Texts = { [key: string]: string | Texts }

const tables = new Map(languageCodes.map(language => [language as string, readTexts(language)]))

const packed = new Map<string, ReturnType<typeof pack>>()

/** One language's whole table as browsers fetch it, compressed: namespaces nested, root-level keys at the top. */
export function packedTexts(language: string) {
  const table = tables.get(language)
  if (table && !packed.has(language)) packed.set(language, pack(table))
  return packed.get(language)
}

function pack(table: Texts) {
  const texts = gzipSync(JSON.stringify(table))
  return { texts, etag: `"${createHash('sha256').update(texts).digest('base64url')}"` }
}

/** Texts that the back-end itself writes, such as mails; each "%s" takes the next value. */
export function textIn(language = 'az') {
  return (key: string, ...values: string[]): string => {
    const text = [language, 'en'].map(code => textAt(tables.get(code), key)).find(found => found !== undefined) ?? key
    return text.replaceAll('%s', () => values.shift() ?? '')
  }
}

/** The same for what people also read on their screens: places have names, and there is a form for each gender or number. */
export async function namedText(language: LanguageCode = 'az', key: string, { gender, count, ...named }: NamedValues) {
  screenTexts ??= openScreenTexts()
  return (await screenTexts).t(key, { lng: language, context: gender, count, replace: { ...named, count } })
}

let screenTexts: Promise<i18n> | undefined

async function openScreenTexts() {
  const { createInstance } = await import('i18next')
  const resources = Object.fromEntries([...tables].map(([language, translation]) => [language, { translation }]))
  const table = createInstance()
  await table.init({ ...textOptions, resources })
  return table
}

function textAt(table: Texts | undefined, key: string): string | undefined {
  const found = key
    .split('.')
    .reduce<Texts | string | undefined>((at, name) => (typeof at === 'object' ? at[name] : undefined), table)
  return typeof found === 'string' ? found : undefined
}

function readTexts(language: string): Texts {
  const table: Texts = {}
  for (const file of readdirSync(join(folder, language))) {
    const texts = JSON.parse(readFileSync(join(folder, language, file), 'utf8'))
    if (file === 'root.json' || file === 'start.json') Object.assign(table, texts)
    else table[file.replace('.json', '')] = texts
  }
  return table
}
