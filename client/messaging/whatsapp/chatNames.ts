import type { ChatRow } from 'model/messaging/whatsappMethods'
import { fullNumber } from 'model/platform/phones'
import { recordKinds } from 'model/record/recordKinds'

/** With whom it is: the contact, else the company, else nobody but a number. */
export function partnerOf({ contacts: [contact], companies: [company] }: ChatRow) {
  if (contact) return { name: contact.contactname, path: recordKinds.contact.path + contact._id }
  return company && { name: company.companyname, path: recordKinds.company.path + company._id }
}

export const chatPath = (id: string) => `/wazzupMessages?contactId=${id}`

/** WhatsApp has numbers by their digits alone, the country's first. */
export const chatNumber = (digits: string) => fullNumber(/^\d{10,}$/.test(digits) ? `+${digits}` : digits)
