import type { TranslatedRecord } from 'model/platform/reference'

/** Entries that the service names in every language, in their order. */
export const translated = (entries: [id: string, az: string, en: string, ru: string][]): TranslatedRecord[] =>
  entries.map(([_id, az, en, ru], index) => ({
    _id,
    name: en,
    i18n: { az: { name: az }, en: { name: en }, ru: { name: ru } },
    index: index + 1,
  }))

/** What the law knows, for all companies to choose from: it comes to older data folders too. */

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
