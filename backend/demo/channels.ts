/*
 * Provides what the demo company has in its messaging channels: the settings of mail, telephony,
 * SMS and Wazzup, the templates, and a history of letters, short messages and chats. The `found…`
 * functions take the clients that were made before and address the messages to them, so these must
 * exist first. Choices come from a named `chanceOf` for each history and repeat at each founding,
 * while dates count from now. Channel numbers and the office mailbox are shared constants, because
 * the history has to match the settings.
 */
import { newToken } from 'backend/platform/secrets'
import {
  EmailTemplateRecord,
  SentEmailRecord,
  SmsRecord,
  SmsTemplateRecord,
  WazzupContactRecord,
  WazzupMessageRecord,
} from 'model/messaging/messages'
import { EmailSentStatus } from 'model/platform/codes'
import { getCallableNumber, isLocalMobileNumber } from 'model/platform/phones'
import { chanceOf, day, inTurn, numbered, saved } from './chance'
import type { Clients } from './contacts'
import { demoTenant } from './people'

// Hosts under ".example" are nobody's: the stand-in of each service answers for them.

const mailbox = (user: string) => ({
  host: 'smtp.tolvan.example',
  port: 465,
  secure: true,
  imapHost: 'imap.tolvan.example',
  imapPort: 993,
  imapSecure: true,
  auth: { user, pass: newToken() },
})
/**
 * A function and not a constant, so that each call gets a password of its own.
 */
export const ownMailbox = () => mailbox('demo@tolvan.example')
/**
 * Stands in the settings as well as among the writers, and is compared with later to tell the
 * company's letters from personal ones.
 */
const companyMailbox = 'office@tolvan.example'

/**
 * The user id is put together from the name, so `person` must be the ending of an existing demo
 * user's id, as in `demoUserseller`.
 */
const extension = (username: string, person: string) => ({
  _id: `demoExtension${username}`,
  username,
  secret: newToken(),
  userId: `demoUser${person}`,
})

/**
 * The chats further down use these same two numbers, so each chat belongs to a channel that is
 * connected.
 */
const [firstChannel, secondChannel] = ['994501400100', '994501400200'] as const

/** What the demo company has connected. */
export const channelSettings = () => ({
  email_settings: mailbox(companyMailbox),
  sipSettings: {
    provider: 'sip3',
    server: 'pbx.tolvan.example',
    sipRegistrar: { host: 'pbx.tolvan.example', port: '5038', apiusername: 'tolvan', apisecret: newToken() },
    identities: [
      extension('101', 'demo'),
      extension('102', 'manager'),
      extension('103', 'seller'),
      extension('105', 'murad'),
    ],
    ftpDetails: { username: 'tolvan', password: newToken(), dir: '/recordings' },
    ftpExists: true,
    additionalParams: { timeToWait: 5, realTime: true },
  },
  smsSettings: { provider: 'SMS1', login: 'xezer-ticaret', pass: newToken(), balance: 500 },
  wazzupSettings: {
    channels: [
      { _id: 'demoWhatsapp', from: firstChannel, users: ['demoUserdemo', 'demoUsermanager'] },
      { _id: 'demoWhatsapp2', from: secondChannel, users: ['demoUserdemo', 'demoUserseller'] },
    ],
    apiKey: newToken(),
    endpoint: '40127583',
    webhookToken: newToken(),
  },
})

/**
 * The words between exclamation marks are placeholders and are saved as they stand. Each template
 * is dated one day after the one before it, which gives the list a fixed order.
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
 * Pairs of subject and text, kept together so that a letter never gets the text of another
 * subject.
 */
const answers = [
  ['Sifarişiniz', 'Sifarişinizi qəbul etdik. Mal sabah günün birinci yarısında çatacaq.'],
  ['Qiymət siyahısı', 'Yenilənmiş qiymət siyahısı əlavədədir.'],
  ['Kommersiya təklifi', 'Danışdığımız kimi, təklifi göndəririk. Otuz gün qüvvədədir.'],
  ['Re: Hesab-faktura', 'VÖEN düzəldildi, yeni hesab-faktura əlavədədir.'],
  ['Görüş', 'Sabah saat 15:00 bizə uyğundur. Ünvan: Nizami küçəsi 14.'],
  ['Каталог', 'Здравствуйте! Каталог на русском языке во вложении.'],
] as const

/**
 * The spread of the list sets the odds: three of four letters go out from the office mailbox, and
 * half are written by the demo user.
 */
const writers = [
  { userId: 'demoUserdemo', emailFrom: 'demo@tolvan.example' },
  { userId: 'demoUserdemo', emailFrom: companyMailbox },
  { userId: 'demoUsermanager', emailFrom: companyMailbox },
  { userId: 'demoUserseller', emailFrom: companyMailbox },
]

/** What the company wrote to its customers; every other letter has the offer with it. */
export function foundSentEmails({ contacts }: Clients, offerId: string) {
  const chance = chanceOf('sent emails')
  // Contacts without an address are left out here, which is what allows taking `emails[0]` below
  // without a check.
  const receivers = contacts.filter(({ emails }) => emails.length > 0)
  // Subjects go round in turn instead of by chance, so two letters made one after the other
  // differ.
  const next = inTurn(answers)
  return numbered(64, index => {
    const { _id, emails } = chance.oneOf(receivers)
    const [subject, text] = next()
    // The first letter is 50 minutes old, so the list has something fresh; the others lie between
    // 150 days ago and yesterday.
    const createdAt = index === 0 ? new Date(Date.now() - 50 * 60_000) : chance.moment(day(-150), day(-1))
    // Fails at index 7, 28 and 49, three letters of the 64. Those have an error instead of a date
    // of sending.
    const hasFailed = index % 21 === 7
    const writer = chance.oneOf(writers)
    // `mailbox` is filled only for letters from the office address, and a personal letter goes
    // without. The offer hangs on odd indexes, so the second letter has it and the first does not.
    return saved(SentEmailRecord, {
      _id: `demoSentEmail${index + 1}`,
      ...writer,
      receiverIds: [_id],
      receiverType: 0,
      mailbox: writer.emailFrom === companyMailbox ? demoTenant : undefined,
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

// As they leave: in letters that every phone shows.
const shortMessages = [
  'Salam! 31 dekabra qeder butun bayram sebetlerine 10% endirim var. Sifaris ucun zeng edin: 012 555 01 23',
  'Sifarisiniz sabah saat 11:00-da catdirilacaq.',
  'Hesab-fakturani e-poctla gonderdik.',
  'Usta cume gunu saat 10:00-da gelecek.',
  'Zenginizi qacirdiq, saat 16:00-da yeniden yigacagiq.',
  'Odenisiniz ucun tesekkur edirik!',
]

/**
 * These ids must match those of the demo users, as with the extensions.
 */
const smsSenders = ['demo', 'manager', 'seller', 'murad'].map(username => `demoUser${username}`)

/** Nearly all have arrived. */
export function foundSms({ contacts, companies }: Clients) {
  const chance = chanceOf('sms')
  // The kind is kept beside the id because contacts and companies end up in one list, and the id
  // alone would not tell which table to look in.
  const receivers = [
    ...contacts.map(({ _id, phones }) => ({ _id, phones, receiverKind: 'contact' as const })),
    ...companies.map(({ _id, phones }) => ({ _id, phones, receiverKind: 'company' as const })),
  ].flatMap(({ _id, phones, receiverKind }) => {
    // The first mobile number counts. Whoever has only landlines gives an empty list, which
    // `flatMap` drops, so every receiver can get a message.
    const mobile = phones.find(({ number }) => isLocalMobileNumber(number))
    return mobile ? { obj_id: _id, receiverKind, number: mobile.number } : []
  })
  // The first 8 are of today. Index 5, 45, 85, 125 and 165 have failed; at 9, 69, 129 and 189
  // `success` stays undefined, neither arrived nor failed. The other 191 have arrived.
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

/** Ours begin with ">". */
const talks = [
  [
    '> Salam! Qəhvə maşınının icarəsi üçün təklif hazırdır.',
    'Salam! 40 otağımız var, neçə maşın məsləhət görürsünüz?',
    '> Hər mərtəbəyə bir maşın, cəmi 4 ədəd. Texniki baxış daxildir.',
    'Yaxşı, 4 ədəd olsun. Nə vaxt quraşdıra bilərsiniz?',
    '> Yanvarın 12-dən sonra sizə uyğundur?',
    'Bəli, amma səhər saat 10-dan tez olmasın',
    '> Oldu, 12 yanvar, saat 10:30.',
  ],
  ['Salam, qara çay qalıb?', '> Salam! Bəli, 250 qramlıq qutularda var.', '20 qutu saxlayın, zəhmət olmasa'],
  ['Добрый день! Доставка в субботу возможна?', '> Добрый день! Да, до 14:00.', 'Спасибо, ждём'],
  ['> Sifarişiniz yoldadır.', 'Çox sağ olun!'],
  ['Qəbzi bura göndərə bilərəm?', '> Bəli, buyurun.', 'Göndərdim, baxın'],
] as const

/** The newest first: two of them have something that nobody has read. */
export function foundChats({ contacts }: Clients) {
  const chance = chanceOf('chats')
  // One number for each contact, the first mobile one; contacts without any fall out.
  const customers = contacts.flatMap(({ phones }) => phones.find(({ number }) => isLocalMobileNumber(number)) ?? [])
  // Puts the country code in place of the first digit: 0501400100 would become 994501400100, the
  // form in which the channels are written too.
  const phoneOf = (number: string) => `994${getCallableNumber(number).slice(1)}`
  // Takes every seventh customer so that the chats are with different people. The last index, 14,
  // reaches entry 98, so at least 99 contacts with a mobile number are needed; with fewer this
  // throws.
  const chats = numbered(15, index => {
    // Five talks for 15 chats: each is used three times, five chats apart.
    const talk = talks[index % talks.length]!
    // One is with somebody whom the company does not know.
    const phone = index === 1 ? '994500149961' : phoneOf(customers[index * 7]!.number)
    const channel = chance.happens(70) ? firstChannel : secondChannel
    // The gaps grow with the square of the index: the first chat ended 25 minutes ago, the second
    // 215, the third 785, and the last nearly 26 days ago. This is what puts the newest first.
    const end = Date.now() - (index * index * 190 + 25) * 60_000
    const pause = chance.between(2, 9) * 60_000
    // Counted back from the end, so the last line falls exactly on it. With seven lines and a
    // pause of 5 minutes, the first was written 30 minutes earlier.
    const messages = talk.map((line, at) => {
      // The mark only tells whose line it is; it is cut off before the text is saved.
      const isOurs = line.startsWith('> ')
      return saved(WazzupMessageRecord, {
        _id: `demoChat${index + 1}Message${at + 1}`,
        phone,
        channel,
        text: line.replace('> ', ''),
        status: isOurs ? 3 : 99,
        createdAt: new Date(end - (talk.length - 1 - at) * pause),
      })
    })
    // The first chat has two unread messages and the second one; beyond the list the lookup gives
    // undefined, hence 0.
    const unreadCount = [2, 1][index] ?? 0
    // The same moment as that of the last message, so the chat's date and its messages agree.
    const updatedAt = new Date(end)
    return {
      chat: saved(WazzupContactRecord, { _id: `demoChat${index + 1}`, phone, channel, unreadCount, updatedAt }),
      messages,
    }
  })
  // Split into two flat lists, since chats and messages are records of different kinds; channel
  // and phone are what they have in common.
  return { chats: chats.map(({ chat }) => chat), messages: chats.flatMap(({ messages }) => messages) }
}
