import dayjs from 'dayjs'
import 'dayjs/locale/az'
import 'dayjs/locale/ru'
import i18next from 'i18next'
import { observable, runInAction } from 'mobx'
import type { LanguageCode } from 'model/platform/reference'
import { textOptions } from 'model/platform/textOptions'
import type { english } from 'texts/english'
import { firstEnglish } from 'texts/firstEnglish'

/** A key of the English table; the plural forms of one text count as one key. */
export type TextKey = KeysOf<typeof english & typeof firstEnglish>

type KeysOf<Table, Path extends string = ''> = {
  [Key in keyof Table & string]: Table[Key] extends string
    ? `${Path}${WithoutPlural<Key, keyof Table>}`
    : KeysOf<Table[Key], `${Path}${Key}.`>
}[keyof Table & string]

type WithoutPlural<Key extends string, Siblings> = Key extends `${infer Name}_one`
  ? Name
  : Key extends `${infer Name}_other`
    ? `${Name}_one` extends Siblings
      ? Name
      : Key
    : Key

interface Named {
  /** Fills `__count__` and chooses the plural form. */
  count?: number
  /** Takes this one text from another language. */
  lng?: LanguageCode
  /** Of whom the text speaks, for languages that have a form for each: `added_male` and `added_female`. */
  gender?: 'male' | 'female'
  [name: string]: string | number | undefined
}
type Values = (string | number | Named)[]

/** The interface language, whose texts follow as soon as they have arrived, and the one that dates are written in. */
export const language = observable({ current: 'az' as LanguageCode, ofDates: 'en' as LanguageCode })

/** What the texts on screen are written in: until a new language has arrived, the one before stays. */
const shown = observable.box<LanguageCode>('en')

const table = i18next.createInstance()
table.init({
  ...textOptions,
  lng: 'en',
  resources: { en: { translation: firstEnglish } },
})

/** Whether English has arrived as a whole. What may be read before the sign-in is there from the start. */
const isComplete = observable.box(false)

export async function loadEnglish() {
  const { english } = await import('texts/english')
  table.addResourceBundle('en', 'translation', english)
  runInAction(() => isComplete.set(true))
}

/**
 * The text of a key in the interface language, else in English. Positional values fill `%s`, named ones `__name__`:
 * `t('task.notifyTaskLead', { nameTask, teyinati })`. Inside an `observer` it is drawn again after a switch.
 */
export const t = (key: TextKey, ...values: Values): string => textOf(key, ...values)

/** The same for keys that are put together at run time. An unknown key is shown as it is. */
export function textOf(key: string, ...values: Values): string {
  const { count, lng = shown.get(), gender, ...named } = values.find(value => typeof value === 'object') ?? {}
  const positional = values.filter(value => typeof value !== 'object')
  if (lng !== shown.get()) void arrival(lng)
  // `replace` keeps a value called "context" or "ns" from being taken for an option.
  const text: unknown = table.t(key, {
    lng,
    count,
    context: gender,
    replace: { ...named, count },
    nest: false,
    returnObjects: true,
  })
  // A text that is not there comes back as its key.
  if (text === key && !isComplete.get()) loadEnglish().catch(console.error)
  if (typeof text !== 'string') return key
  return positional.length ? text.replaceAll('%s', () => String(positional.shift() ?? '')) : text
}

/** Also one that has a form for each number. */
export const hasText = (key: string): boolean =>
  [key, `${key}_other`].some(each => typeof table.getResource('en', 'translation', each) === 'string')

/** Switches the texts alone. Resolves when they can be read. */
export async function showLanguage(code: LanguageCode) {
  document.documentElement.lang = code
  runInAction(() => {
    language.current = code
  })
  await arrival(code)
  if (language.current === code && table.hasResourceBundle(code, 'translation')) runInAction(() => shown.set(code))
}

/** Switches texts and dates, and notes the choice on this device. */
export function setLanguage(code: LanguageCode) {
  dayjs.locale(code)
  runInAction(() => {
    language.ofDates = code
  })
  try {
    localStorage.setItem('lang', code)
  } catch {
    // Some browsers refuse storage in private windows.
  }
  return showLanguage(code)
}

/** What this device spoke last. */
export const lastLanguage = () => (localStorage.getItem('lang') as LanguageCode | null) ?? undefined

const arrivals = new Map<LanguageCode, Promise<void>>([['en', Promise.resolve()]])

function arrival(code: LanguageCode): Promise<void> {
  const known = arrivals.get(code)
  if (known) return known
  const request = fetchTexts(code).catch(() => {
    // The next switch asks again.
    arrivals.delete(code)
  })
  arrivals.set(code, request)
  return request
}

async function fetchTexts(code: LanguageCode) {
  const answer = await fetch(`/tap-i18n/${code}.json`)
  if (!answer.ok) throw new Error(`No texts for "${code}"`)
  table.addResourceBundle(code, 'translation', await answer.json())
}
