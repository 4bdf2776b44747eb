/*
 * Turns a list of outside contacts into contacts here, and remembers for each one it creates what
 * was written. `copyContacts` walks the list in portions, and `copy` decides for each person
 * whether to create, follow or skip. The remembered `written` part is the base of a three-way
 * comparison in `follow`: outside now, here now, and what the last copy wrote.
 */
import { setImmediate as nextTurn } from 'node:timers/promises'
import { Contacts } from 'backend/contacts/kinds'
import type { Me } from 'backend/platform/me'
import { prepareReachable } from 'backend/platform/reachable'
import { madeBy } from 'backend/record/newRecords'
import { whoHas } from 'backend/record/similar'
import { isSame } from 'live/merge'
import { editablePart } from 'model/accounts/rights'
import { ContactRecord } from 'model/contacts/contacts'
import { newId } from 'model/platform/ids'
import { fold } from 'model/platform/letters'
import { numbersIn } from 'model/platform/phones'
import { clean } from 'model/platform/schema'
import type { OutsideContact } from './contactsService'
import { ContactCopies, type ContactCopy } from './kinds'

interface Defaults {
  responsibleUser: string
  groupId: string
}

/**
 * Each portion is one transaction: 250 people make three, of 100, 100 and 50.
 */
const portion = 100

/**
 * Brings the contacts of somebody's outside account here. What an earlier time has written follows the account as long as
 * nobody has touched it; whoever was deleted here stays away.
 */
export async function copyContacts(me: Me, outside: readonly OutsideContact[], defaults: Defaults) {
  const count = { created: 0, updated: 0 }
  for (let start = 0; start < outside.length; start += portion) {
    // Everybody else is served in between.
    await nextTurn()
    me.transaction(() => {
      for (const person of outside.slice(start, start + portion)) {
        const done = copy(me, person, defaults)
        if (done) count[done]++
      }
    })
  }
  return count
}

function copy(me: Me, { id, name, phones, emails }: OutsideContact, defaults: Defaults) {
  const numbers = phones.flatMap(numbersIn)
  const { contactname, ...reach } = prepareReachable(
    clean(ContactRecord, {
      // Phones keep many people without a name, and call them so.
      contactname: [name, ...numbers, ...emails].find(text => text.trim()),
      phones: numbers.map(number => ({ type: 'mobile', number })),
      emails: emails.map(value => ({ type: 'private', value })),
    }),
  )
  if (!contactname) return undefined
  const written = { contactname, phones: reach.phones, emails: reach.emails }
  // Carries the user's id too, so two users who copy the same outside person each have a record of
  // their own.
  const _id = `${me.id} ${id}`
  const known = me.get(ContactCopies, _id)
  // Must come before `isHere`, which could find the very contact that an earlier copy made and so
  // keep it from ever being updated.
  if (known) return follow(me, known, written)
  if (isHere(me, written)) return undefined
  const contact = clean(ContactRecord, prepareReachable(madeBy(me, { _id: newId(), ...written, ...defaults })))
  me.insert(Contacts, { ...contact, importedAt: new Date() })
  me.insert(ContactCopies, { _id, userId: me.id, contact: contact._id, written })
  return 'created'
}

function follow(me: Me, { _id, contact: id, written: before }: ContactCopy, written: ContactCopy['written']) {
  const contact = id && me.get(Contacts, id)
  // The copy record outlives the contact, so a deleted one is still known and is not created
  // again.
  if (!contact) return undefined
  const fields = Object.keys(written) as (keyof ContactCopy['written'])[]
  // A field is taken over only if it changed outside and still stands here as last written. If
  // "Ann" was written, is "Ann B." here and "Anna" outside, the name stays "Ann B.".
  const fresh = fields.filter(field => !isSame(written[field], before[field]) && isSame(contact[field], before[field]))
  const changes = editablePart(me.rights, 'contacts', Object.fromEntries(fresh.map(field => [field, written[field]])))
  if (Object.keys(changes).length === 0) return undefined
  me.change(Contacts, id, prepareReachable(changes))
  // Only fields really taken over move the base. One that this user may not edit keeps its old
  // base and is tried again next time.
  me.change(ContactCopies, _id, { written: { ...before, ...changes } })
  return 'updated'
}

/** Somebody has typed him in already. */
const isHere = (me: Me, { contactname, phones }: ContactCopy['written']) =>
  phones.some(({ number }) =>
    whoHas(me, 'contact', number).some(other => fold(other.contactname) === fold(contactname)),
  )
