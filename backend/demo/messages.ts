import type { DealRecord } from 'model/deals'
import { ReceivedEmailRecord } from 'model/messages'
import { NotificationRecord } from 'model/reference'
import { chanceOf, day, numbered, saved } from './chance'
import type { Clients } from './contacts'
import { pipelines } from './settings'

const letters = [
  ['Sifariş barədə', 'Salam! Keçən ayki sifarişi təkrar etmək istəyirik. Stokda varmı?'],
  ['Qiymət siyahısı', 'Zəhmət olmasa, yenilənmiş qiymət siyahısını göndərin.'],
  ['Çatdırılma vaxtı', 'Mal cümə axşamı günortaya qədər çatarsa, çox yaxşı olar.'],
  ['Hesab-faktura', 'Hesab-fakturada VÖEN səhv yazılıb, düzəldə bilərsinizmi?'],
  ['Təşəkkür', 'Bayram səbətləri hamının xoşuna gəldi. Təşəkkür edirik!'],
  ['Каталог', 'Добрый день! Пришлите, пожалуйста, каталог чая на русском языке.'],
] as const

/** What customers wrote to `demo`, who has not read the newest two. */
export function foundEmails({ contacts }: Clients) {
  const chance = chanceOf('emails')
  const writers = contacts.filter(({ emails }) => emails.length > 0)
  return numbered(24, place => {
    const { contactname, emails } = chance.oneOf(writers)
    const [subject, text] = chance.oneOf(letters)
    const read = place > 1
    const date = read ? chance.moment(day(-60), day(-1)) : new Date(Date.now() - (place + 1) * 37 * 60_000)
    return saved(ReceivedEmailRecord, {
      _id: `demoEmail${place + 1}`,
      userId: 'demoUserdemo',
      syncedAddress: 'demo@tolvan.example',
      uid: String(1001 + place),
      messageId: `<${1001 + place}@poct.example>`,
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

const readers = ['demo', 'manager', 'seller', 'murad']

/** What colleagues did lately, told to each of the others; the newest three are unread. */
export function foundNotifications({ contacts }: Clients, deals: DealRecord[]) {
  const chance = chanceOf('notifications')
  const [from, to] = pipelines
  const events = [
    () => about('notifications.lead_comp', chance.oneOf(deals.filter(({ status }) => status === true))),
    () => ({
      ...about('notifications.lead_change_pipeline', chance.oneOf(deals)),
      oldPipe: from!.pipe,
      newPipe: to!.pipe,
    }),
    () => {
      const { _id, contactname } = chance.oneOf(contacts)
      return { lng_key: 'notifications.contact_add', main_link: _id, object: contactname }
    },
    () => about('notifications.lead_add', chance.oneOf(deals)),
    () => ({ lng_key: 'notifications.done_task', task: 'Qiymət siyahısını yeniləmək' }),
  ]
  return readers.flatMap(username =>
    numbered(14, place => ({
      ...saved(NotificationRecord, {
        _id: `demoNotification${place + 1}of${username}`,
        ...events[place % events.length]!(),
        user: username === 'manager' ? 'Sevinc Bayramova' : 'Kənan Rüstəmov',
        read: place > 2,
        createdAt: new Date(Date.now() - (place * place * 97 + 12) * 60_000),
      }),
      userId: `demoUser${username}`,
    })),
  )
}

const about = (lng_key: string, { _id, leadname }: DealRecord) => ({ lng_key, main_link: _id, object: leadname })
