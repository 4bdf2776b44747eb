/*
 * Makes up what waits for the demo's users: e-mails received from customers and notifications
 * about colleagues' work. Both mail functions pick a contact that has an address and wrap one of
 * the shared texts in a letter; one covers the last weeks, the other the time before and the
 * company's own mailbox. Notifications are built per reader from a fixed round of events, filled
 * with contacts and deals drawn at random. The functions return their records to the caller, who
 * has to supply contacts and deals made beforehand.
 */
import type { JournalType } from 'model/activity/journal'
import { NotificationRecord } from 'model/activity/notifications'
import type { DealRecord } from 'model/deals/deals'
import { ReceivedEmailRecord } from 'model/messaging/messages'
import type { JournalAction } from 'model/platform/codes'
import { kindOfType } from 'model/record/recordKinds'
import { chanceOf, day, numbered, saved } from './chance'
import type { Clients } from './contacts'
import { demoTenant, people } from './people'
import { pipelines } from './settings'
import { missions } from './tasks'

/**
 * Subject and body. The recent mails use each pair once and in this order, so the first two become
 * the unread ones; the older mails draw from the list freely and may repeat a pair.
 */
const texts = [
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
  // The sender is read from emails[0] without a check, so contacts without an address must be left
  // out here.
  const writers = contacts.filter(({ emails }) => emails.length > 0)
  return texts.map(([subject, text], index) => {
    const { contactname, emails } = chance.oneOf(writers)
    const read = index > 1
    // The two unread mails came 37 and 74 minutes ago; the others get a moment between 60 days and
    // one day back, which keeps them older.
    const date = read ? chance.moment(day(-60), day(-1)) : new Date(Date.now() - (index + 1) * 37 * 60_000)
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
  // Indexes below 38 go to demo's own mailbox, the remaining 24 to the company's.
  return numbered(62, index => {
    const isOwn = index < 38
    const mailbox = isOwn ? 'demo@tolvan.example' : 'office@tolvan.example'
    const { contactname, emails } = chance.oneOf(writers)
    const [subject, text] = chance.oneOf(texts)
    // Demo's own mails stop at 61 days back because foundEmails covers the 60 days after that. The
    // company's mailbox gets no other mails here, so its run reaches up to yesterday.
    const date = chance.moment(isOwn ? day(-240) : day(-90), isOwn ? day(-61) : day(-1))
    // The uids run from 401 to 462 and those of foundEmails from 1001 to 1018, so neither uids nor
    // message ids meet in the mailbox both share. Mail to the company belongs to the tenant
    // instead of a user.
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

const readers = people.filter(({ username }) => ['demo', 'manager', 'seller', 'murad'].includes(username))

/** What colleagues did lately, told to each of the others; the newest three are unread. */
export function foundNotifications({ contacts }: Clients, deals: DealRecord[]) {
  const chance = chanceOf('notifications')
  // The first two pipelines in the settings; the event of a moved deal needs both to exist and to
  // have a stage.
  const [from, to] = pipelines
  // Both a lost deal (false) and an open one (null) drop out here.
  const won = deals.filter(({ status }) => status)
  const moved = deals.filter(({ pipe }) => pipe === to!._id)
  const about = (list: DealRecord[]) => {
    const { _id, leadname } = chance.oneOf(list)
    return { main_link: _id, object: leadname }
  }
  const someContact = () => {
    const { _id, contactname } = chance.oneOf(contacts)
    return { main_link: _id, object: contactname }
  }
  // The key leaves out a missing place: a new deal gives actions.lead.add, a task done for a
  // contact gives actions.task.contact.done_task. With a place, the kind is that of the place,
  // because main_link then points to the contact and not to the task.
  const told = (type: JournalType, action: JournalAction, place?: string) => ({
    lng_key: ['actions', type, place, action].filter(Boolean).join('.'),
    type,
    action,
    kind: kindOfType[place ?? type],
  })
  // Functions rather than ready objects, so that each use draws another deal or contact. The
  // deleted contact has a name but no main_link, as there is no record left to open.
  const events = [
    () => ({ ...told('lead', 'lead_comp'), ...about(won) }),
    () => ({
      ...told('lead', 'change_pipeline'),
      ...about(moved),
      oldPipe: from!.pipe,
      oldLine: from!.lines[0]!.name,
      newPipe: to!.pipe,
      newLine: to!.lines[0]!.name,
    }),
    () => ({ ...told('contact', 'add'), ...someContact() }),
    () => ({ ...told('lead', 'add'), ...about(deals) }),
    () => ({ ...told('task', 'done_task', 'contact'), ...someContact(), task: chance.oneOf(missions.topic) }),
    () => ({ ...told('contact', 'edit'), ...someContact() }),
    () => ({ ...told('contact', 'del'), object: 'Sınaq əlaqəsi' }),
  ]
  return readers.flatMap(reader => {
    const others = readers.filter(person => person !== reader)
    // Fourteen notifications run through the seven events twice. The gaps widen with the square of
    // the index: 12 minutes ago, then 109, then 400, and the last a little over eleven days.
    return numbered(14, index => {
      const { firstname, lastname, gender } = chance.oneOf(others)
      return {
        ...saved(NotificationRecord, {
          _id: `demoNotification${index + 1}of${reader.username}`,
          ...events[index % events.length]!(),
          user: `${firstname} ${lastname}`,
          context: gender,
          read: index > 2,
          createdAt: new Date(Date.now() - (index * index * 97 + 12) * 60_000),
        }),
        userId: `demoUser${reader.username}`,
      }
    })
  })
}
