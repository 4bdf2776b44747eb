/*
 * Plays events through the translators `managerNews` and `azerizoneNews` and hands the resulting
 * news to `followCalls`, then compares how the list of calls stands after each step. A story is a
 * row of pairs, an event and the list expected right after it. The list is carried from step to
 * step, so the order within a story matters and a changed step can alter what all later ones
 * expect. Two further tests look at what the short texts leave out: names and `answeredAt`.
 */
import { describe, expect, test } from 'vitest'
import { type AzerizoneMessage, azerizoneNews, type ManagerEvent, managerNews } from './exchangeNews'
import { type CallNews, followCalls, type RunningCall } from './followCalls'

/** How the calls of an extension stand after each step, the current one first: "Ringing 0501112233, RingRing 103". */
function follow<Event>(newsOf: (event: Event) => CallNews | undefined, events: Event[]): string[] {
  let calls: readonly RunningCall[] = []
  return events.map((event, second) => {
    const news = newsOf(event)
    // An event that yields no news leaves the list alone but still gives a text, so results and
    // expected steps stay paired. The index serves as the clock: the third event comes at 2000 ms.
    if (news) calls = followCalls(calls, news, new Date(second * 1000))
    // A call without a number leaves a trailing space, which `trim` removes: "RingRing". No calls
    // at all give an empty text.
    return calls.map(({ state, number = '' }) => `${state.replace('callStatus', '')} ${number}`.trim()).join(', ')
  })
}

describe('events of a manager interface, for extension 101', () => {
  // An incoming call is named by `destuniqueid`, which is why later steps say "first" and not "a".
  // An outgoing one gets both ids as names, so news of either end finds it.
  const dial = (caller: string, called: string, uniqueid: string, destuniqueid: string): ManagerEvent => ({
    event: 'DialBegin',
    calleridnum: caller,
    destcalleridnum: called,
    uniqueid,
    destuniqueid,
    channel: `SIP/${caller}`,
    destchannel: `SIP/${called}`,
  })
  const told = (event: string, uniqueid: string): ManagerEvent => ({ event, uniqueid })

  // When 0552 is picked up from 0551, 0552, 0553, it goes to the front and the former current call
  // to the very end: 0552, 0553, 0551. Dialling 0554 then puts 0552 last in the same way. A hold
  // of a waiting call changes it where it stands.
  const stories: Record<string, [ManagerEvent, string][]> = {
    'a customer is called from the desk phone, held and taken back': [
      [dial('101', '0501112233', 'own', 'his'), 'Ringing 0501112233'],
      [told('BridgeEnter', 'his'), 'InCall 0501112233'],
      [told('BridgeEnter', 'own'), 'InCall 0501112233'],
      [told('Hold', 'own'), 'OnHold 0501112233'],
      [told('Unhold', 'own'), 'InCall 0501112233'],
      [told('Hangup', 'his'), ''],
      [told('Hangup', 'own'), ''],
    ],
    'a second caller waits, and his turn comes': [
      [dial('0551', '101', 'a', 'first'), 'RingRing 0551'],
      [told('BridgeEnter', 'first'), 'InCall 0551'],
      [dial('0552', '101', 'b', 'second'), 'InCall 0551, RingRing 0552'],
      [told('Hold', 'second'), 'InCall 0551, OnHold 0552'],
      [told('Hangup', 'first'), 'OnHold 0552'],
    ],
    'a customer withholds his number': [
      [dial('', '101', 'a', 'his'), 'RingRing'],
      [told('BridgeEnter', 'his'), 'InCall'],
      [told('Hangup', 'his'), ''],
    ],
    'whoever is picked up is current, and the other stays on the line': [
      [dial('0551', '101', 'a', 'first'), 'RingRing 0551'],
      [dial('0552', '101', 'b', 'second'), 'RingRing 0551, RingRing 0552'],
      [dial('0553', '101', 'c', 'third'), 'RingRing 0551, RingRing 0552, RingRing 0553'],
      [told('BridgeEnter', 'second'), 'InCall 0552, RingRing 0553, RingRing 0551'],
      [dial('101', '0554', 'own', 'his'), 'Ringing 0554, RingRing 0553, RingRing 0551, InCall 0552'],
      [told('Hangup', 'first'), 'Ringing 0554, RingRing 0553, InCall 0552'],
    ],
    'calls of colleagues, and ends of unknown ones, change nothing': [
      [dial('0551', '102', 'a', 'first'), ''],
      [dial('102', '103', 'b', 'second'), ''],
      [dial('0552', '101', 'c', 'ours'), 'RingRing 0552'],
      [told('BridgeEnter', 'first'), 'RingRing 0552'],
      [told('Hangup', 'second'), 'RingRing 0552'],
      [told('Newstate', 'ours'), 'RingRing 0552'],
    ],
  }
  test.each(Object.entries(stories))('%s', (_name, steps) => {
    const events = steps.map(([event]) => event)
    expect(follow(event => managerNews(event, '101'), events)).toEqual(steps.map(([, stands]) => stands))
  })

  test('a call that we have dialled keeps its name while it gets its ends', () => {
    // Without `isIncoming` the news would be dropped, since no call has this name yet.
    const asked = { name: 'own', state: 'callStatusConnecting', about: { isIncoming: false } } as const
    // The first event has neither caller nor `uniqueid`, so it only adds a channel to the known
    // call. The second replaces the names with both ends, and only thereby does the third find the
    // call by "his".
    const calls = [dial('', '', '', 'own'), dial('101', '0501112233', 'own', 'his'), told('BridgeEnter', 'his')]
      .map(event => managerNews(event, '101')!)
      .reduce<readonly RunningCall[]>((before, news) => followCalls(before, news), followCalls([], asked))
    expect(calls).toHaveLength(1)
    expect(calls[0]).toMatchObject({ _id: 'own', names: ['own', 'his'], state: 'callStatusInCall' })
  })
})

describe('messages of Azerizone', () => {
  // Source and destination differ, so the expected text also shows which of them was taken as the
  // number.
  const message = (callId: string, direction: string, state: string, disposition: string, recording?: string) => ({
    callId,
    direction,
    state,
    disposition,
    source: `${callId} calls`,
    destination: `${callId} is called`,
    recordConversation: recording,
  })
  // A RING after the answer is late news and changes nothing. "ODD" yields no news at all, so the
  // call stays as it was.
  const stories: Record<string, [AzerizoneMessage, string][]> = {
    'a customer calls': [
      [message('a', 'INBOUND', 'UPDATE', 'RING'), 'RingRing a calls'],
      [message('a', 'INBOUND', 'UPDATE', 'ANSWERED', 'url'), 'InCall a calls'],
      [message('a', 'INBOUND', 'UPDATE', 'RING'), 'InCall a calls'],
      [message('a', 'INBOUND', 'HANGUP', 'ANSWERED'), ''],
    ],
    'a customer is called, and only the recording says that he has answered': [
      [message('a', 'OUTBOUND', 'NEW', 'RING'), 'Ringing a is called'],
      [message('a', 'OUTBOUND', 'UPDATE', 'RING'), 'Ringing a is called'],
      [message('a', 'OUTBOUND', 'UPDATE', 'RING', 'url'), 'InCall a is called'],
      [message('a', 'OUTBOUND', 'UPDATE', 'ODD'), 'InCall a is called'],
    ],
    'two call at once': [
      [message('a', 'INBOUND', 'UPDATE', 'RING'), 'RingRing a calls'],
      [message('b', 'INBOUND', 'UPDATE', 'RING'), 'RingRing a calls, RingRing b calls'],
      [message('b', 'INBOUND', 'UPDATE', 'ANSWERED'), 'InCall b calls, RingRing a calls'],
      [message('b', 'INBOUND', 'HANGUP', 'ANSWERED'), 'RingRing a calls'],
    ],
  }
  test.each(Object.entries(stories))('%s', (_name, steps) => {
    const messages = steps.map(([each]) => each)
    expect(follow(azerizoneNews, messages)).toEqual(steps.map(([, stands]) => stands))
  })
})

test('the clock starts with the answer, and never anew', () => {
  const begin = { name: 'a', state: 'callStatusRingRing', about: { isIncoming: true } } as const
  let calls = followCalls([], begin, new Date(0))
  const states = ['callStatusInCall', 'callStatusOnHold', 'callStatusInCall'] as const
  // The times are 5000, 5001 and 5002 ms, so a clock set anew by the hold or the return would show
  // in the result.
  for (const [at, state] of states.entries()) calls = followCalls(calls, { name: 'a', state }, new Date(5000 + at))
  expect(calls[0]!.answeredAt).toEqual(new Date(5000))
})
