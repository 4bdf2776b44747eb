/*
 * Sends single cells through the CSV reader and the row reader, and compares what the record holds
 * and what is reported with the expected texts. Each case builds its own file, mapping and reader,
 * but all share one demo company. The readers run in counting mode, so the cases in the table add
 * no sources, tags or companies to it.
 */
import { openDemo } from 'backend/testing'
import { showDate } from 'model/platform/dates'
import { customFieldForm } from 'model/record/customFieldValues'
import type { ImportRequest } from 'model/record/imports'
import { expect, test } from 'vitest'
import { readCsv } from './csv'
import { rowReader } from './importRows'
import { ContactSources } from './kinds'
import { ownFieldsOf } from './ownFields'

const { personOf } = await openDemo()
/**
 * The cases need somebody who may see the fields and add companies: without that right, "Yoxdur
 * MMC" would be reported instead of stored.
 */
const me = personOf('demo')

/** What becomes of a cell beside a name. */
function imported(cell: string, target: string) {
  // "phones mobile" gives the field and the kind of its entries; "birthday" leaves the kind
  // undefined.
  const [field = '', type] = target.split(' ')
  const isOwn = ownFieldsOf(me, 'contact').some(({ _id }) => _id === field)
  // Doubled quotes keep a cell whole even if it holds semicolons, line breaks or quotes:
  // ="0507774599" is written as "=""0507774599""".
  const quoted = (text: string) => `"${text.replaceAll('"', '""')}"`
  const { columns, rows } = readCsv(new TextEncoder().encode(`Ad;Sütun\nAysel;${quoted(cell)}`))
  // When the name itself is tested, "Aysel" goes to the post instead. Otherwise both columns would
  // be joined into one name, and a ruined cell would never lead to "required".
  const request: ImportRequest = {
    fileId: 'file',
    type: 'ContactImportApi',
    responsibleUser: me.id,
    groupId: 'none',
    dateFormat: 'DD.MM.YYYY',
    mappings: [
      { importFieldName: 'Ad', mapFieldName: field === 'contactname' ? 'post' : 'contactname' },
      { importFieldName: 'Sütun', mapFieldName: field, type, customField: isOwn },
    ],
  }
  // With counts given, a maker returns the name in place of a new id, which is why "Yoxdur MMC" is
  // expected as it was typed.
  const { record, errors, told } = rowReader(me, request, columns, { counts: {} })(rows[0]!.cells, new Date())
  // Own fields are laid beside the built-in ones, so that one lookup by key serves both.
  const stored = { ...record, ...customFieldForm(record.customFields) }[field as keyof typeof record]
  // Single values and lists are treated alike, and a field that is not there ends up as an empty
  // text.
  const texts = [stored].flat().map(value => {
    // Midnight is left out, so a plain day reads "24.12.1990", while a time that slipped in would
    // show and fail the case.
    if (value instanceof Date) return showDate(value, 'DD.MM.YYYY HH:mm').replace(' 00:00', '')
    // In an entry such as a phone, the kind comes first and the number last, so the last property
    // is what was found.
    return typeof value === 'object' && value ? Object.values(value).at(-1) : value
  })
  // Errors have no value and appear by their type, ahead of what was told: "#NAME?" as a name
  // gives "required | #NAME?". Lost letters and values left out look the same here, as only the
  // value is shown.
  return [
    texts.join(' | '),
    [...errors, ...told].map(({ type, ...rest }) => ('value' in rest ? rest.value : type)).join(' | '),
  ]
}

// Each case lists the target, the cell, what is stored and what is told. In "(012) 404-55-66/67",
// the 67 is told because it has fewer than five digits beside a whole number, while "103" alone is
// kept. A dash is dropped silently, but "yoxdur" is told. "9.94501E+11" counts as ruined, whereas
// "9.945077745E11" has no plus sign and is read as a number.
test.each([
  // Names
  ['contactname', 'Aysel\nQuliyeva', 'Aysel Quliyeva', ''],
  ['contactname', "'=1+1", '=1+1', ''],
  ['contactname', "'@aysel", '@aysel', ''],
  ['contactname', '#NAME?', '', 'required | #NAME?'],
  ['contactname', 'Aysel ?liyeva', 'Aysel ?liyeva', 'Aysel ?liyeva'],
  ['contactname', '?????? Oleg', '?????? Oleg', '?????? Oleg'],
  ['contactname', 'G\x81nay', 'G\x81nay', 'G\x81nay'],
  ['post', 'Direktor?', 'Direktor?', ''],

  // Numbers: typed by hand, Excel in English and Azerbaijani, other sheets, Google, phones
  ['phones mobile', '050 777 45 67 / 055 777 45 68', '050 777 45 67 | 055 777 45 68', ''],
  ['phones mobile', '050-777-45-67/055-777-45-68', '050-777-45-67 | 055-777-45-68', ''],
  ['phones mobile', '050 777 45 69 055 777 45 70', '050 777 45 69 | 055 777 45 70', ''],
  ['phones mobile', '050 777 45 67 və 055 777 45 68', '050 777 45 67 | 055 777 45 68', ''],
  ['phones mobile', '+994507774567 ::: 0557774568', '+994507774567 | 0557774568', ''],
  ['phones work', '(012) 404-55-66/67', '(012) 404-55-66', '67'],
  ['phones work', '012 404 55 66-67', '012 404 55 66', '67'],
  ['phones work', '404-55-66 (daxili 12)', '404-55-66 (daxili 12)', ''],
  ['phones work', '103', '103', ''],
  ['phones mobile', '9.94501E+11', '', '9.94501E+11'],
  ['phones mobile', '9,94505E+11', '', '9,94505E+11'],
  ['phones mobile', '#########', '', '#########'],
  ['phones mobile', '994507774599.0', '994507774599', ''],
  ['phones mobile', '994507774599,00', '994507774599', ''],
  ['phones mobile', '994,507,774,599', '994507774599', ''],
  ['phones mobile', '994,507,774,567.00', '994507774567', ''],
  ['phones mobile', '9.945077745E11', '994507774500', ''],
  ['phones mobile', '507,774,567', '507774567', ''],
  ['phones mobile', "'0507774599", '0507774599', ''],
  ['phones mobile', '="0507774599"', '0507774599', ''],
  ['phones mobile', '\u202A+994 50 777 45 99\u202C', '+994 50 777 45 99', ''],
  ['phones mobile', 'yoxdur', '', 'yoxdur'],
  ['phones mobile', '-', '', ''],
  ['phones mobile', '050777456705577745680707774569', '', '050777456705577745680707774569'],

  // Addresses
  ['emails private', 'a@mail.example; b@mail.example', 'a@mail.example | b@mail.example', ''],
  [
    'emails private',
    'a@mail.example b@mail.example/c@mail.example',
    'a@mail.example | b@mail.example | c@mail.example',
    '',
  ],
  ['emails private', 'Aysel Quliyeva <a@mail.example>', 'a@mail.example', ''],
  ['emails private', 'mailto:a@mail.example', 'a@mail.example', ''],
  ['emails private', 'a@mail.example, yoxdur', 'a@mail.example', 'yoxdur'],
  ['web_site', 'www.tea.example, tea.example', 'www.tea.example', 'tea.example'],
  ['web_site', 'NULL', '', 'NULL'],
  ['social instagram', '@aysel', '@aysel', ''],
  ['social instagram', 'yoxdur', '', 'yoxdur'],

  // Days
  ['birthday', '0/0/00', '', ''],
  ['birthday', '0.0.00', '', ''],
  ['birthday', '00.01.1900', '', ''],
  ['birthday', '01.01.0001 0:00:00', '', ''],
  ['birthday', 'yoxdur', '', 'yoxdur'],
  ['birthday', '--12-24', '', '--12-24'],
  ['birthday', '24.12.1990', '24.12.1990', ''],
  ['birthday', '24.12.2190', '', 'invalidDate'],
  ['birthday', '12/24/1990', '', 'invalidDate'],
  ['birthday', '########', '', '########'],

  // What is chosen
  ['gender', 'qadın', 'female', ''],
  ['gender', 'Unspecified', '', 'Unspecified'],
  ['contactSource', '-', 'none', ''],
  ['contactSource', 'N/A', 'none', 'N/A'],
  ['company', 'YOXDUR', '', 'YOXDUR'],
  ['company', '\\N', '', '\\N'],
  ['company', 'Yoxdur MMC', 'Yoxdur MMC', ''],
  ['tagIds', 'Novruz, НЕТ, (boş)', 'Novruz', 'НЕТ | (boş)'],
  ['contactCity', 'Bakı', 'Bakı', ''],
  ['contactCity', '1.40012E+15', '', '1.40012E+15'],
  ['contactWishes', 'Zəng?\nSonra', 'Zəng?\nSonra', ''],
  ['tagIds', '* myContacts ::: Novruz', 'Novruz', '* myContacts'],
])('%s: %j is stored as "%s", told: "%s"', (target, cell, stored, told) =>
  expect(imported(cell, target)).toEqual([stored, told]),
)

// The finder looks among the existing names before it asks the maker, which refuses words that say
// nothing. Both sides are folded, so capitals do not matter.
test('an entry that the company calls so is found, though its name says nothing', () => {
  // This entry really is stored in the shared company, and it has to be there before the reader is
  // built, because the choices are collected then.
  me.transaction(() => me.insert(ContactSources, { _id: 'unclear', value: 'Naməlum' }))
  // The id proves that the entry was found: a made one would come back as "NAMƏLUM".
  expect(imported('NAMƏLUM', 'contactSource')).toEqual(['unclear', ''])
})
