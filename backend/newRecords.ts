import type { Document } from 'live/selector'
import { ClientCompanies, Contacts, type Guarded, type Kind } from './kinds'
import type { Me } from './me'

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

/** The answer to the form was lost on its way, so the form was sent once more. */
export const isSentAgain = <Doc extends Document & { author?: string }>(me: Me, kind: Kind<Doc>, id: string) =>
  me.table(kind).get(id)?.author === me.id

/** A contact works for one company at most, and both name each other: who moves is gone from the old one. */
export function employ(me: Me, contactId: string, companyId: string | null): true {
  me.pull(ClientCompanies, 'contacts', contactId)
  if (companyId) {
    const { contacts } = me.wants(ClientCompanies, companyId)
    me.change(ClientCompanies, companyId, { contacts: [...contacts, contactId] })
  }
  return me.change(Contacts, contactId, { company: companyId })
}
