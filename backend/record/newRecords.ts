import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { type Guarded, isOfGroup, type Kind } from 'backend/platform/kinds'
import { checkLinks, takeOut } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { isSame } from 'live/merge'
import type { Document } from 'live/selector'
import { SentForms } from './kinds'
import { withTags } from './tags'

/**
 * Who made a record, who follows it and whether everybody may see it is not for the form to say. What nobody looks after
 * is followed by nobody, unless its maker would not see it himself.
 */
export function madeBy<Fields extends Guarded>(me: Me, fields: Fields) {
  const { responsibleUser = 'none', groupId = 'none' } = fields
  const isForOthers = !me.isRoot && isOfGroup(fields) && groupId !== me.groupId
  const followers = new Set([responsibleUser, me.id].filter(id => id && id !== 'none'))
  return {
    ...fields,
    author: me.id,
    followers: responsibleUser === 'none' && !isForOthers ? [] : [...followers],
    publicData: groupId === 'none',
  }
}

/**
 * Stores what a form has filled in, and tells which fields count. When its answer was lost on the way, the form comes
 * again, perhaps with corrections: there is still one record, and what others have changed meanwhile stays. `linked` are
 * fields of the form that the caller stores himself.
 */
export function store<Doc extends Document>(
  me: Me,
  kind: Kind<Doc>,
  sentAs: Doc,
  linked: Partial<Doc> = {},
): ReadonlySet<string> {
  const document = withTags(me, sentAs)
  const form = { ...document, ...linked } as Record<string, unknown>
  const known = me.table(kind).get(document._id) as Record<string, unknown> | undefined
  const sent = known && sentBefore(me, kind, document._id)
  const groups: readonly (readonly string[])[] = kind.together ?? []
  const isLeft = (name: string) => isSame(known?.[name], sent?.[name])
  const isTaken = (name: string) =>
    !sent ||
    (name !== 'createdAt' &&
      !isSame(form[name], sent[name]) &&
      (groups.find(group => group.includes(name)) ?? [name]).every(isLeft))
  const taken = new Set(Object.keys({ ...sent, ...form }).filter(isTaken))

  checkLinks(me, kind, form, sent && (known as unknown as Doc))
  if (sent) {
    const corrections = [...taken].filter(name => !(name in linked)).map(name => [name, form[name]])
    me.change(kind, document._id, Object.fromEntries(corrections))
  } else me.insert(kind, document)
  const latest = { _id: formId(kind, document._id), userId: me.id, sentAt: new Date(), form }
  if (me.get(SentForms, latest._id)) me.change(SentForms, latest._id, latest)
  else me.insert(SentForms, latest)
  return taken
}

/** What the person himself has sent as this new record. */
export function sentBefore<Doc extends Document>(me: Me, kind: Kind<Doc>, id: string) {
  const earlier = me.get(SentForms, formId(kind, id))
  return earlier?.userId === me.id ? earlier.form : undefined
}

const formId = <Doc extends Document>({ name }: Kind<Doc>, id: string) => `${name}/${id}`

/** A contact works for one company at most, and both name each other: who moves is gone from the old one. */
export function employ(me: Me, contactIds: readonly string[], companyId: string | null) {
  takeOut(me, ClientCompanies, 'contacts', contactIds)
  if (companyId && contactIds.length > 0) {
    const { contacts } = me.wants(ClientCompanies, companyId)
    me.change(ClientCompanies, companyId, { contacts: [...new Set([...contacts, ...contactIds])] })
  }
  for (const id of contactIds) me.change(Contacts, id, { company: companyId })
}
