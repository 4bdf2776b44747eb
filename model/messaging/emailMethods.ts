import { method, publication } from 'model/platform/contract'
import { anyText, Id, longest } from 'model/platform/schema'
import { z } from 'zod'
import { EmailTemplateRecord } from './messages'

/** What its form says of a template; with its id, one that is sent twice is stored once. */
export const EmailTemplateEntry = EmailTemplateRecord.omit({ createdAt: true })

export const emailMethods = {
  /** A new one, or one that is there. */
  'emailTemplate.save': method([EmailTemplateEntry], Id),
  'emailTemplate.remove': method([Id], z.literal(true)),
  /** The own signature; an empty one stands for the usual words. */
  'edit.emailSign': method([anyText({ max: longest.note })], z.literal(true)),
}

export const emailPublications = {
  emailTemplates: publication([], { emailTemplates: EmailTemplateRecord }),
}
