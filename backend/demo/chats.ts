/*
 * Builds fifteen WhatsApp-style conversations out of five fixed talks for customers from the given
 * clients. Each talk line becomes one message record, and the chat record that goes with it shares
 * its phone, channel and closing time. The chats and the flattened messages come back as two
 * lists, so the caller can store each kind in its own way.
 */
import { WazzupContactRecord, WazzupMessageRecord } from 'model/messaging/messages'
import { getCallableNumber, isLocalMobileNumber } from 'model/platform/phones'
import { chanceOf, numbered, saved } from './chance'
import type { Clients } from './contacts'
import { firstChannel, secondChannel } from './services'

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
  // Takes the first local mobile number of each contact and drops contacts without one. Chats pick
  // every seventh entry, up to index 98, so at least 99 such customers must exist.
  const customers = contacts.flatMap(({ phones }) => phones.find(({ number }) => isLocalMobileNumber(number)) ?? [])
  const phoneOf = (number: string) => `994${getCallableNumber(number).slice(1)}`
  const chats = numbered(15, index => {
    const talk = talks[index % talks.length]!
    // One is with somebody whom the company does not know.
    const phone = index === 1 ? '994500149961' : phoneOf(customers[index * 7]!.number)
    const channel = chance.happens(70) ? firstChannel : secondChannel
    // The gap grows with the square of the index: chat 0 ended 25 minutes ago, chat 1 215 minutes
    // ago, chat 14 almost 26 days ago. That keeps the list newest first.
    const end = Date.now() - (index * index * 190 + 25) * 60_000
    const pause = chance.between(2, 9) * 60_000
    // Times are counted back from the end, so the last line falls exactly on the chat's updatedAt.
    // With a pause of 5 minutes, a talk of seven lines starts 30 minutes earlier.
    const messages = talk.map((line, at) => {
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
    const unreadCount = [2, 1][index] ?? 0
    const updatedAt = new Date(end)
    return {
      chat: saved(WazzupContactRecord, { _id: `demoChat${index + 1}`, phone, channel, unreadCount, updatedAt }),
      messages,
    }
  })
  return { chats: chats.map(({ chat }) => chat), messages: chats.flatMap(({ messages }) => messages) }
}
