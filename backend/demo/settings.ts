/*
 * Builds the dictionaries, pipelines and product options of a demo company once, when the module
 * loads. Each table is written in a short form, expanded by small helpers and then handed to saved
 * together with the schema of its record. The ids are fixed words, because other demo data refers
 * to them: a web form, for instance, names a pipeline, a stage, a source and a tag by id.
 * Positions come from the order in which entries are written, so moving an entry changes its
 * index.
 */
import { PipelineRecord, PlanningPipelineRecord } from 'model/deals/pipelines'
import {
  FailReasonRecord,
  NamedRecord,
  ProductCategoryRecord,
  ProductOptionRecord,
  TagRecord,
  TaxRecord,
  ValueRecord,
} from 'model/record/dictionaries'
import { day, saved } from './chance'

// The lists that the company has made for itself.

const valued = (values: Record<string, string>) =>
  Object.entries(values).map(([_id, value]) => saved(ValueRecord, { _id, value }))
/**
 * Keys become ids and values become names, in the order written. The result is still plain, so
 * that each list can add fields and choose its own schema before it is saved.
 */
const named = (names: Record<string, string>) => Object.entries(names).map(([_id, name]) => ({ _id, name }))
/**
 * One moment, 390 days back, shared by the lists below that carry a creation date.
 */
const createdAt = day(-390, 10)

export const ownContactCategories = valued({
  regularBuyer: 'Daimi alıcı',
  wholesaleBuyer: 'Topdan alıcı',
  buyingManager: 'Satınalma meneceri',
})

export const ownCompanyCategories = valued({
  shopChain: 'Mağaza şəbəkəsi',
  restaurant: 'Restoran və otel',
  distributor: 'Distribütor',
  publicBody: 'Dövlət qurumu',
})

/**
 * The keys are compared with the contactSource of a deal when deals are matched to web forms, so
 * website and exhibition must stay the same in both places.
 */
export const contactSources = valued({
  instagram: 'Instagram',
  exhibition: 'Sərgi',
  website: 'Sayt',
  recommendation: 'Tövsiyə',
  facebook: 'Facebook',
  incomingCall: 'Gələn zəng',
  billboard: 'Reklam lövhəsi',
})

export const tags = named({
  vip: 'VIP',
  discount: 'Güzəştli',
  latePayer: 'Gecikən ödəniş',
  holidayGift: 'Bayram hədiyyəsi',
  russianSpeaking: 'Rusdilli',
  regions: 'Regionlar',
  urgent: 'Təcili',
  season: 'Mövsümi',
}).map(tag => saved(TagRecord, tag))

export const failReasons = named({
  tooExpensive: 'Qiymət baha gəldi',
  choseAnother: 'Rəqibi seçdi',
  noBudget: 'Büdcə ayrılmadı',
  noNeed: 'Ehtiyac qalmadı',
  noAnswer: 'Cavab vermir',
}).map(reason => saved(FailReasonRecord, reason))

/**
 * The rate is in percent, so 18 means 18 per 100. Being free of tax is a record of its own with a
 * rate of 0, not the absence of a tax.
 */
export const taxes = [
  { _id: 'vat', name: 'ƏDV', percent: 18 },
  { _id: 'simplifiedTax', name: 'Sadələşdirilmiş vergi', percent: 2 },
  { _id: 'withoutTax', name: 'ƏDV-dən azad', percent: 0 },
].map(tax => saved(TaxRecord, { ...tax, userId: 'demoUserdemo', createdAt }))

export const manufacturers = named({
  lankaranTea: 'Talış Çay Evi',
  ganjaSweets: 'Kəpəz Şirniyyat',
  zagatalaNuts: 'Qax Fındıq Birliyi',
  gubaGardens: 'Quba Bağları',
  absheronPottery: 'Abşeron Keramika',
  bosphorusSteel: 'Boğaz Çelik',
}).map(manufacturer => saved(NamedRecord, { ...manufacturer, createdAt }))

export const sizeTypes = named({ piece: 'Ədəd', kilogram: 'Kiloqram', litre: 'Litr', box: 'Qutu' }).map(type =>
  saved(NamedRecord, { ...type, createdAt }),
)

export const storeTypes = named({ warehouse: 'Anbar', shop: 'Mağaza', showroom: 'Sərgi salonu' }).map(type =>
  saved(NamedRecord, { ...type, createdAt }),
)

/**
 * Taking _id out leaves exactly the three languages in namei18n, and the Azerbaijani one doubles
 * as the plain name. A further field added to these rows would end up among the translations
 * unless it is taken out as well.
 */
export const productCategories = [
  { _id: 'tea', az: 'Çay və qəhvə', en: 'Tea and coffee', ru: 'Чай и кофе' },
  { _id: 'sweets', az: 'Şirniyyat', en: 'Sweets', ru: 'Сладости' },
  { _id: 'nuts', az: 'Quru meyvə və çərəz', en: 'Dried fruit and nuts', ru: 'Сухофрукты и орехи' },
  { _id: 'preserves', az: 'Mürəbbə və konserv', en: 'Jams and preserves', ru: 'Варенье и консервы' },
  { _id: 'spices', az: 'Ədviyyat', en: 'Spices', ru: 'Специи' },
  { _id: 'tableware', az: 'Qab-qacaq', en: 'Tableware', ru: 'Посуда' },
  { _id: 'equipment', az: 'Mətbəx avadanlığı', en: 'Kitchen equipment', ru: 'Кухонное оборудование' },
  { _id: 'services', az: 'Xidmətlər', en: 'Services', ru: 'Услуги' },
].map(({ _id, ...namei18n }) =>
  saved(ProductCategoryRecord, { _id, name: namei18n.az, namei18n, userId: 'demoUserdemo', createdAt }),
)

/**
 * The percentages are strings, as the literals show, and grow from stage to stage among those in
 * use. The archived stage remains in the list and takes a position too: tender gets index 5 in
 * wholesale. The pipelines themselves are numbered from 1, so sales is 1 and wholesale is 2.
 */
export const pipelines = [
  {
    _id: 'sales',
    pipe: 'Satış',
    hope: true,
    lines: [
      { _id: 'newRequest', name: 'Yeni müraciət', percentage: '10' },
      { _id: 'meeting', name: 'Görüş', percentage: '25' },
      { _id: 'offerSent', name: 'Təklif göndərilib', percentage: '50' },
      { _id: 'negotiation', name: 'Danışıqlar', percentage: '70' },
      { _id: 'contract', name: 'Müqavilə', percentage: '90' },
    ],
  },
  {
    _id: 'wholesale',
    pipe: 'Topdan',
    lines: [
      { _id: 'enquiry', name: 'Sorğu', percentage: '15' },
      { _id: 'samples', name: 'Nümunə göndərilib', percentage: '40' },
      { _id: 'priceAgreed', name: 'Qiymət razılaşdırılır', percentage: '65' },
      { _id: 'delivery', name: 'Çatdırılma', percentage: '95' },
      { _id: 'tender', name: 'Tender', percentage: '30', archive: true },
    ],
  },
].map((pipeline, index) => saved(PipelineRecord, { ...pipeline, index: index + 1, lines: inOrder(pipeline.lines) }))

/**
 * These stages have no percentage. Numbering starts again at 1 here, independently of the sales
 * pipelines above.
 */
export const planningPipelines = [
  {
    _id: 'fitting',
    pipe: 'Avadanlıq quraşdırılması',
    income: true,
    lines: [
      { _id: 'planning', name: 'Planlaşdırma' },
      { _id: 'purchase', name: 'Satınalma' },
      { _id: 'installation', name: 'Quraşdırma' },
      { _id: 'handover', name: 'Təhvil' },
    ],
  },
  {
    _id: 'events',
    pipe: 'Tədbirlər',
    lines: [
      { _id: 'idea', name: 'İdeya' },
      { _id: 'preparation', name: 'Hazırlıq' },
      { _id: 'running', name: 'Keçirilir' },
      { _id: 'results', name: 'Yekunlar' },
    ],
  },
].map((pipeline, index) =>
  saved(PlanningPipelineRecord, { ...pipeline, index: index + 1, lines: inOrder(pipeline.lines) }),
)

/**
 * It has to stay a function declaration: the pipelines above call it while the module loads,
 * before this line is reached, and a const arrow function would not be initialised by then.
 */
function inOrder<Stage extends object>(stages: Stage[]) {
  // Copies each stage instead of changing it, and puts index last so that it wins over one written
  // in the table. The first stage gets 1, the fifth 5.
  return stages.map((stage, index) => ({ ...stage, index: index + 1 }))
}

/**
 * The keys of values become the ids of the variants. inLanguages is defined further down, which
 * works because option is first called after that definition.
 */
const option = (_id: string, name: Texts, values: Record<string, Texts>) =>
  saved(ProductOptionRecord, {
    _id,
    name: inLanguages(name),
    values: Object.entries(values).map(([value, texts]) => ({ _id: value, ...inLanguages(texts) })),
    createdAt: day(-380, 10),
  })
/**
 * The order of the languages is fixed by position alone: swapping two texts still compiles, but
 * shows them in the wrong language.
 */
type Texts = [az: string, en: string, ru: string]
/**
 * ['Mavi', 'Blue', 'Синий'] becomes { i18n: { az: 'Mavi', en: 'Blue', ru: 'Синий' } }.
 */
const inLanguages = ([az, en, ru]: Texts) => ({ i18n: { az, en, ru } })

/** What variants of a product differ in. */
export const productOptions = [
  option('colour', ['Rəng', 'Colour', 'Цвет'], {
    clear: ['Şəffaf', 'Clear', 'Прозрачный'],
    golden: ['Qızılı', 'Golden', 'Золотой'],
    blue: ['Mavi', 'Blue', 'Синий'],
  }),
  option('set', ['Dəst', 'Set', 'Набор'], {
    set2: ['2 ədəd', '2 pieces', '2 штуки'],
    set6: ['6 ədəd', '6 pieces', '6 штук'],
    set12: ['12 ədəd', '12 pieces', '12 штук'],
  }),
  option('size', ['Ölçü', 'Size', 'Размер'], {
    sizeS: ['S', 'S', 'S'],
    sizeM: ['M', 'M', 'M'],
    sizeL: ['L', 'L', 'L'],
    sizeXL: ['XL', 'XL', 'XL'],
  }),
]
