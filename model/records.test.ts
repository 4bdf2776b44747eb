/*
 * Checks the record schemas of the model as forms use them. One test gathers the schemas from the
 * modules themselves, so a new record is covered without being listed here. The others pass typed
 * values through `clean` and look at the errors that `validate` then finds, or at what was filled
 * in, kept or dropped.
 */
import { expect, test } from 'vitest'
import { z } from 'zod'
import { WidgetRecord } from './dashboards/widgets'
import { ExpenseRecord, ReportRecord } from './finance/finance'
import { SentEmailRecord, SmsTemplateRecord } from './messaging/messages'
import { changesOf, clean, validate } from './platform/schema'
import { ProductRecord } from './products/products'
import { StoreRecord } from './products/stores'
import { ProductCategoryRecord, ProductOptionRecord, TaxRecord } from './record/dictionaries'

/**
 * Loaded eagerly, because the schemas must be there before the tests run. Test files stay out, as
 * importing them would register their tests here too.
 */
const files = import.meta.glob<Record<string, unknown>>(['./**/*.ts', '!./**/*.test.ts'], { eager: true })
const records = Object.values(files).flatMap(file =>
  Object.entries(file).filter((entry): entry is [string, z.ZodObject] => entry[1] instanceof z.ZodObject),
)
/** Rows and cards are shown and never edited as such. */
const stored = records.filter(([name]) => name.endsWith('Record'))

test('an edit that sends nothing changes nothing, whatever the record', () => {
  // A default that survived in the schema for changes would show up as a key here. `read` of a
  // notification, for one, would fall back to false with each edit that does not mention it.
  const changed = stored.filter(([, schema]) => Object.keys(changesOf(schema).parse({})).length > 0)
  // Comparing names rather than a count lets a failure tell which records are at fault.
  expect(changed.map(([name]) => name)).toEqual([])
})

/**
 * Months count from 0, so this is 1 May 2021.
 */
const date = new Date(2021, 4, 1)
const mail = { userId: 'u', receiverType: 2, emailFrom: 'a@b.az', emailTo: ['c@d.az'] }

// Each row has a title, a schema, the typed values and the expected errors as "path type", in
// order. Blank text counts as missing, while an amount or percent of 0 is a value.
test.each<[string, z.ZodObject, object, string[]]>([
  ['an expense of nothing', ExpenseRecord, { name: 'Tea', amount: 0, currency: 'c', category: 'k', date }, []],
  [
    'an expense of blanks',
    ExpenseRecord,
    { name: '  ', amount: '', currency: 'c', category: 'k', date },
    ['name required', 'amount required'],
  ],
  ['a tax of 0', TaxRecord, { name: 'None', percent: 0 }, []],
  ['a tax without percent', TaxRecord, { name: 'None', percent: '' }, ['percent required']],
  ['a long category', ProductCategoryRecord, { name: 'x'.repeat(51) }, ['name maxString']],
  ['a long barcode', ProductRecord, { name: 'Tea', barcode: 'x'.repeat(41) }, ['barcode maxString']],
  ['an unknown kind of product', ProductRecord, { name: 'Tea', type: 2 }, ['type notAllowed']],
  ['a long SMS', SmsTemplateRecord, { name: 'Hi', text: 'x'.repeat(321) }, ['text maxString']],
  [
    'an option without a name in its own language',
    ProductOptionRecord,
    { defaultLanguage: 'en', name: { i18n: { az: 'Rəng' } }, values: [{ _id: 'v', i18n: { en: 'Red' } }] },
    ['name.i18n.en required'],
  ],
  [
    'a widget of passed stages that names none',
    WidgetRecord,
    { name: 'Offers', analyticType: 'leadOffer', conditions: [{ pipe: 'p', line: '' }] },
    ['conditions.0.line required'],
  ],
  ['a mail', SentEmailRecord, mail, []],
  ['a mail to nobody', SentEmailRecord, { ...mail, emailTo: '' }, ['emailTo required']],
  ['a mail to half an address', SentEmailRecord, { ...mail, emailTo: ['c@d'] }, ['emailTo.0 regEx']],
])('%s', (_, schema, typed, errors) =>
  expect(validate(schema, clean(schema, typed)).map(({ name, type }) => `${name} ${type}`)).toEqual(errors),
)

test('what nobody typed is made for each record', () => {
  // A blank barcode counts as not typed, so one of 13 digits is made.
  expect(clean(ProductRecord, { name: 'Tea', barcode: ' ' }).barcode).toMatch(/^[1-9]\d{12}$/)
  const [one, other] = [clean(ReportRecord, { title: 'May' }), clean(ReportRecord, { title: 'June', startDate: date })]
  expect(one.number).toMatch(/^[A-Za-z0-9]{3}-[A-Za-z0-9]{3}$/)
  expect(other.number).not.toBe(one.number)
  expect(other.startDate).toEqual(date)
})

test('a branch that was chosen twice has the store once', () => {
  const store = clean(StoreRecord, { name: 'Main', contactPerson: {}, settings: { branches: ['a', 'b', 'a'] } })
  expect(StoreRecord.parse(store).settings.branches).toEqual(['a', 'b'])
})

test('an emptied custom field stays in the record, so that the edit clears it', () => {
  // Elsewhere an empty text is taken as missing. Dropped here, it would leave the edit with
  // nothing to say of the field, and the old value would stay.
  const customFields = { input: [{ _id: 'f', type: 'input', content: 'text', value: '' }] }
  expect(clean(ProductRecord, { name: 'Tea', customFields }).customFields).toEqual(customFields)
})
