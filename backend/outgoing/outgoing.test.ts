/*
 * Tests the queue of outgoing messages against a channel that the test itself answers. Writing
 * stores a tag and its queue row in one transaction, after which the queue hands the message to
 * the fake channel, which notes the id and waits. The test then answers by id, and the outcome
 * shows as the name of the tag. Each test opens its own backend.
 */
import { demoTenant } from 'backend/demo/people'
import { NoAnswer, TryLater } from 'backend/platform/mayReach'
import { CompanyMe } from 'backend/platform/me'
import { Tags } from 'backend/record/kinds'
import { eventually, openDemo } from 'backend/testing'
import { CallError } from 'live/CallError'
import { expect, test, vi } from 'vitest'
import { Outgoing } from './kinds'
import { type Channel, finishOutgoing, goOnSending, type Outcome, resumeOutgoing, sendOut } from './outgoing'

/** A channel whose gateway answers when the test says so; the messages are tags, and their states the names. */
async function openPost(atOnce = 1) {
  const { backend } = await openDemo()
  const me = new CompanyMe(backend, demoTenant)
  // Holds for each id the function that ends its latest sending: an Error rejects the promise, a
  // string fulfils it. When a message is sent again, its new entry replaces the old one.
  const answers = new Map<string, (answer: string | Error) => void>()
  const sent: string[] = []
  const post: Channel<string> = {
    name: 'post',
    atOnce,
    send(_me, id) {
      // Whatever happens now, a restart must know that it has left.
      expect(me.get(Outgoing, id)?.isHandedOver).toBe(true)
      sent.push(id)
      return new Promise((done, refuse) =>
        answers.set(id, answer => (answer instanceof Error ? refuse(answer) : done(answer))),
      )
    },
    settle: (by, id, outcome) => by.change(Tags, id, { name: wordFor(outcome) }),
  }
  const writeFrom = (mailbox: string | undefined, ...ids: string[]) =>
    me.transaction(() => {
      // The tag has to be there when the outcome is settled, as settle writes into it.
      for (const _id of ids) me.insert(Tags, { _id, name: `sending ${_id}` })
      sendOut(me, post, ids, mailbox)
    })
  const write = (...ids: string[]) => writeFrom(undefined, ...ids)
  const state = (id: string) => me.get(Tags, id)?.name
  return { backend, me, post, answers, sent, write, writeFrom, state }
}

const wordFor = (outcome: Outcome<string>) =>
  outcome.state === 'answered' ? outcome.answer : outcome.state === 'refused' ? String(outcome.error.error) : 'unknown'

test('each message leaves once, in order, and ends with what the gateway says', async () => {
  const { me, answers, sent, write, state } = await openPost()
  write('a', 'b')
  // Handing over starts as soon as the transaction is done, so this needs no waiting. With one at
  // once, b stays back until a is settled.
  expect(sent).toEqual(['a'])
  answers.get('a')!('arrived')
  await eventually(() => expect(sent).toEqual(['a', 'b']))
  answers.get('b')!(new CallError('no such street'))
  // The row goes in the same transaction that writes the outcome, so an empty table means that
  // both names are final.
  await eventually(() => expect(me.find(Outgoing)).toEqual([]))
  expect(['a', 'b'].map(state)).toEqual(['arrived', 'no such street'])
})

test.each([
  ['the connection broke before the answer came', new NoAnswer()],
  ['the answer was no answer', new SyntaxError('Unexpected token <')],
])('nobody calls a message failed that may have arrived, since %s', async (_, error) => {
  // The SyntaxError is logged before it counts as unknown, and the mock keeps that out of the
  // test's output. NoAnswer logs nothing.
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const { answers, write, state } = await openPost()
  write('a')
  answers.get('a')!(error)
  await eventually(() => expect(state('a')).toBe('unknown'))
  log.mockRestore()
})

test('a mailbox whose server is slow holds up no other one, also after a restart', async () => {
  const { backend, me, post, sent, writeFrom } = await openPost()
  writeFrom('slow', 'a', 'b')
  writeFrom('quick', 'c')
  // The limit of one counts for each mailbox: b waits behind a, while c has a line of its own.
  expect(sent).toEqual(['a', 'c'])
  // A bare row without sendOut is what a restart finds. goOnSending learns of the mailbox from the
  // row alone, and b still waits because slow is busy.
  me.transaction(() => me.insert(Outgoing, { _id: 'd', channel: 'post', from: 'other', isHandedOver: false }))
  goOnSending(backend, [post])
  expect(sent).toEqual(['a', 'c', 'd'])
})

test('a message ends, too, when what the gateway says cannot be written down', async () => {
  const { me, post, answers, write, state } = await openPost()
  const { settle } = post
  post.settle = (by, id, outcome) => {
    // The throw undoes the transaction, so the row is still there when the queue settles once
    // more, this time as unknown, which passes on to the real settle.
    if (outcome.state === 'answered') throw new Error('Nonsense')
    settle(by, id, outcome)
  }
  const log = vi.spyOn(console, 'error').mockReturnValue()
  write('a')
  answers.get('a')!('nonsense')
  await eventually(() => expect(me.find(Outgoing)).toEqual([]))
  expect(state('a')).toBe('unknown')
  log.mockRestore()
})

test('a message that its gateway wants later leaves again after a while, and others meanwhile; in the end it is refused', async () => {
  const { backend, post, answers, sent, write, state } = await openPost()
  // Only the date is faked, since the queue compares until with Date.now(). Real timers must go
  // on, or the turns between two messages would never come.
  vi.useFakeTimers({ toFake: ['Date'] })
  write('a', 'b')
  answers.get('a')!(new TryLater('full'))
  await eventually(() => expect(sent).toEqual(['a', 'b']))
  answers.get('b')!('arrived')
  await eventually(() => expect(state('b')).toBe('arrived'))
  // The clock has not reached the first delay of one minute, so a stays where it is, and its tag
  // keeps the old text.
  goOnSending(backend, [post])
  expect([sent, state('a')]).toEqual([['a', 'b'], 'sending a'])
  await vi.waitFor(
    () => {
      // Ten minutes is the longest delay, so a is due again in each round. After 75 delays the
      // next TryLater counts as a refusal, and its text ends the loop.
      vi.setSystemTime(Date.now() + 10 * 60_000)
      goOnSending(backend, [post])
      answers.get('a')!(new TryLater('full'))
      expect(state('a')).toBe('full')
    },
    { timeout: 100_000, interval: 1 },
  )
  expect(sent.length).toBeGreaterThan(10)
  vi.useRealTimers()
})

test('a message that is not stored never leaves', async () => {
  const { me, sent, write } = await openPost()
  const broken = () =>
    me.transaction(() => {
      // This transaction lies within the outer one, whose failure takes the rows back and keeps
      // the sending from starting.
      write('a')
      throw new Error('Refused')
    })
  expect(broken).toThrow('Refused')
  expect(sent).toEqual([])
})

test('after a restart the rest goes on; what had left is not sent twice', async () => {
  // With room for two, the limit cannot be what holds left back.
  const { backend, me, post, sent, state } = await openPost(2)
  me.transaction(() => {
    for (const _id of ['left', 'waiting']) {
      me.insert(Tags, { _id, name: `sending ${_id}` })
      me.insert(Outgoing, { _id, channel: 'post', isHandedOver: _id === 'left' })
    }
  })
  resumeOutgoing(backend, [post])
  expect(sent).toEqual(['waiting'])
  // Settling runs without a pause up to its first await, so the state is there at once.
  expect(state('left')).toBe('unknown')
})

test('a stop waits for answers that are on their way, and lets nothing more leave', async () => {
  const { backend, me, answers, sent, write, state } = await openPost()
  write('a', 'b')
  // The stop is noted before the first wait, so the place that a frees goes to nobody, and b keeps
  // its row for a later start.
  const stopped = finishOutgoing(backend)
  answers.get('a')!('arrived')
  await stopped
  expect(state('a')).toBe('arrived')
  expect(sent).toEqual(['a'])
  expect(me.find(Outgoing)).toMatchObject([{ _id: 'b', isHandedOver: false }])
})
