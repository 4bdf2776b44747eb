/*
 * Defines the company's own fields for each kind of record and fills them in for single records.
 * The same table feeds both sides: customFieldSettings turns it into the stored definitions, and
 * customValues draws values that fit them. Ids of fields and options therefore match between a
 * definition and the values that refer to it. Other modules of the demo call customValues with
 * their own chance while they build a record.
 */
import {
  type CustomFieldDefinition,
  type CustomFieldKind,
  CustomFieldSettings,
  type CustomFieldValues,
} from 'model/record/customFields'
import { type Chance, saved } from './chance'

/** A field of the company's own, with what people write into it. */
type DemoField = Omit<CustomFieldDefinition, '_id'> & { _id: string; written?: readonly string[] }

/**
 * The key becomes the option's id and the value its visible name, in the order written: { byCard:
 * 'Kartla' } gives one option with _id "byCard". Stored values refer to the id, so a name can be
 * reworded, but a changed key must change everywhere.
 */
const options = (names: Record<string, string>) => Object.entries(names).map(([_id, name]) => ({ _id, name }))

/**
 * The type demands a list for each kind, so a new kind won't compile until it has one here. Which
 * property holds the choices depends on the type: checkbox and radiobox fields both use
 * "checkbox", select fields use "selects", and text fields take their samples from "written".
 */
const fields: Record<CustomFieldKind, DemoField[]> = {
  contact: [
    {
      _id: 'contactCity',
      type: 'input',
      content: 'text',
      name: 'Şəhər',
      written: ['Bakı', 'Gəncə', 'Sumqayıt', 'Şəki', 'Lənkəran', 'Quba', 'Mingəçevir'],
    },
    {
      _id: 'contactInterests',
      type: 'checkbox',
      name: 'Maraqları',
      checkbox: options({ teaInterest: 'Çay', sweetsInterest: 'Şirniyyat', equipmentInterest: 'Avadanlıq' }),
    },
    {
      _id: 'contactCallTime',
      type: 'radiobox',
      name: 'Zəng üçün vaxt',
      checkbox: options({ beforeNoon: 'Günortaya qədər', afterNoon: 'Günortadan sonra' }),
    },
    {
      _id: 'contactWishes',
      type: 'textarea',
      rowCount: 3,
      name: 'İstəkləri',
      written: [
        'Çatdırılma yalnız səhər saatlarında.',
        'Yeni məhsullar haqqında ilk xəbər tutmaq istəyir.',
        'Hesab-fakturanı e-poçtla göndərmək lazımdır.',
      ],
    },
    {
      _id: 'contactLanguage',
      type: 'select',
      name: 'Ünsiyyət dili',
      selects: options({ speaksAzerbaijani: 'Azərbaycan', speaksRussian: 'Rus', speaksEnglish: 'İngilis' }),
    },
    {
      _id: 'contactChannels',
      type: 'select',
      multi: true,
      name: 'Yazışma kanalları',
      selects: options({ byWhatsapp: 'WhatsApp', byEmail: 'E-poçt', bySms: 'SMS', byTelegram: 'Telegram' }),
    },
  ],
  companies: [
    {
      _id: 'companyStaff',
      type: 'input',
      content: 'number',
      name: 'İşçi sayı',
      written: ['6', '12', '25', '40', '85', '140', '320'],
    },
    {
      _id: 'companyServices',
      type: 'checkbox',
      name: 'Əlavə xidmətlər',
      checkbox: options({ wantsDelivery: 'Çatdırılma', wantsStorage: 'Anbarda saxlama', wantsPacking: 'Qablaşdırma' }),
    },
    {
      _id: 'companyPayment',
      type: 'radiobox',
      name: 'Ödəniş üsulu',
      checkbox: options({ byTransfer: 'Köçürmə', inCash: 'Nağd', byCard: 'Kartla' }),
    },
    {
      _id: 'companyAddress',
      type: 'textarea',
      rowCount: 2,
      name: 'Çatdırılma ünvanı',
      written: [
        'Bakı, Nərimanov rayonu, Çinar küçəsi 14',
        'Sumqayıt, 9-cu mikrorayon, Dəniz küçəsi 3',
        'Gəncə, Gülüstan küçəsi 27, arxa giriş',
        'Şəki, İpək Yolu küçəsi 8',
      ],
    },
    {
      _id: 'companySize',
      type: 'select',
      name: 'Müştəri səviyyəsi',
      selects: options({ goldLevel: 'Qızıl', silverLevel: 'Gümüş', bronzeLevel: 'Bürünc' }),
    },
    {
      _id: 'companyDays',
      type: 'select',
      multi: true,
      name: 'Qəbul günləri',
      selects: options({ onMonday: 'Bazar ertəsi', onWednesday: 'Çərşənbə', onFriday: 'Cümə' }),
    },
  ],
  leads: [
    {
      _id: 'dealContractNumber',
      type: 'input',
      content: 'text',
      name: 'Müqavilə nömrəsi',
      written: ['MQ-014', 'MQ-027', 'MQ-031', 'MQ-058', 'MQ-076'],
    },
    {
      _id: 'dealDelivery',
      type: 'select',
      name: 'Çatdırılma',
      selects: options({ ourDelivery: 'Bizim nəqliyyat', ownPickup: 'Özü aparır' }),
    },
  ],
  projects: [
    {
      _id: 'projectAddress',
      type: 'input',
      content: 'text',
      name: 'Obyektin ünvanı',
      written: ['Bakı, Dənizkənarı bulvar', 'Gəncə, mərkəz', 'Şəki, karvansara', 'Quba, Qırmızı küçə'],
    },
    {
      _id: 'projectDocuments',
      type: 'checkbox',
      name: 'Sənədlər',
      checkbox: options({ signedContract: 'Müqavilə', floorPlan: 'Plan', handoverAct: 'Təhvil aktı' }),
    },
  ],
  product: [
    {
      _id: 'productShelfLife',
      type: 'input',
      content: 'text',
      name: 'Saxlama müddəti',
      written: ['6 ay', '12 ay', '18 ay', '24 ay'],
    },
    {
      _id: 'productPacking',
      type: 'radiobox',
      name: 'Qablaşdırma',
      checkbox: options({ paperPacking: 'Kağız', glassPacking: 'Şüşə', metalPacking: 'Metal' }),
    },
  ],
  tasks: [
    {
      _id: 'taskPlace',
      type: 'select',
      name: 'Yer',
      selects: options({ atOffice: 'Ofis', atCustomer: 'Müştəridə', online: 'Onlayn' }),
    },
  ],
}

/**
 * Object.keys gives plain strings, hence the cast. It holds because the keys of the table are
 * exactly the kinds.
 */
const kinds = Object.keys(fields) as CustomFieldKind[]

/**
 * One settings document for each kind, with an id made from it, such as "contactFields" or
 * "leadsFields".
 */
export const customFieldSettings = kinds.map(type =>
  saved(CustomFieldSettings, { _id: `${type}Fields`, type, settings: fields[type] }),
)

/** What somebody filled in of these fields: seldom all of them. */
export function customValues(chance: Chance, kind: CustomFieldKind): CustomFieldValues {
  // Values are grouped by the type of field, not kept in the order of the definitions. Required
  // makes all six lists present from the start, so the pushes below need no check and a record
  // with nothing filled in still has empty lists.
  const values: Required<CustomFieldValues> = {
    input: [],
    checkbox: [],
    radio: [],
    textarea: [],
    select: [],
    selectMulti: [],
  }
  // The defaults let one loop handle every type, since no field has all these properties. They
  // don't replace real choices: an input or textarea needs entries in "written", a radiobox in
  // "checkbox" and a single select in "selects", because one of them is picked without a check.
  for (const { _id, type, written = [], content = 'text', rowCount, multi, checkbox = [], selects = [] } of fields[
    kind
  ]) {
    // About 60 in 100 fields stay empty. Of the six contact fields, between two and three are
    // filled in on average.
    if (chance.happens(60)) continue
    // Drawn for every field that isn't skipped, though only checkbox and multiple select fields
    // use it. For the other types the list is ignored.
    const chosen = chance.some(multi ? selects : checkbox, 2).map(option => option._id)
    if (type === 'input') values.input.push({ _id, type, content, value: chance.oneOf(written) })
    // The row count is a number in the definition but text in the value, so 3 becomes "3".
    if (type === 'textarea') values.textarea.push({ _id, type, rows: String(rowCount), value: chance.oneOf(written) })
    // The type is called radiobox while its list is called radio, and it stores one option id
    // instead of a list.
    if (type === 'radiobox') values.radio.push({ _id, type, radioId: chance.oneOf(checkbox)._id })
    // When nothing was chosen the field is left out altogether, so a stored checkbox value always
    // has at least one id.
    if (type === 'checkbox' && chosen.length > 0) values.checkbox.push({ _id, type, ids: chosen })
    // A select goes into one of two lists. Without "multi", as in contactLanguage, it holds a
    // single id; with it, as in contactChannels, it holds a list of ids and is left out when that
    // would be empty.
    if (type === 'select' && !multi)
      values.select.push({ _id, type, multi: false, selected: chance.oneOf(selects)._id })
    if (type === 'select' && multi && chosen.length > 0)
      values.selectMulti.push({ _id, type, multi: true, selected: chosen })
  }
  return values
}
