/*
 * Declares the guarded kind for contact records, stored as `'contact'`, keyed by `addresses`.
 */
import { kind } from 'backend/platform/kinds'
import { addresses } from 'backend/record/kinds'
import type { ContactRecord } from 'model/contacts/contacts'

export const Contacts = kind<ContactRecord>('contact', { guarded: true, keys: { addresses } })
