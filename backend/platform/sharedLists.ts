import { defaultCurrencyId } from 'model/platform/codes'
import type { CurrencyRecord, LanguageCode, LanguageRecord, TranslatedRecord } from 'model/platform/reference'

// What all companies choose from. Records name it by its ids.

/** Entries that the service names in every language, in their order. */
const translated = (entries: [id: string, az: string, en: string, ru: string][]): TranslatedRecord[] =>
  entries.map(([_id, az, en, ru], index) => ({
    _id,
    name: en,
    i18n: { az: { name: az }, en: { name: en }, ru: { name: ru } },
    index: index + 1,
  }))

export const languages: LanguageRecord[] = [
  { _id: 'azerbaijani', attr: 'az', name: 'Azərbaycan dili' },
  { _id: 'russian', attr: 'ru', name: 'Русский' },
  { _id: 'english', attr: 'en', name: 'English' },
]

export const currencies: CurrencyRecord[] = [
  { _id: defaultCurrencyId, name: 'AZN', url: '/img/currency/azn.svg' },
  { _id: 'usDollar', name: 'USD', url: '/img/currency/usd.svg' },
  { _id: 'euro', name: 'EUR', url: '/img/currency/eur.svg' },
]

const countryCodes =
  'AZ TR RU GE IR KZ UZ TM UA BY MD AE SA QA IL IQ EG MA IN PK LK CN JP KR VN ID TH MY ' +
  'DE AT CH FR IT ES PT NL BE GB IE DK SE NO FI EE LV LT PL CZ SK HU RO BG GR RS HR SI US CA MX BR AR CO CL AU NZ ZA'

const countriesIn = (language: LanguageCode) => new Intl.DisplayNames(language, { type: 'region' })
/** Only when they are needed: to open three languages takes longer than a start may. */
export function countries() {
  const [az, en, ru] = [countriesIn('az'), countriesIn('en'), countriesIn('ru')]
  return translated(countryCodes.split(' ').map(code => [code, az.of(code)!, en.of(code)!, ru.of(code)!]))
}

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

export const legalTypes = translated([
  [
    'limited',
    'Məhdud məsuliyyətli cəmiyyət (MMC)',
    'Limited liability company',
    'Общество с ограниченной ответственностью',
  ],
  ['openStock', 'Açıq səhmdar cəmiyyəti (ASC)', 'Open joint-stock company', 'Открытое акционерное общество'],
  ['closedStock', 'Qapalı səhmdar cəmiyyəti (QSC)', 'Closed joint-stock company', 'Закрытое акционерное общество'],
  ['soleTrader', 'Fərdi sahibkar', 'Sole trader', 'Индивидуальный предприниматель'],
  ['cooperative', 'Kooperativ', 'Cooperative', 'Кооператив'],
  ['foreignBranch', 'Xarici şirkətin filialı', 'Branch of a foreign company', 'Филиал иностранной компании'],
  ['publicEntity', 'Publik hüquqi şəxs', 'Public legal entity', 'Публичное юридическое лицо'],
])

export const taxTypes = translated([
  ['vatPayer', 'ƏDV ödəyicisi', 'VAT payer', 'Плательщик НДС'],
  ['simplified', 'Sadələşdirilmiş vergi', 'Simplified tax', 'Упрощённый налог'],
  ['profitTax', 'Mənfəət vergisi', 'Profit tax', 'Налог на прибыль'],
  ['incomeTax', 'Gəlir vergisi', 'Income tax', 'Подоходный налог'],
])

export const customerTypes = translated([
  ['legalPerson', 'Hüquqi şəxs', 'Legal person', 'Юридическое лицо'],
  ['soleTrader', 'Fərdi sahibkar', 'Sole trader', 'Индивидуальный предприниматель'],
  ['naturalPerson', 'Fiziki şəxs', 'Natural person', 'Физическое лицо'],
])
