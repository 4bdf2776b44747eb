/*
 * Registers the WhatsApp chat page, whose module `page` receives as an import function.
 */
import { type Pages, page } from 'client/platform/pages'

export const whatsappPages = {
  wzWhatsapp: page(() => import('./ChatPage'), 'ChatPage'),
} satisfies Pages
