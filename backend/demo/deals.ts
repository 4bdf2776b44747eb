/*
 * Makes 260 deals for the given contacts and companies, some open, some won and some lost. For
 * each one the state is settled first, because it decides which customers may be drawn, when the
 * deal began and how far it came in its pipeline. Two maps live across the whole run: one numbers
 * the cards within each stage, the other remembers what a customer has already bought. The helpers
 * for dates at the end are exported in part, so that other records with stages can use them too.
 */
import { DealRecord } from 'model/deals/deals'
import type { StagePeriod } from 'model/deals/pipelines'
import { defaultCurrencyId } from 'model/platform/codes'
import { type Chance, chanceOf, day, numbered, saved } from './chance'
import type { Clients } from './contacts'
import { customValues } from './customFields'
import { ownership, someTags } from './ownership'
import { failReasons, pipelines } from './settings'

const subjects = [
  'Çay tədarükü',
  'Bayram səbətləri',
  'Restoran üçün qab-qacaq',
  'Aylıq sifariş',
  'Şirniyyat partiyası',
  'Otel mətbəxi üçün avadanlıq',
  'Korporativ hədiyyələr',
  'Ədviyyat dəstləri',
  'Kafe açılışı',
  'Toy süfrəsi',
  'Ofis üçün çay guşəsi',
  'Mövsümi mürəbbə sifarişi',
  'Quru meyvə və çərəz',
  'Qəhvə maşınının icarəsi',
  'Sərgi üçün nümunə dəsti',
  'Loqolu stəkanlar',
]
const failures = ['Növbəti il yenidən danışarıq.', 'Ödəniş şərtləri uyğun gəlmədi.', 'Qərar təxirə salındı.']

/** So many of them were won today: there are sales to see on any day. */
const wonToday = 4

/** Sales in every state. Each stands in the lists of its contact and its company too. */
export function foundDeals({ contacts, companies }: Clients) {
  const chance = chanceOf('deals')
  const companyById = new Map(companies.map(company => [company._id, company]))
  const cards = new Map<string, number>()
  const bought = new Map<string, string[]>()

  return numbered(260, nth => {
    // Of the nine entries four are open, three won and two lost, where null stands for open. The
    // first four deals skip the draw and are won.
    const status = nth < wonToday ? true : chance.oneOf([null, null, null, null, true, true, true, false, false])
    // What is closed was with customers of long standing, who stand first in both lists.
    const customers = status === null ? 1 : 1 / 3
    const contact = chance.happens(92) ? chance.oneOf(firstOf(contacts, customers)) : undefined
    // A deal with a contact takes that contact's company, which may be missing. Without a contact
    // a company is drawn, so at least one of the two exists, and the assertions below rely on it.
    const company = contact ? companyById.get(contact.company ?? '') : chance.oneOf(firstOf(companies, customers))
    // Nothing should be sold to somebody before they became a customer, so this date is the
    // earliest start. An open deal also starts no more than 100 days back: for a customer of 300
    // days the limit is 100, for one of 20 days it is 20.
    const since = (contact ?? company)!.createdAt.getTime()
    const owned =
      status === null
        ? ownership(chance, new Date(Math.max(since, day(-100).getTime())))
        : ownership(chance, new Date(since), day(-4))
    const endDay = nth < wonToday ? chance.moment(day(0), new Date()) : endOf(chance, owned.createdAt)

    const pipeline = chance.happens(65) ? pipelines[0]! : pipelines[1]!
    const stages = pipeline.lines.filter(({ archive }) => !archive)
    // A won deal has gone through every stage and stands in the last. Open and lost ones stop
    // anywhere, the last stage included.
    const reached = status ? stages.length - 1 : chance.between(0, stages.length - 1)
    const line = stages[reached]!._id
    // Cards are numbered from 1 within each stage, in the order the deals are made.
    const index = (cards.get(line) ?? 0) + 1
    cards.set(line, index)

    // The company counts before the contact, so colleagues from one firm share a list and don't
    // order the same subject twice. With sixteen subjects, a customer can have at most sixteen
    // deals.
    const customer = (company ?? contact)!._id
    const before = bought.get(customer) ?? []
    const subject = chance.oneOf(subjects.filter(one => !before.includes(one)))
    bought.set(customer, [...before, subject])

    // An open deal gets no endDay, though one was drawn, because stagePeriods still needs it as
    // the limit for its steps. Its date is when it is due; for a closed deal it is the day it
    // ended.
    return saved(DealRecord, {
      _id: `demoDeal${nth + 1}`,
      leadname: `${subject}, ${company?.companyname ?? contact!.contactname}`,
      contacts: contact?._id,
      company: company?._id,
      budget: chance.between(4, 400) * 50,
      currency: defaultCurrencyId,
      pipe: pipeline._id,
      line,
      lineDates: stagePeriods(chance, stages.slice(0, reached + 1), owned.createdAt, endDay, status !== null),
      index,
      status,
      endDay: status === null ? undefined : endDay,
      fail_reason: status === false ? chance.oneOf(failReasons)._id : undefined,
      fail_desc: status === false && chance.happens(50) ? chance.oneOf(failures) : undefined,
      date: status === null ? dueDate(chance, owned.createdAt) : endDay,
      lead_perc: pipeline.hope && chance.happens(60) ? chance.between(1, 9) * 10 : undefined,
      contactSource: (contact ?? company)!.contactSource,
      tagIds: someTags(chance),
      voen: company?.voen,
      customFields: customValues(chance, 'leads'),
      ...owned,
    })
  })
}

/**
 * slice cuts the fraction off: a third of 160 companies is 53.33, which gives the first 53.
 */
const firstOf = <Entry>(list: Entry[], share: number) => list.slice(0, list.length * share)

/** Some are late already. */
const dueDate = (chance: Chance, begun: Date) =>
  new Date(Math.max(begun.getTime(), day(chance.between(-7, 60), 18).getTime()))

/** Most are decided within six weeks. */
export const endOf = (chance: Chance, begun: Date) =>
  chance.moment(begun, new Date(Math.min(begun.getTime() + 42 * 86_400_000, Date.now())))

/** How long a record stood in each stage up to its present one, which has not ended as long as the record is open. */
export function stagePeriods(
  chance: Chance,
  stages: { _id: string }[],
  from: Date,
  until: Date,
  isClosed: boolean,
): StagePeriod[] {
  // One step for each stage after the first, each drawn on its own between the two dates. A single
  // stage has no steps.
  const steps = stages.slice(1).map(() => chance.moment(from, until))
  // The draws come in any order, so they are sorted to keep the stages in sequence. Each stage
  // then ends at the moment the next one begins; the last has no next one and ends at "until" if
  // closed, or stays null.
  const entered = [from, ...steps.sort((a, b) => a.getTime() - b.getTime())]
  return stages.map(({ _id }, index) => ({
    line_id: _id,
    sDate: entered[index]!,
    eDate: entered[index + 1] ?? (isClosed ? until : null),
  }))
}
