/*
 * Writes notes about customers, deals and projects straight into the demo tenant's store. A story
 * is a function that turns some goods and a number into a few lines; the lines are then spread
 * over the time from the owner's creation until now, with their authors, tags and files. Customers
 * are chosen by how new they are and how many deals they have, whereas deals and projects are
 * chosen by chance. The owners must therefore be complete before this runs, and the customer lists
 * must have the newest last.
 */
import { Notes } from 'backend/activity/kinds'
import type { Backend } from 'backend/platform/backend'
import type { Kind } from 'backend/platform/kinds'
import type { Document } from 'live/selector'
import { NoteRecord } from 'model/activity/notes'
import type { DealRecord } from 'model/deals/deals'
import type { ProjectRecord } from 'model/projects/projects'
import { addFile, type attachments } from './attachments'
import { chanceOf, saved } from './chance'
import type { Clients } from './contacts'
import { sellers } from './ownership'
import { demoTenant } from './people'

/**
 * A plain string is a note with text alone; the object form adds tags or names one of the prepared
 * attachments.
 */
type Line = string | { text: string; tagIds?: string[]; attached?: keyof typeof attachments }
/** What is written down one after the other, about some goods and a number of them. */
type Story = (goods: string, count: number) => Line[]

/** The first note says how the customer was found, as his source does. */
const beginnings: Record<string, Story> = {
  // The keys are compared with a customer's contactSource. A source that is not among them adds no
  // beginning, and the notes open with the story itself.
  instagram: goods => [`Instagramda yazışdıq. Maraqlandığı məhsul: ${goods}. Qiymət siyahısını göndərdim.`],
  exhibition: goods => [`Sərgidə stendimizdə tanış olduq. Daha çox ${goods} ilə maraqlandı, kataloqu apardı.`],
  website: (goods, count) => [
    `Saytdan müraciət edib: ${goods}, ayda təxminən ${count} ədəd. Zəng edib ehtiyacı dəqiqləşdirdim.`,
  ],
  recommendation: goods => [
    `Daimi müştərimizin tövsiyəsi ilə gəlib. Əsasən ${goods} lazımdır, vaxtında çatdırılma vacibdir.`,
  ],
  facebook: goods => [`Facebook elanımızı görüb yazıb. Soruşduğu məhsul: ${goods}. Topdan almaq istəyir.`],
  incomingCall: (goods, count) => [
    `Özü zəng etdi: ${goods}, təxminən ${count} ədəd. Topdan qiyməti və çatdırılma şərtlərini soruşdu.`,
  ],
  billboard: goods => [`Reklam lövhəmizi görüb zəng edib. Soruşduğu məhsul: ${goods}.`],
}

/** The newest customer has the first, the one before him the second, and so on. */
const stories: Story[] = [
  (_goods, count) => [
    {
      text: `Təklifi göndərdim. ${count} ədəddən çox sifarişə 5% endirim yazdım.`,
      tagIds: ['discount'],
      attached: 'offer',
    },
    'Təklifi alıb. Rəhbərliklə razılaşdırıb cümə gününə qədər cavab verəcək.',
  ],
  () => ['Nümunələri kuryerlə göndərdik, hər çeşiddən iki ölçüdə.', 'Nümunələr xoşuna gəlib, indi qiyməti gözləyir.'],
  (_goods, count) => [
    `Öz loqosu ilə qablaşdırma istəyir. Ən azı ${count} ədəd olmalıdır, razılaşdı.`,
    { text: 'Etiketin ilk variantını göndərdik.', attached: 'label' },
    'Etiketi təsdiqlədi, yalnız yazının bir az iri olmasını xahiş edir.',
  ],
  () => [
    {
      text: 'Yeni mağaza açır, çay və şirniyyat rəflərini bizim malla doldurmaq istəyir. Yerin planını göndərdi.',
      attached: 'shopPlan',
    },
    [
      'Yerində baxış keçirdik:',
      '– girişin solunda şirniyyat, arxa divarda çay və qəhvə;',
      '– ortada üç stend: mürəbbə, çərəz, ədviyyat;',
      '– soyuducu vitrin üçün ayrıca elektrik xətti çəkilməlidir.',
      'Quraşdırmanı açılışdan bir həftə əvvəl bitirməliyik.',
    ].join('\n'),
    'Açılış bir həftə təxirə düşüb, çatdırılma tarixini də dəyişdik.',
  ],
  () => [
    'Zəng üçün ən yaxşı vaxt günortadan əvvəldir, sonra anbarda olur.',
    'Hesab-fakturalar mühasibatın ünvanına getməlidir, surəti isə özünə.',
  ],
  (_goods, count) => [
    { text: `Bayram üçün əməkdaşlarına ${count} hədiyyə səbəti istəyir.`, tagIds: ['holidayGift'] },
    { text: 'Üç variantla təklif göndərdim, ikincisi daha çox xoşuna gəldi.', attached: 'offer' },
    'Təbrik kartının mətnini özü yazacaq, loqonu e-poçtla göndərib.',
  ],
  () => [
    { text: 'Gəncəyə və Şəkiyə də çatdırılma lazımdır, həftədə bir dəfə kifayətdir.', tagIds: ['regions'] },
    'Region marşrutuna əlavə etdik: çərşənbə günləri, günortaya qədər.',
  ],
  () => [
    { text: 'Son partiyada üç qutu əzilmiş çıxıb. Üzr istədik, əvəzini sabah səhər aparırıq.', tagIds: ['urgent'] },
    'Yeni qutular çatdırıldı, narazılıq qalmadı. Növbəti sifarişi də təsdiqlədi.',
  ],
  () => [
    'Ödəniş iki hissədə olacaq: yarısı əvvəlcədən, yarısı təhvildən sonra.',
    { text: 'İkinci hissə gecikir. Mühasibatla danışdım, həftənin sonuna söz verdilər.', tagIds: ['latePayer'] },
    'Ödəniş gəldi, borc qalmayıb.',
  ],
  () => [
    'İki dəfə zəng etdim, cavab vermədi. Qısa mesaj yazdım.',
    'Özü geri zəng etdi, ezamiyyətdə imiş. Söhbəti gələn həftəyə saxladıq.',
  ],
]

/**
 * These words are set into the middle of the sentences above, so they are written in lower case
 * and without an ending.
 */
const goods = [
  'qara çay',
  'kəklikotulu çay',
  'Şəki halvası',
  'fındıq ləpəsi',
  'ağ gilas mürəbbəsi',
  'armudu stəkan dəsti',
  'zəfəran',
]

/**
 * createdAt has to lie in the past, since the notes are spread from there to now.
 */
interface Owner extends Document {
  createdAt: Date
  responsibleUser?: string
}
interface Customer extends Owner {
  contactSource?: string
}

/** Every new customer has notes, and whoever buys often has many. */
export function addNotes(
  backend: Backend,
  { contacts, companies, deals, projects }: Clients & { deals: DealRecord[]; projects: ProjectRecord[] },
) {
  const chance = chanceOf('notes')
  // The number is a multiple of 50, for example 7 * 50 = 350. Each call draws anew, so two stories
  // about one customer may speak of different goods.
  const tell = (story: Story) => story(chance.oneOf(goods), chance.between(2, 20) * 50)

  /** One story after the other, each within some days; the last has just happened. */
  function addAbout(field: 'contact_id' | 'company_id' | 'lead_id' | 'project_id', owner: Owner, told: Line[][]) {
    const since = owner.createdAt.getTime()
    // Each story gets an equal share of the owner's time and sits at its end. For a customer made
    // 90 days ago with three stories a share is 30 days: the first story falls between days 18 and
    // 30, the last within the 12 days before now.
    const share = (Date.now() - since) / told.length
    for (const [turn, lines] of told.entries()) {
      const until = since + share * (turn + 1)
      const from = until - Math.min(share, 12 * 86_400_000)
      const moments = lines.map(() => chance.moment(new Date(from), new Date(until)))
      // The lines build on each other, so the moments drawn at random must be in order before they
      // are matched to them.
      moments.sort((a, b) => a.getTime() - b.getTime())
      // The first of all was written when the record was made.
      if (turn === 0) moments[0] = owner.createdAt
      for (const [index, line] of lines.entries()) {
        const { text, tagIds, attached } = typeof line === 'string' ? { text: line } : line
        // Three notes in four are by the person responsible; the others are by one drawn from the
        // sellers, who may be the same person.
        const user_id = chance.happens(75) ? owner.responsibleUser : chance.oneOf(sellers)
        // Never two at the same moment: they are read in order.
        const createdAt = new Date(moments[index]!.getTime() + index)
        // The file gets the author and the moment of its note, so the two agree.
        const file = attached && addFile(backend, attached, { user_id, createdAt })
        // The collection the file was put in decides whether the note lists it as an image or as a
        // file.
        const images = file?.collection === 'notes_images' ? [file._id] : []
        const files = file?.collection === 'notes_file' ? [file._id] : []
        // The field name is computed, so the one function can tie a note to a contact, a company,
        // a deal or a project.
        put(backend, Notes, saved(NoteRecord, { [field]: owner._id, text, tagIds, images, files, user_id, createdAt }))
      }
    }
  }

  // Compares both fields, so the same count serves contacts and companies.
  const dealsOf = (id: string) => deals.filter(({ contacts, company }) => contacts === id || company === id).length

  function addAboutAll(field: 'contact_id' | 'company_id', customers: Customer[]) {
    for (const [index, customer] of customers.entries()) {
      // The last in the list has age 0, which holds as long as the newest customer stands last.
      const age = customers.length - 1 - index
      const isNew = age < 12
      // Well known are the first three of the list and whoever has at least three deals, but not
      // the newest twelve, who get one story each.
      const isKnownWell = !isNew && (index < 3 || dealsOf(customer._id) > 2)
      // Four in five of the remaining customers stay without notes.
      if (!isNew && !isKnownWell && chance.happens(80)) continue
      const beginning = beginnings[customer.contactSource ?? '']
      // Taking the remainder keeps the index within the ten stories: a well-known customer of age
      // 25 gets those at 5, 6 and 7.
      const chosen = Array.from({ length: isKnownWell ? 3 : 1 }, (_, turn) => stories[(age + turn) % stories.length]!)
      const [first = [], ...others] = chosen.map(tell)
      // The beginning joins the first story as one turn, so its first line takes the moment the
      // customer was made.
      addAbout(field, customer, [[...(beginning ? tell(beginning) : []), ...first], ...others])
    }
  }

  addAboutAll('contact_id', contacts)
  addAboutAll('company_id', companies)
  // About a quarter of the deals and two in five projects get a single story, drawn freely instead
  // of by age.
  for (const deal of deals) if (chance.happens(25)) addAbout('lead_id', deal, [tell(chance.oneOf(stories))])
  for (const project of projects) if (chance.happens(40)) addAbout('project_id', project, [tell(chance.oneOf(stories))])
}

function put<Doc extends Document>({ store }: Backend, kind: Kind<Doc>, document: Doc): Doc {
  store.database.put(store.table(kind, demoTenant), document)
  return document
}
