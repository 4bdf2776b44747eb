/*
 * Plays softphones of the demo company against each other and checks what each page hears and what
 * is left in the call history. Fake timers let rings and give-ups happen only when a test moves
 * the clock. All tests share one back-end, so each closes its lines at the end: an open one would
 * go on ringing for its extension in the next test.
 */
import { Calls } from 'backend/platform/correspondence'
import { Tenants } from 'backend/platform/kinds'
import { openDemo } from 'backend/testing'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Line } from './softphoneCalls'

const { backend, personOf } = await openDemo()
const root = personOf('demo')
// Lines count as open only with this provider; with another, no phone would be found to ring. It
// comes before the first line, which reads its owner from the identities once.
root.transaction(() => {
  const sipSettings = { ...root.tenant.sipSettings!, provider: 'sip2' as const, server: 'wss://phone.example' }
  root.change(Tenants, root.tenantId, { sipSettings })
})

beforeEach(() => void vi.useFakeTimers({ now: Date.now() + 60_000 }))
afterEach(() => void vi.useRealTimers())

/** The softphone in one window, and what it has been told: "invite his offer". */
function openPhone(extension: string) {
  const heard: string[] = []
  let callID = ''
  const line = new Line(backend, root.tenantId, extension, (method, params) => {
    // Later questions go to the call told of last, since a page that is rung does not choose the
    // id.
    callID = `${params.callID}`
    heard.push([method.replace('verto.', ''), `${params.sdp ?? ''}`.split(/\s/)[0]].filter(Boolean).join(' '))
  })
  const ask = (question: string, params: object = {}) =>
    line.ask(`verto.${question}`, { dialogParams: { callID }, ...params })
  return {
    line,
    ask,
    dial(number: string, sdp: string) {
      callID = `call of ${extension}`
      ask('invite', { sdp, dialogParams: { callID, destination_number: number } })
      // An invite dials by a timer of 0 seconds. Running only the pending ones leaves those that
      // dialling sets in turn.
      vi.runOnlyPendingTimers()
    },
    /** What has been heard since the last look. */
    heard: () => heard.splice(0),
  }
}

test('all windows of a colleague ring until one of them answers; the call is stored once', () => {
  const [caller, one, two] = [openPhone('101'), openPhone('102'), openPhone('102')]
  const before = root.entries(Calls).count({})
  caller.dial('102', 'offer')
  expect([caller.heard(), one.heard(), two.heard()]).toEqual([['ringing'], ['invite offer'], ['invite offer']])
  one.line.close()
  two.ask('answer', { sdp: 'answer' })
  expect([caller.heard(), two.heard()]).toEqual([['answer answer'], []])
  vi.advanceTimersByTime(30_000)
  two.ask('bye')
  expect(caller.heard()).toEqual(['bye'])
  // Both sides end, but one entry is added: `keepCall` drops an incoming call from a colleague
  // unless it was missed.
  expect(root.entries(Calls).count({})).toBe(before + 1)
  expect(root.entries(Calls).newest({}, 0, 1)[0]).toMatchObject({ userNumber: '101', number: '102', callDuration: 30 })
  for (const { line } of [caller, two]) line.close()
})

test('a call is handed on: the new partner offers a line of his own, and the old one is through', () => {
  const [caller, first, second] = [openPhone('101'), openPhone('102'), openPhone('103')]
  caller.dial('102', 'offer')
  first.ask('answer', { sdp: 'answer' })
  for (const phone of [caller, first]) phone.heard()
  // No line is open at 299, so the transfer is refused before it changes anything, and the next
  // one still finds the partner.
  expect(first.ask('modify', { action: 'transfer', destination: '299' })).toBeUndefined()
  first.ask('modify', { action: 'transfer', destination: '103' })
  expect([caller.heard(), first.heard(), second.heard()]).toEqual([[], ['bye'], ['invite']])
  second.ask('answer', { sdp: 'new-offer' })
  expect(caller.heard()).toEqual(['display', 'invite new-offer'])
  caller.ask('answer', { sdp: 'new-answer' })
  expect(second.heard()).toEqual(['answer new-answer'])
  caller.ask('bye')
  expect(second.heard()).toEqual(['bye'])
  for (const { line } of [caller, first, second]) line.close()
})

test('who declines, or is not there, is called no longer', () => {
  const [caller, called] = [openPhone('101'), openPhone('102')]
  caller.dial('102', 'offer')
  called.ask('bye')
  expect(caller.heard()).toEqual(['ringing', 'bye'])
  expect(root.entries(Calls).newest({}, 0, 1)[0]).toMatchObject({ disposition: 'busy' })
  called.line.close()
  // The last digit, 6, makes it end as busy after 3 seconds.
  caller.dial('0501112236', 'offer')
  vi.advanceTimersByTime(3000)
  expect(caller.heard()).toEqual(['ringing', 'bye'])
  caller.line.close()
})

test('a customer who calls gives up after a minute, and was missed', () => {
  const called = openPhone('101')
  called.dial('101', 'offer')
  // The dialled call ends at once; the first customer rings at 3 seconds and gives up at 63, while
  // the second, from 15, still rings.
  vi.advanceTimersByTime(3_000)
  expect(called.heard()).toEqual(['bye', 'invite'])
  vi.advanceTimersByTime(60_000)
  expect(called.heard()).toContain('bye')
  expect(root.entries(Calls).newest({ key: 'unread' }, 0, 1)[0]).toMatchObject({
    userNumber: '101',
    callStatus: 'incoming',
  })
  called.line.close()
})
