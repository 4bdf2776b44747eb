import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { ContactCategories, type Kind } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { textIn } from 'backend/platform/texts'
import { fold } from 'model/platform/letters'
import { languageCodes } from 'model/platform/reference'
import type { ValueRecord } from 'model/record/dictionaries'
import { partsOf, type Row, saysAnything, type Tell, type Value } from './importCells'
import type { Make } from './importMakers'
import { ContactSources, Tags } from './kinds'

/** Nobody is taken away from his company, nor from the one that an earlier row has linked him with. */
export function workless(me: Me, begun = Number.POSITIVE_INFINITY): (contact: string) => boolean {
  const linked = new Set<string>()
  return id => {
    const contact = me.get(Contacts, id)
    if (!contact || linked.has(id)) return false
    linked.add(id)
    // Before a restart, this import may have linked him itself.
    const { importedAt } = me.get(ClientCompanies, contact.company ?? '') ?? {}
    return !contact.company || (importedAt !== undefined && importedAt.valueOf() >= begun)
  }
}

export type Named = [name: string, id: string]

/** However it is typed. */
export const asKnown = (name: string) => fold(name.trim().replace(/\s+/g, ' '))

/** Of several people or companies with one name, nobody knows which is meant. */
function unmistakable(choices: Named[]): Named[] {
  const ids = new Map<string, string>()
  for (const [name, id] of choices) {
    const known = asKnown(name)
    ids.set(known, ids.has(known) ? '' : id)
  }
  return [...ids]
}

/** What a field chooses from, under every name that it has. Nothing for a field that holds its text. */
export function choicesOf(me: Me, field: string, categories: Kind<ValueRecord>): Named[] | undefined {
  const entries = (kind: Kind<ValueRecord>) => me.find(kind).map(({ _id, value }): Named => [value, _id])
  switch (field) {
    case 'contactCategory': {
      const shared = me.find(ContactCategories).flatMap(({ _id, name, i18n = {} }) => {
        const names = [name, ...Object.values(i18n).map(translated => translated.name ?? name)]
        return names.map((each): Named => [each, _id])
      })
      return [...shared, ...entries(categories)]
    }
    case 'contactSource':
      return entries(ContactSources)
    case 'tagIds':
      return me.find(Tags).map(({ _id, name }) => [name, _id])
    case 'company':
      return me.can('companies', 'show')
        ? unmistakable(me.find(ClientCompanies).map(({ _id, companyname }) => [companyname, _id]))
        : []
    case 'contacts':
      return me.can('contacts', 'show')
        ? unmistakable(me.find(Contacts).map(({ _id, contactname }) => [contactname, _id]))
        : []
    case 'gender':
      return languageCodes.flatMap(language =>
        ['male', 'female'].map((gender): Named => [textIn(language)(`accounts.${gender}`), gender]),
      )
  }
}

interface FinderRules {
  make?: Make
  isFree?(id: string): boolean
}

/** Finds what is chosen by its name. Where several can be, a text that is no name may be a list of them. */
export function finder(choices: Named[], multi = false, { make, isFree = () => true }: FinderRules = {}) {
  const ids = new Map(choices.map(([name, id]) => [asKnown(name), id]))
  return (values: Value[], tell: Tell, row?: Row): string[] =>
    values.flatMap(({ text }) => {
      const names = !multi || ids.has(asKnown(text)) ? [text] : partsOf(text)
      return names.flatMap(name => {
        const id = ids.get(asKnown(name)) ?? (saysAnything(name) ? make?.(name, row) : undefined)
        if (id) ids.set(asKnown(name), id)
        if (id && isFree(id)) return id
        if (saysAnything(name)) tell(name)
        return []
      })
    })
}
