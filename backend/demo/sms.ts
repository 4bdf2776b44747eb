/*
 * Supplies the demo company with SMS templates and a history of 200 messages. The history is drawn
 * from the contacts and companies passed in, so those must exist first; each message takes its
 * receiver from the ones that have a local mobile number.
 */
import { SmsRecord, SmsTemplateRecord } from 'model/messaging/messages'
import { isLocalMobileNumber } from 'model/platform/phones'
import { chanceOf, day, numbered, saved } from './chance'
import type { Clients } from './contacts'

/**
 * The parts between exclamation marks are placeholders with a path to a field, so they must
 * survive any change of the wording. Ids count from 1, while the creation dates run from 90 to 88
 * days back.
 */
export const smsTemplates = [
  ['Bayram iş saatları', 'Salam, !contact.name! 31 dekabra qədər bütün bayram səbətlərinə 10% endirim var.'],
  ['Sifariş yoldadır', 'Sifarişiniz yoldadır və bu gün saat 18:00-a qədər çatacaq.'],
  ['Ödəniş xatırlatması', 'Hörmətli !deal.contact.name, hesab-fakturanın ödəniş müddəti sabah bitir.'],
].map(([name, text], index) =>
  saved(SmsTemplateRecord, {
    _id: `demoSmsTemplate${index + 1}`,
    name: name!,
    text: text!,
    userId: 'demoUserdemo',
    createdAt: day(-90 + index),
  }),
)

// As they leave: in letters that every phone shows.
const shortMessages = [
  'Salam! 31 dekabra qeder butun bayram sebetlerine 10% endirim var. Sifaris ucun zeng edin: 012 555 01 23',
  'Sifarisiniz sabah saat 11:00-da catdirilacaq.',
  'Hesab-fakturani e-poctla gonderdik.',
  'Usta cume gunu saat 10:00-da gelecek.',
  'Zenginizi qacirdiq, saat 16:00-da yeniden yigacagiq.',
  'Odenisiniz ucun tesekkur edirik!',
]

const smsSenders = ['demo', 'manager', 'seller', 'murad'].map(username => `demoUser${username}`)

/** Nearly all have arrived. */
export function foundSms({ contacts, companies }: Clients) {
  const chance = chanceOf('sms')
  const receivers = [
    ...contacts.map(({ _id, phones }) => ({ _id, phones, receiverKind: 'contact' as const })),
    ...companies.map(({ _id, phones }) => ({ _id, phones, receiverKind: 'company' as const })),
  ].flatMap(({ _id, phones, receiverKind }) => {
    // The first local mobile number counts, even if another number is listed before it. Whoever
    // has none yields an empty array, which flatMap drops, so no message is left without a number.
    const mobile = phones.find(({ number }) => isLocalMobileNumber(number))
    return mobile ? { obj_id: _id, receiverKind, number: mobile.number } : []
  })
  // The first eight messages fall on today, so that the current day has some. Five fail, at
  // indexes 5, 45, 85, 125 and 165. Four more, at 9, 69, 129 and 189, have success undefined,
  // which is neither arrived nor failed. The two series never meet.
  return numbered(200, index =>
    saved(SmsRecord, {
      _id: `demoSms${index + 1}`,
      userId: chance.oneOf(smsSenders),
      text: chance.oneOf(shortMessages),
      ...chance.oneOf(receivers),
      createdAt: chance.moment(index < 8 ? day(0) : day(-120), new Date()),
      result:
        index % 40 === 5 ? { success: false, content: 'wrong number' } : { success: index % 60 !== 9 || undefined },
    }),
  )
}
