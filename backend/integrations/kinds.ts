import { Contacts } from 'backend/contacts/kinds'
import { kind, Users } from 'backend/platform/kinds'
import type { ContactRecord } from 'model/contacts/contacts'
import type { WebFormRecord } from 'model/integrations/webForms'

/** The group is that of the records which a form makes; whoever may see the settings sees all forms. */
export const WebForms = kind<WebFormRecord>('webforms', { guarded: false })
/** Contacts that came from somebody's outside account, so that they follow it. */
export const ContactCopies = kind<ContactCopy>('contact_copies', {
  links: { userId: [Users], contact: [Contacts] },
})

export interface ContactCopy {
  /** The person's id and what the service calls the contact. */
  _id: string
  userId: string
  /** None once it was deleted here. */
  contact?: string
  written: Pick<ContactRecord, 'contactname' | 'phones' | 'emails'>
}
