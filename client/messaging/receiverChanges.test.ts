/*
 * Checks how typed and removed receivers are kept apart from those of the records, and how pasted
 * text is split into receivers.
 */
import { fold } from 'model/platform/letters'
import { phoneKey } from 'model/platform/phones'
import { expect, test } from 'vitest'
import { changesTo, noChanges, receiversIn, receiversOf } from './receiverChanges'

test('what somebody typed or removed outlives a change of the record, and nobody stands there twice', () => {
  const before = ['ann@tea.example', 'Office@tea.example']
  expect(receiversOf(before, noChanges, fold)).toEqual(before)
  // Bob is remembered as typed and the office as removed.
  const changes = changesTo(['ann@tea.example', 'bob@tea.example'], before, fold)
  const after = ['new@tea.example', 'office@tea.example', 'Bob@tea.example']
  // The office stays out although its spelling changed. Bob now comes from the record as well, and
  // the record's spelling wins because known receivers go first.
  expect(receiversOf(after, changes, fold)).toEqual(['new@tea.example', 'Bob@tea.example'])
})

test('a number typed in another spelling is the one of the record', () => {
  const known = ['+994 50 111 22 33']
  // Only the last number is new; the one before it has the same key as the known number.
  expect(changesTo([...known, '050 111 22 33', '0551112233'], known, phoneKey).typed).toEqual(['0551112233'])
})

test.each([
  ['"Lee, Ann" <ann@tea.example>; Bob <bob@tea.example>', ['ann@tea.example', 'bob@tea.example']],
  ['ann@tea.example\tbob@tea.example  eve@tea.example', ['ann@tea.example', 'bob@tea.example', 'eve@tea.example']],
  ['050 111 22 33, 055 111 22 33\n', ['050 111 22 33', '055 111 22 33']],
  ['nobody, ann@tea.example', ['nobody', 'ann@tea.example']],
])('%j is to %j', (text, found) => expect(receiversIn(text)).toEqual(found))
