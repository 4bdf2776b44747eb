/*
 * Holds the lists that are the same for all companies: languages, currencies, countries,
 * industries and contact categories. They are all built at loading; country names come from the
 * runtime, the other names are written out here.
 */
import { translated } from 'backend/platform/sharedLists'
import { defaultCurrencyId } from 'model/platform/codes'
import type { CurrencyRecord, LanguageRecord } from 'model/platform/reference'

/** What all companies choose from. */

export const languages: LanguageRecord[] = [
  { _id: 'azerbaijani', attr: 'az', name: 'Azərbaycan dili' },
  { _id: 'russian', attr: 'ru', name: 'Русский' },
  { _id: 'english', attr: 'en', name: 'English' },
]

/**
 * The first _id is the shared constant that products and projects store as their currency, so it
 * must not be replaced by a text of its own.
 */
export const currencies: CurrencyRecord[] = [
  { _id: defaultCurrencyId, name: 'AZN', url: '/img/currency/azn.svg' },
  { _id: 'usDollar', name: 'USD', url: '/img/currency/usd.svg' },
  { _id: 'euro', name: 'EUR', url: '/img/currency/eur.svg' },
]

/**
 * The space at the end of the first part separates MY from DE; without it they would become one
 * code.
 */
const countryCodes =
  'AZ TR RU GE IR KZ UZ TM UA BY MD AE SA QA IL IQ EG MA IN PK LK CN JP KR VN ID TH MY ' +
  'DE AT CH FR IT ES PT NL BE GB IE DK SE NO FI EE LV LT PL CZ SK HU RO BG GR RS HR SI US CA MX BR AR CO CL AU NZ ZA'

const countryNames = new Intl.DisplayNames('az', { type: 'region' })
/**
 * The names depend on the language data of the runtime. A well-formed code without a name comes
 * back as the code itself, while a malformed one such as MYDE throws a RangeError and stops the
 * loading.
 */
export const countries = countryCodes.split(' ').map(_id => ({ _id, name: countryNames.of(_id)! }))

/**
 * The columns go by position: _id, Azerbaijani, English, Russian. Keep this order in new rows,
 * since all four are plain strings.
 */
export const industries = translated([
  ['trade', 'Ticarət', 'Trade', 'Торговля'],
  ['production', 'İstehsalat', 'Production', 'Производство'],
  ['construction', 'Tikinti', 'Construction', 'Строительство'],
  ['agriculture', 'Kənd təsərrüfatı', 'Agriculture', 'Сельское хозяйство'],
  ['transport', 'Nəqliyyat və logistika', 'Transport and logistics', 'Транспорт и логистика'],
  ['tourism', 'Turizm və otelçilik', 'Tourism and hotels', 'Туризм и гостиницы'],
  ['catering', 'Restoran və kafe', 'Restaurants and cafés', 'Рестораны и кафе'],
  ['technology', 'İnformasiya texnologiyaları', 'Information technology', 'Информационные технологии'],
  ['education', 'Təhsil', 'Education', 'Образование'],
  ['health', 'Səhiyyə', 'Health', 'Здравоохранение'],
  ['finance', 'Maliyyə və sığorta', 'Finance and insurance', 'Финансы и страхование'],
  ['services', 'Xidmət', 'Services', 'Услуги'],
])

export const contactCategories = translated([
  ['client', 'Müştəri', 'Client', 'Клиент'],
  ['possibleClient', 'Potensial müştəri', 'Possible client', 'Потенциальный клиент'],
  ['partner', 'Tərəfdaş', 'Partner', 'Партнёр'],
  ['supplier', 'Təchizatçı', 'Supplier', 'Поставщик'],
])
