/*
 * Registers the contact pages; contactList also takes the contact page as an argument.
 */
import { page } from 'client/platform/pages'

const contact = page(() => import('./Contact'), 'Contact')

export const contactPages = {
  contactList: page(() => import('./ContactList'), 'ContactList', contact),
  contactAdd: page(() => import('./ContactAdd'), 'ContactAdd'),
  contact,
}
