import { z } from 'zod'
import { Id, optionalText, record, text } from './schema'

export const languageCodes = ['az', 'en', 'ru'] as const
export type LanguageCode = (typeof languageCodes)[number]

export const LanguageRecord = record({ _id: Id, attr: z.enum(languageCodes), name: text() })
export type LanguageRecord = z.infer<typeof LanguageRecord>

export const CurrencyRecord = record({
  _id: Id,
  name: text(),
  /** Its picture in the dashboard's currency picker. */
  url: optionalText(),
})
export type CurrencyRecord = z.infer<typeof CurrencyRecord>

export const CountryRecord = record({ _id: Id, name: text() })
export type CountryRecord = z.infer<typeof CountryRecord>

/** An entry that the service names in every language. */
export const TranslatedRecord = record({
  _id: Id,
  name: text(),
  i18n: z.partialRecord(z.enum(languageCodes), record({ name: text() })).optional(),
  /** Its place in the list. */
  index: z.number().optional(),
})
export type TranslatedRecord = z.infer<typeof TranslatedRecord>

export const nameIn = ({ name, i18n }: TranslatedRecord, language: LanguageCode = 'az') =>
  i18n?.[language]?.name ?? name
