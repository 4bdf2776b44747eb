import { page } from 'client/platform/pages'

export const contactPages = {
  contactList: page(() => import('./ContactList'), 'ContactList'),
  contactAdd: page(() => import('./ContactAdd'), 'ContactAdd'),
  contact: page(() => import('./Contact'), 'Contact'),
}
