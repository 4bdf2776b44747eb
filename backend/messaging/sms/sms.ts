/*
 * Answers the SMS calls and fills the SMS feeds. What costs, sends or changes something asks for
 * the right first and throws without it, while `thisObjSmsCount` and the feeds give 0 or an empty
 * list instead. Cost and sending both rest on `written`, so they see the same receivers and filled
 * texts.
 */
import { SmsTemplates } from 'backend/messaging/kinds'
import { answers, feeds, slow } from 'backend/platform/answers'
import { forbidden, type Me } from 'backend/platform/me'
import { store } from 'backend/record/newRecords'
import { smsActive } from 'model/accounts/userHelpers'
import { SmsTemplateRecord } from 'model/messaging/messages'
import { smsMethods, smsPublications } from 'model/messaging/smsMethods'
import { clean } from 'model/platform/schema'
import { deleteAccount, saveAccount } from './account'
import { countSms, smsFound, smsOf } from './history'
import { costOf, sendSms, written } from './writing'

/** Goes on only for whoever may send SMS. */
function needsSms(me: Me): Me {
  if (!smsActive(me.user)) throw forbidden()
  return me
}

/** The company's texts are kept among its settings. */
const mayKeepTexts = (me: Me) => needsSms(me.needs('settings', 'show'))

export const smsAnswers = answers(smsMethods, {
  // Counts parts, not people: two receivers with texts of one and two parts make `people` 2 and
  // `count` 3. Numbers already served under the same id are left out only in `sendSms`.
  smsCost: (me, text, receivers) => costOf(written(needsSms(me), text, receivers)),
  sendSmsBulk: (me, text, receivers) => sendSms(needsSms(me), text, receivers),
  // `most` caps the parts: with 10, a sending of 10 goes on and one of 11 throws before anything
  // is stored.
  sendSmsBulkToAll: (me, text, receivers, most) => sendSms(needsSms(me), text, receivers, most),
  thisObjSmsCount: (me, kind, id) => (smsActive(me.user) ? countSms(me, kind, id) : 0),
  saveSmsSettings: slow(saveAccount),
  deleteSMSSettings: deleteAccount,
  addSmsTemplate(me, template) {
    // `userId` stands after the spread, so the caller's own id replaces one that came with the
    // template.
    store(mayKeepTexts(me), SmsTemplates, clean(SmsTemplateRecord, { ...template, userId: me.id }))
    return template._id
  },
  editSmsTemplate: (me, id, changes) => mayKeepTexts(me).change(SmsTemplates, id, changes),
  deleteSmsTemplate: (me, id) => mayKeepTexts(me).remove(SmsTemplates, id),
})

export const smsFeeds = feeds(smsPublications, {
  smsHistory: (me, { searchQuery, pageNum }) => ({
    sms_base: smsActive(me.user) ? smsFound(me, searchQuery, pageNum) : [],
  }),
  thisObjSms: (me, kind, id, limit) => ({ sms_base: smsActive(me.user) ? smsOf(me, kind, id, limit) : [] }),
  smsTemplates: me => ({
    smsTemplates: smsActive(me.user) ? me.find(SmsTemplates, {}, { sort: { createdAt: -1 } }) : [],
  }),
})
