/*
 * Invents the telephony of the demo company: calls of its sellers, and visitors of the web site
 * who asked to be called back. Both draw from a named `chanceOf`, so the choices repeat at each
 * founding while the dates move along with today. The draws come from one sequence, so adding or
 * moving one changes those after it.
 */
import { cleanNumber } from 'model/platform/phones'
import { CallbackRecord, CallRecord } from 'model/telephony/calls'
import { chanceOf, day, numbered, saved } from './chance'
import type { Clients } from './contacts'
import { sellers } from './ownership'

/** Who called whom: mostly people that the company knows. */
export function foundCalls({ contacts, companies }: Clients) {
  const chance = chanceOf('calls')
  // Somebody with two numbers stands here twice and is drawn that much more often.
  const known = [...contacts, ...companies].flatMap(({ phones }) => phones.map(({ number }) => number))
  return numbered(260, index => {
    const userId = chance.oneOf(sellers)
    // Repeating an entry sets its odds: two of three calls are incoming, and below four of six are
    // answered.
    const callStatus = chance.oneOf(['incoming', 'incoming', 'outgoing'] as const)
    const disposition = chance.oneOf(['answered', 'answered', 'answered', 'answered', 'noAnswer', 'busy'] as const)
    const isMissed = callStatus === 'incoming' && disposition === 'noAnswer'
    // The first 12 calls are of today, the others from the last 90 days.
    const isRecent = index < 12
    // Only missed calls get `readMissed`: false for those of today, which still wait to be
    // noticed, and true for older ones.
    return saved(CallRecord, {
      _id: `demoCall${index + 1}`,
      userId,
      userNumber: String(101 + sellers.indexOf(userId)),
      number: cleanNumber(chance.happens(85) ? chance.oneOf(known) : `05001499${chance.between(10, 99)}`),
      createdAt: chance.moment(isRecent ? day(0) : day(-90), new Date()),
      callDuration: disposition === 'answered' ? chance.between(12, 900) : 0,
      callStatus,
      disposition,
      readMissed: isMissed ? !isRecent : undefined,
      callId: `demo.${index + 1}`,
      recordingUrl: disposition === 'answered' ? `/recordings/demo.${index + 1}.wav` : undefined,
    })
  })
}

const visitors = [
  'Aysu',
  'Kamil',
  'Lamiyə',
  'Светлана',
  'Turan',
  'Nihad',
  'Mədinə',
  'Ramin',
  'Səma',
  'Elvin',
  'Arzu',
  'Tural',
]

/** Visitors of the web site who want to be called; nobody has seen the newest three yet, which are of today. */
export function foundCallbacks() {
  const chance = chanceOf('callbacks')
  // Keeps the newest three within today even just after midnight. At 00:40 the step is 10 minutes,
  // so the third came 30 minutes ago; later in the day it is 23 minutes.
  const between = Math.min(23 * 60_000, (Date.now() - day(0).getTime()) / 4)
  return visitors.map((name, index) => {
    // The unseen ones have no resolution, and a call they asked for at a set hour is due tomorrow;
    // for the seen ones that was yesterday.
    const seen = index > 2
    const createdAt = seen ? chance.moment(day(-40), day(-1)) : new Date(Date.now() - (index + 1) * between)
    const hour = chance.between(10, 17)
    const isAtOnce = chance.happens(40)
    return saved(CallbackRecord, {
      _id: `demoCallback${index + 1}`,
      number: `0${chance.oneOf(['50', '55', '70'])} 014 98 ${10 + index}`,
      name,
      now: isAtOnce,
      callDate: isAtOnce ? undefined : { date: day(seen ? -1 : 1, hour), hour, minute: 0 },
      location: chance.oneOf(['https://xezerticaret.example/', 'https://xezerticaret.example/cay']),
      userIp: `192.0.2.${20 + index}`,
      seen,
      resolution: seen ? chance.oneOf(['answered', 'answered', 'noAnswer', 'busy'] as const) : undefined,
      createdAt,
    })
  })
}
