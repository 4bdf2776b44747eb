/*
 * Checks the keys and counters that `Calls` and `SentEmails` derive from a record. `clean` fills
 * up a few given fields to a whole record, and the lists are compared in their exact order.
 */
import { SentEmailRecord } from 'model/messaging/messages'
import { clean } from 'model/platform/schema'
import { CallRecord } from 'model/telephony/calls'
import { expect, test } from 'vitest'
import { Calls, SentEmails } from './correspondence'

test.each([
  [{ callStatus: 'incoming', disposition: 'answered' }, 'all incoming allAnswered incomingAnswered'],
  [{ callStatus: 'incoming', disposition: 'busy' }, 'all incoming missed'],
  [{ callStatus: 'outgoing', disposition: 'noAnswer' }, 'all outgoing noAnswer'],
  [{}, 'all'],
] as const)('a call with %o counts as: %s', (fields, names) => {
  const call = clean(CallRecord, { number: '050 111 22 10', userId: 'ann', ...fields })
  // Each name is expected twice, once for everybody and once for Ann: "missed" becomes "missed"
  // and "missed ann".
  expect(Calls.countedAs!(call)).toEqual(names.split(' ').flatMap(name => [name, `${name} ann`]))
})

test('a call is found by both sides, and as long as it is unread by that too', () => {
  const call = clean(CallRecord, { number: '+994 50 111 22 10', userId: 'ann', readMissed: false })
  // The `undefined` stands where the key of the call's own id would be, as this one has none.
  expect(Calls.keysOf(call)).toEqual(['501112210', 'ann', undefined, 'unread', 'unread 501112210', 'unread ann'])
  expect(Calls.keysOf({ ...call, number: '', readMissed: true, callId: '17.2' })).toEqual(['ann', 'call 17.2'])
})

test('mails are found by the owner of their mailbox, with addresses, records and files', () => {
  const written = { emailFrom: 'Ann@x.example', emailTo: ['Bob@y.example'], receiverIds: ['bob'], receiverType: 0 }
  const email = clean(SentEmailRecord, { ...written, userId: 'ann', fileAttachments: ['plan'] })
  // Every key starts with the mailbox owner, and the address is folded to small letters.
  expect(SentEmails.keysOf(email)).toEqual(['ann', 'ann bob@y.example', 'ann bob', 'ann file plan'])
  expect(SentEmails.keysOf({ ...email, mailbox: 'us' })).toContain('us bob@y.example')
})
