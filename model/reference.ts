import { z } from 'zod'
import { CreatedAt, Id, optionalText, record, text } from './schema'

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

/** Something that happened, as the person it concerns is told. The other fields fill the places of the text. */
export const NotificationRecord = record({
  _id: Id,
  /** Names the kind of record and what happened to it. */
  lng_key: text(),
  /** The record that it is about. */
  main_link: optionalText(),
  read: z.boolean().default(false),
  createdAt: CreatedAt,
  user: optionalText(),
  object: optionalText(),
  task: optionalText(),
  newPipe: optionalText(),
  oldPipe: optionalText(),
  newLine: optionalText(),
  oldLine: optionalText(),
  context: optionalText(),
  /** Minutes. */
  remindTime: z.number().optional(),
  form_name: optionalText(),
  lead_name: optionalText(),
})
export type NotificationRecord = z.infer<typeof NotificationRecord>
