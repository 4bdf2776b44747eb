/*
 * Makes the contacts and companies that the demo company sells to, linked in both directions.
 * Names come first: a few fixed ones lead each list and chance fills it up to its set size.
 * Contacts are built before companies, because choosing an employer for a contact also fills the
 * staff list that the company record then takes over. The position in the list matters throughout:
 * it gives the id, the phone digits and the date since when somebody is a customer.
 */
import { prepareReachable } from 'backend/platform/reachable'
import { contactCategories } from 'backend/platform/sharedLists'
import { CompanyRecord } from 'model/companies/companies'
import { ContactRecord, type EmailEntry, type PhoneEntry } from 'model/contacts/contacts'
import { startOfDay } from 'model/platform/dates'
import { latinLetters } from 'model/platform/mergeCodes'
import { type Chance, chanceOf, saved } from './chance'
import { customValues } from './customFields'
import { companyTrades, companyWords, familyNames, menNames, posts, russianNames, womenNames } from './names'
import { customerSince, ownership, someTags } from './ownership'
import { contactSources, ownCompanyCategories, ownContactCategories } from './settings'

/**
 * What is known of somebody before the record is made. An optional field that is missing is drawn
 * by chance or left out in contactFor.
 */
interface Person {
  contactname: string
  gender: 'male' | 'female'
  address: string
  /** Her employer; chance decides for the others. */
  works?: string
  born?: string
  number?: string
  tagIds?: string[]
}

/** Nigar's number, which a contact of the company next door has too. */
export const sharedNumber = '050 014 20 01'

/**
 * These stand first in the contacts, so they keep the ids demoContact1 and demoContact2. Both were
 * born on 15 April, and their employers must be spelled exactly as in knownCompanies, or the
 * search by name finds none.
 */
const knownPeople: Person[] = [
  {
    contactname: 'Nigar Əliyeva',
    gender: 'female',
    address: 'nigar.eliyeva',
    works: 'Sahil Qida',
    born: '1990-04-15',
    number: sharedNumber,
    tagIds: ['vip'],
  },
  { contactname: 'Rauf Səlimov', gender: 'male', address: 'rauf.selimov', works: 'Şəki MMC', born: '1978-04-15' },
]
const knownCompanies = ['Sahil Qida', 'Şəki MMC', 'Меридиан Трейд']

/**
 * The position of a contact is measured against this number in customerSince, and everybody()
 * draws names until it is reached.
 */
const contactCount = 420
const companyCount = 160

/** The people and firms that the company sells to. Both sides of a link name each other. */
export function foundClients() {
  const chance = chanceOf('clients')
  const companies = companyNames(chance).map((companyname, index) => ({ _id: `demoCompany${index + 1}`, companyname }))
  // Starts with an empty list for each company, so the lookups below always find one, even for a
  // firm where nobody works.
  const staff = new Map<string, string[]>(companies.map(({ _id }) => [_id, []]))

  // A named employer is searched for by name; otherwise about 70 in 100 get a random one. When
  // chance says no, the result is false, which is turned into undefined before contactFor sees it.
  const contacts = everybody(chance).map((person, index) => {
    const employer = person.works
      ? companies.find(({ companyname }) => companyname === person.works)
      : chance.happens(70) && chance.oneOf(companies)
    const _id = `demoContact${index + 1}`
    // Writes the company's side of the link. The contact's side is set in contactFor from the same
    // employer, so the two agree.
    if (employer) staff.get(employer._id)!.push(_id)
    return contactFor(chance, _id, person, employer || undefined, index)
  })

  // The staff lists are complete only after the contacts have been made, so companies can't be
  // turned into records any earlier.
  return {
    contacts,
    companies: companies.map((company, index) => companyFor(chance, company, staff.get(company._id)!, index)),
  }
}
export type Clients = ReturnType<typeof foundClients>

function contactFor(
  chance: Chance,
  _id: string,
  { contactname, gender, address, born, number, tagIds }: Person,
  employer: { _id: string; companyname: string } | undefined,
  index: number,
) {
  // A fixed number is used as it stands; the others are derived from the index, so no two contacts
  // share their last four digits.
  const phones: PhoneEntry[] = [{ type: 'mobile', number: number ?? spelled(chance, mobileNumber(chance, index)) }]
  if (chance.happens(20)) phones.push({ type: 'work', number: spelled(chance, `12014${3000 + index}`) })
  const emails: EmailEntry[] = [{ type: 'private', value: `${address}@poct.example` }]
  // The company address is put before the private one, so it is the first email of anybody who has
  // an employer.
  if (employer) emails.unshift({ type: 'company', value: `${address}@${domainOf(employer.companyname)}` })
  // Phones and emails are dropped for some, to show incomplete records, but a person with a fixed
  // number always keeps it. A fixed birthday is likewise kept without asking chance.
  return prepareReachable(
    saved(ContactRecord, {
      _id,
      contactname,
      gender,
      phones: number || chance.happens(92) ? phones : [],
      emails: chance.happens(75) ? emails : [],
      social: chance.happens(15) ? [{ type: 'instagram', link: `https://instagram.example/${address}` }] : [],
      contactCategory: chance.oneOf([...contactCategories, ...ownContactCategories])._id,
      contactSource: chance.oneOf(contactSources)._id,
      company: employer?._id,
      birthday: born || chance.happens(55) ? startOfDay(new Date(born ?? birthday(chance))) : null,
      post: employer && chance.oneOf(posts),
      tagIds: tagIds ?? someTags(chance),
      customFields: customValues(chance, 'contact'),
      ...ownership(chance, ...customerSince(index, contactCount)),
    }),
  )
}

function companyFor(
  chance: Chance,
  { _id, companyname }: { _id: string; companyname: string },
  contacts: string[],
  index: number,
) {
  const domain = domainOf(companyname)
  const phones: PhoneEntry[] = [{ type: 'city', number: spelled(chance, `12014${1000 + index}`) }]
  // The offset of 5000 keeps company mobiles apart from those of contacts: contacts end in 2002 to
  // 2421, companies in 7002 to 7161.
  if (chance.happens(40)) phones.push({ type: 'mobile', number: spelled(chance, mobileNumber(chance, 5000 + index)) })
  return prepareReachable(
    saved(CompanyRecord, {
      _id,
      companyname,
      contacts,
      phones,
      emails: [{ type: 'company', value: `info@${domain}` }],
      social: chance.happens(30)
        ? [{ type: 'facebook', link: `https://facebook.example/${domain.split('.')[0]}` }]
        : [],
      web_site: chance.happens(60) ? `https://www.${domain}` : '',
      contactCategory: chance.oneOf([...contactCategories, ...ownCompanyCategories])._id,
      contactSource: chance.oneOf(contactSources)._id,
      voen: chance.happens(70) ? `00140${10000 + index * 7}` : undefined,
      tagIds: someTags(chance),
      customFields: customValues(chance, 'companies'),
      ...ownership(chance, ...customerSince(index, companyCount)),
    }),
  )
}

/** Nobody has the same name as somebody else, so that a name finds one person. */
function everybody(chance: Chance): Person[] {
  // The name is the key, and a Map keeps the order of insertion: known people first, then the
  // Russian names, then the drawn ones.
  const people = new Map(knownPeople.map(person => [person.contactname, person]))
  for (const [contactname, address, gender] of russianNames)
    people.set(contactname, { contactname, address, gender, tagIds: ['russianSpeaking'] })
  // The size grows only with a new name, so a repeated draw just leads to another round. The name
  // lists must offer enough combinations, or the loop would not end.
  while (people.size < contactCount) {
    const gender = chance.oneOf(['male', 'female'] as const)
    const familyName = chance.oneOf(familyNames)
    const contactname =
      gender === 'male'
        ? `${chance.oneOf(menNames)} ${familyName}`
        : `${chance.oneOf(womenNames)} ${familyName.replace(/v$/, 'va')}`
    people.set(contactname, { contactname, gender, address: latinLetters(contactname).toLowerCase().replace(' ', '.') })
  }
  return [...people.values()]
}

function companyNames(chance: Chance): string[] {
  // The set compares names before " MMC" is added, so a drawn name gets the ending or goes without
  // it, but doesn't appear both ways. The known names come first and stay unchanged.
  const names = new Set(knownCompanies)
  while (names.size < companyCount) names.add(`${chance.oneOf(companyWords)} ${chance.oneOf(companyTrades)}`)
  return [...names].map((name, index) => (index < knownCompanies.length ? name : name + chance.oneOf(['', ' MMC'])))
}

/** "info@sekimmc.example"; a name in Cyrillic keeps nothing of itself. */
const domainOf = (companyname: string) =>
  `${
    latinLetters(companyname)
      .toLowerCase()
      .replace(/[^a-z]/g, '') || 'meridian'
  }.example`

const twoDigits = (number: number) => String(number).padStart(2, '0')

/** On 15 April only the known people have theirs. */
function birthday(chance: Chance) {
  // Days stop at 28, so the date exists in every month, February included.
  const monthAndDay = `${twoDigits(chance.between(1, 12))}-${twoDigits(chance.between(1, 28))}`
  return `${chance.between(1955, 2003)}-${monthAndDay === '04-15' ? '04-16' : monthAndDay}`
}

/**
 * Gives nine digits: two for the operator, 014, and four that count up from 2002. Index 0 with 50
 * makes 500142002, one past the last digits of sharedNumber.
 */
const mobileNumber = (chance: Chance, index: number) =>
  `${chance.oneOf(['50', '51', '55', '70', '77', '99'])}014${2002 + index}`

/** The nine digits as colleagues agreed to type them; now and then somebody was in a hurry. */
function spelled(chance: Chance, digits: string): string {
  // Splits nine digits into groups of 2, 3, 2 and 2, so 500142002 becomes 50, 014, 20 and 02.
  const [code, a, b, c] = [digits.slice(0, 2), digits.slice(2, 5), digits.slice(5, 7), digits.slice(7)]
  // Ten of the twelve choices are the agreed form, "+994 50 014 20 02". The other two are "050 014
  // 20 02" and "0500142002".
  const agreed = Array<string>(10).fill(`+994 ${code} ${a} ${b} ${c}`)
  return chance.oneOf([...agreed, `0${code} ${a} ${b} ${c}`, `0${digits}`])
}
