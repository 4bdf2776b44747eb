import { ClientCompanies, Contacts, type Guarded, type Kind } from 'backend/platform/kinds'
import { replace } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import type { Document } from 'live/selector'

/** Who made a record, who follows it and whether everybody may see it is not for the form to say. */
export function madeBy<Fields extends Guarded>(me: Me, fields: Fields) {
  const { responsibleUser = 'none', groupId = 'none' } = fields
  return {
    ...fields,
    author: me.id,
    followers: responsibleUser === 'none' ? [] : [...new Set([responsibleUser, me.id])],
    publicData: groupId === 'none',
  }
}

const day = 24 * 60 * 60 * 1000

/**
 * Stores what a form has filled in. When its answer was lost on the way, the form comes again, perhaps with corrections:
 * then the last one counts, and there is still one record.
 */
export function store<Doc extends Document & { author?: string; createdAt: Date }>(
  me: Me,
  kind: Kind<Doc>,
  document: Doc,
) {
  const known = me.table(kind).get(document._id)
  const isSentAgain = known?.author === me.id && known.createdAt.getTime() > Date.now() - day
  if (isSentAgain) me.change(kind, document._id, { ...document, createdAt: known.createdAt })
  else me.insert(kind, document)
}

/** A contact works for one company at most, and both name each other: who moves is gone from the old one. */
export function employ(me: Me, contactId: string, companyId: string | null): true {
  replace(me, ClientCompanies, 'contacts', contactId)
  if (companyId) {
    const { contacts } = me.wants(ClientCompanies, companyId)
    me.change(ClientCompanies, companyId, { contacts: [...contacts, contactId] })
  }
  return me.change(Contacts, contactId, { company: companyId })
}
