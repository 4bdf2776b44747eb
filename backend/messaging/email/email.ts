import { answers, feeds } from 'backend/platform/answers'
import { EmailTemplates, Users } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { CallError } from 'live/CallError'
import { canSendEmail } from 'model/accounts/userHelpers'
import { emailMethods, emailPublications } from 'model/messaging/emailMethods'
import { EmailTemplateRecord } from 'model/messaging/messages'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { clean } from 'model/platform/schema'

/** Goes on only for whoever may send e-mails. */
export function needsEmail(me: Me): Me {
  if (!canSendEmail(me.user)) throw new CallError(TolvanErrorReasons.noEmailSendAccess)
  return me
}

/** The company's texts are kept among its settings. */
const mayKeepTexts = (me: Me) => needsEmail(me.needs('settings', 'show'))

export const emailAnswers = answers(emailMethods, {
  'emailTemplate.save'(me, template) {
    const { _id, ...changes } = template
    if (mayKeepTexts(me).get(EmailTemplates, _id)) me.change(EmailTemplates, _id, changes)
    else me.insert(EmailTemplates, clean(EmailTemplateRecord, template))
    return _id
  },
  'emailTemplate.remove': (me, id) => mayKeepTexts(me).remove(EmailTemplates, id),
  'edit.emailSign': (me, html) =>
    needsEmail(me).change(Users, me.id, { profile: { ...me.user.profile, emailSign: html.trim() || undefined } }),
})

export const emailFeeds = feeds(emailPublications, {
  emailTemplates: me => ({
    emailTemplates: canSendEmail(me.user) ? me.find(EmailTemplates, {}, { sort: { createdAt: -1 } }) : [],
  }),
})
