/*
 * Makes the demo's mail out of fixed texts: templates, recent and older received letters, and
 * letters sent by the company. The three builders take the contacts, keep those with an email
 * address, and draw people and moments from a chance of their own name, so that the draws of one
 * are kept apart from those of another. Dates are counted back from now, and each finished record
 * goes through `saved` with its schema.
 */
import { EmailTemplateRecord, ReceivedEmailRecord, SentEmailRecord } from 'model/messaging/messages'
import { EmailSentStatus } from 'model/platform/codes'
import { chanceOf, day, inTurn, numbered, saved } from './chance'
import type { Clients } from './contacts'
import { demoTenant } from './people'
import { companyMailbox } from './services'

/**
 * Numbers and dates come from the position: the second template is `demoEmailTemplate2` and was
 * made 89 days ago. Inserting one in the middle therefore renames those after it.
 */
export const emailTemplates = [
  ['Kommersiya təklifi', 'Salam, !contact.name! Təklifimiz əlavədədir. Suallarınız olsa, yazın.'],
  ['Yeni qiymətlər', 'Hörmətli müştərilər, !company.name üçün yeni qiymət siyahısını göndəririk.'],
  ['Təşəkkür', 'Bizi seçdiyiniz üçün təşəkkür edirik. Növbəti sifarişinizə 5% endirim var.'],
].map(([name, text], index) =>
  saved(EmailTemplateRecord, {
    _id: `demoEmailTemplate${index + 1}`,
    name: name!,
    html: `<p>${text}</p>`,
    createdAt: day(-90 + index),
  }),
)

/**
 * The order matters: the first two become the unread letters. The older mail draws from the same
 * list, so a new text can turn up there as well. `as const` keeps the entries as pairs, so subject
 * and text are known to exist.
 */
const received = [
  ['Sifariş barədə', 'Salam! Keçən ayki sifarişi təkrar etmək istəyirik. Anbarda varmı?'],
  ['Qiymət siyahısı', 'Zəhmət olmasa, yenilənmiş qiymət siyahısını göndərin.'],
  ['Çatdırılma vaxtı', 'Mal cümə axşamı günortaya qədər çatarsa, çox yaxşı olar.'],
  ['Hesab-faktura', 'Hesab-fakturada VÖEN səhv yazılıb, düzəldə bilərsinizmi?'],
  ['Təşəkkür', 'Bayram səbətləri hamının xoşuna gəldi. Çox sağ olun!'],
  ['Каталог', 'Добрый день! Пришлите, пожалуйста, каталог чая на русском языке.'],
  ['Nümunələr', 'Nümunələri aldıq. Kəklikotulu çaydan 40 qutu götürmək istəyirik.'],
  ['Görüş', 'Sabah saat 15:00-da ofisinizə gələ bilərik. Sizə uyğundurmu?'],
  ['Etiket', 'Etiketin ikinci variantı bizə daha uyğundur. Çapa verə bilərsiniz.'],
  ['Ödəniş', 'Ödənişi bu gün köçürdük, qəbz əlavədədir.'],
  ['Yeni ünvan', 'Anbarımız köçüb. Növbəti sifarişi Sumqayıt, Dəniz küçəsi 3 ünvanına gətirin.'],
  ['Endirim', '200 ədəddən çox götürsək, qiymət necə dəyişər?'],
  ['Заказ на март', 'Подтверждаем заказ: 60 коробок пахлавы, доставка в первый понедельник месяца.'],
  ['Qəhvə maşını', 'İcarəyə götürdüyümüz maşının texniki baxış vaxtı çatıb. Usta nə vaxt gələ bilər?'],
  ['Sertifikat', 'Mürəbbələrin keyfiyyət sertifikatını göndərə bilərsinizmi?'],
  ['Əlavə sifariş', 'Dünənki sifarişə 10 kilo fındıq ləpəsi də əlavə edin, zəhmət olmasa.'],
  ['Müqavilə', 'Müqaviləni imzaladıq, bir nüsxəsini kuryerlə göndəririk.'],
  ['Menyu', 'Yeni menyu üçün hansı şirniyyatları məsləhət görərdiniz?'],
] as const

/** What customers wrote to `demo`, who has not read the newest two. */
export function foundEmails({ contacts }: Clients) {
  const chance = chanceOf('emails')
  // The first address is used without a check below, so contacts without one must be dropped here.
  const writers = contacts.filter(({ emails }) => emails.length > 0)
  return received.map(([subject, text], index) => {
    const { contactname, emails } = chance.oneOf(writers)
    const read = index > 1
    // The two unread letters came 37 and 74 minutes ago, later than the read ones, whose range
    // ends a day back. That keeps the unread ones on top when sorted by date.
    const date = read ? chance.moment(day(-60), day(-1)) : new Date(Date.now() - (index + 1) * 37 * 60_000)
    // The uids run from 1001 to 1018, apart from the 401 to 462 of the older letters, which partly
    // share this mailbox.
    return saved(ReceivedEmailRecord, {
      _id: `demoEmail${index + 1}`,
      userId: 'demoUserdemo',
      syncedAddress: 'demo@tolvan.example',
      uid: String(1001 + index),
      messageId: `<${1001 + index}@poct.example>`,
      from: [{ address: emails[0]!.value, name: contactname }],
      to: [{ address: 'demo@tolvan.example', name: 'Aytən Nağıyeva' }],
      subject,
      text: `${text}\n\nHörmətlə,\n${contactname}`,
      html: `<p>${text}</p><p>Hörmətlə,<br>${contactname}</p>`,
      date,
      receivedDate: date,
      read,
      createdAt: date,
    })
  })
}

/** What lies further back, in the same mailbox and in the company's; all of it is read. */
export function foundOlderEmails({ contacts }: Clients) {
  const chance = chanceOf('older emails')
  const writers = contacts.filter(({ emails }) => emails.length > 0)
  return numbered(62, index => {
    // The first 38 letters go to the user's own mailbox and the other 24 to the company's.
    const isOwn = index < 38
    const mailbox = isOwn ? 'demo@tolvan.example' : 'office@tolvan.example'
    const { contactname, emails } = chance.oneOf(writers)
    const [subject, text] = chance.oneOf(received)
    // Own letters end 61 days back, just before the range of the recent ones starts, so the two
    // sets do not mix. The company's mailbox has no recent set and is filled up to yesterday.
    const date = chance.moment(isOwn ? day(-240) : day(-90), isOwn ? day(-61) : day(-1))
    // Mail in the company's mailbox belongs to the tenant, so its id stands where a user's id
    // otherwise would.
    return saved(ReceivedEmailRecord, {
      _id: `demoOlderEmail${index + 1}`,
      userId: isOwn ? 'demoUserdemo' : demoTenant,
      syncedAddress: mailbox,
      uid: String(401 + index),
      messageId: `<${401 + index}@poct.example>`,
      from: [{ address: emails[0]!.value, name: contactname }],
      to: [{ address: mailbox }],
      subject,
      text: `${text}\n\n${contactname}`,
      html: `<p>${text}</p><p>${contactname}</p>`,
      date,
      receivedDate: date,
      read: true,
      createdAt: date,
    })
  })
}

const answers = [
  ['Sifarişiniz', 'Sifarişinizi qəbul etdik. Mal sabah günün birinci yarısında çatacaq.'],
  ['Qiymət siyahısı', 'Yenilənmiş qiymət siyahısı əlavədədir.'],
  ['Kommersiya təklifi', 'Danışdığımız kimi, təklifi göndəririk. Otuz gün qüvvədədir.'],
  ['Re: Hesab-faktura', 'VÖEN düzəldildi, yeni hesab-faktura əlavədədir.'],
  ['Görüş', 'Sabah saat 15:00 bizə uyğundur. Ünvan: Nizami küçəsi 14.'],
  ['Каталог', 'Здравствуйте! Каталог на русском языке во вложении.'],
] as const

/**
 * User and address are drawn as a pair, so that nobody but `demo` can be given that user's own
 * address.
 */
const senders = [
  { userId: 'demoUserdemo', emailFrom: 'demo@tolvan.example' },
  { userId: 'demoUserdemo', emailFrom: companyMailbox },
  { userId: 'demoUsermanager', emailFrom: companyMailbox },
  { userId: 'demoUserseller', emailFrom: companyMailbox },
]

/** What the company wrote to its customers; every other letter has the offer with it. */
export function foundSentEmails({ contacts }: Clients, offerId: string) {
  const chance = chanceOf('sent emails')
  const receivers = contacts.filter(({ emails }) => emails.length > 0)
  const next = inTurn(answers)
  return numbered(64, index => {
    const { _id, emails } = chance.oneOf(receivers)
    const [subject, text] = next()
    // The first letter is always 50 minutes old, so there is something from just now whatever the
    // chance gives.
    const createdAt = index === 0 ? new Date(Date.now() - 50 * 60_000) : chance.moment(day(-150), day(-1))
    // True for indexes 7, 28 and 49, so three of the 64 letters have failed.
    const hasFailed = index % 21 === 7
    const sender = chance.oneOf(senders)
    // A failed letter has an error and no `sentDate`; a sent one has the date and no error.
    // `mailbox` is set only when the company's address was used. Odd indexes carry the offer,
    // which makes 32 letters.
    return saved(SentEmailRecord, {
      _id: `demoSentEmail${index + 1}`,
      ...sender,
      receiverIds: [_id],
      receiverType: 0,
      mailbox: sender.emailFrom === companyMailbox ? demoTenant : undefined,
      emailTo: [emails[0]!.value],
      subject,
      text,
      html: `<p>${text}</p>`,
      sent: hasFailed ? EmailSentStatus.Failed : EmailSentStatus.Sent,
      sentDate: hasFailed ? undefined : createdAt,
      createdAt,
      fileAttachments: index % 2 ? [offerId] : undefined,
      errorLog: hasFailed ? '550 Mailbox unavailable' : undefined,
    })
  })
}
