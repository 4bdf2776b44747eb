/*
 * Has receive take in a large mail while its thread is made to fail, and checks that the mail is
 * stored all the same, with sender and subject.
 */
import { IncomingEmails } from 'backend/platform/correspondence'
import * as thread from 'backend/platform/thread'
import { openDemo } from 'backend/testing'
import { expect, test, vi } from 'vitest'
import { receive } from './arrival'

test('a mail that takes too long to read comes in with its head, and keeps none behind it back', async () => {
  const { personOf } = await openDemo()
  const me = personOf('demo')
  const told = vi.spyOn(console, 'error').mockReturnValue()
  const inThread = vi.spyOn(thread, 'inThread').mockRejectedValue(new thread.TakesTooMuch('The thread came to no end'))
  // Six million letters are more than smallEmail, so contentsAside turns to inThread; a mail of up
  // to 5,000,000 bytes would be read directly and not meet the mocked failure.
  const source = Buffer.from(`From: ann@tea.example\r\nSubject: Salam\r\n\r\n${'a'.repeat(6_000_000)}`)
  const known = { _id: 'endless', userId: me.id, syncedAddress: 'demo@tolvan.example', createdAt: new Date() }
  await receive(me, known, { source }, () => {})
  const email = me.entries(IncomingEmails).get('endless')
  expect(email).toMatchObject({ subject: 'Salam', from: [{ address: 'ann@tea.example' }], lacks: 'end' })
  expect(told).toHaveBeenCalledWith(expect.stringContaining('came to no end'))
  for (const spy of [told, inThread]) spy.mockRestore()
})
