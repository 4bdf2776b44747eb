import { ClientCompanies } from 'backend/companies/kinds'
import { ContactCategories } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { CompanyRecord } from 'model/companies/companies'
import { newId } from 'model/platform/ids'
import { clean, longest } from 'model/platform/schema'
import { longestTag } from 'model/record/tags'
import { mayTag } from './dictionaries'
import { type Row, saysNothing } from './importCells'
import { asKnown } from './importChoices'
import type { Run } from './importRows'
import { ContactSources } from './kinds'
import { tagNamed } from './tags'

/** Gives the id of what a row names and nobody has entered yet. */
export type Make = (name: string, row?: Row) => string | undefined

interface Maker {
  /** Whether the person may add such an entry by hand, too. */
  mayMake(me: Me): boolean
  /** A column that was taken for this one by mistake must not bury the company's own entries. */
  most: number
  isName(name: string): boolean
  make(me: Me, name: string, row?: Row): string
}

const makers: Record<string, Maker> = {
  tagIds: {
    mayMake: mayTag,
    most: 500,
    // Google writes "* myContacts" for everybody.
    isName: name => name.length <= longestTag && !name.startsWith('* '),
    make: tagNamed,
  },
  contactSource: {
    mayMake: me => me.can('settings', 'show'),
    most: 100,
    isName: name => name.length <= longest.name,
    make: (me, value) => me.insert(ContactSources, { _id: newId(), value })._id,
  },
  company: {
    mayMake: me => me.can('companies', 'show') && me.can('companies', 'add'),
    most: Number.POSITIVE_INFINITY,
    isName: name => name.length <= longest.name,
    make: companyOf,
  },
}

/** It is for the same people as its first contact, and came from where he did. */
function companyOf(me: Me, companyname: string, row?: Row): string {
  const { contactCategory = '', contactSource, responsibleUser, groupId, publicData, followers, author } = row ?? {}
  const company = clean(CompanyRecord, {
    companyname,
    // Contacts have categories of their own besides those that they share with companies.
    contactCategory: me.get(ContactCategories, contactCategory) ? contactCategory : '',
    contactSource,
    responsibleUser,
    groupId,
    publicData,
    followers,
    author,
    createdAt: row?.createdAt,
    importedAt: row?.importedAt,
  })
  return me.insert(ClientCompanies, company)._id
}

/** Makes what is missing for a field, if the person may. With `counts` it only counts there what it would make. */
export function makerFor(me: Me, field: string, { counts, isRepeated }: Run): Make | undefined {
  const maker = makers[field]
  if (!maker?.mayMake(me)) return undefined
  let made = 0
  /** These were there when their rows were taken: somebody has renamed or deleted them since. */
  const gone = new Set<string>()
  return (name, row) => {
    if (isRepeated?.()) gone.add(asKnown(name))
    if (saysNothing(name) || gone.has(asKnown(name)) || !maker.isName(name) || made === maker.most) return undefined
    made++
    if (!counts) return maker.make(me, name, row)
    counts[field] = made
    return name
  }
}
