/*
 * Feeds the back-end input that is present but blank, such as a call from number 0, a mail without
 * sender or a contact with empty phones. After each case several lists are read as a client would
 * get them and checked against their published schemas. The cases run on one shared demo, so a
 * broken record left by one would also show in the lists of those that follow.
 */
import { Contacts } from 'backend/contacts/kinds'
import { CallError } from 'live/CallError'
import { publications } from 'model/api'
import type { Publication } from 'model/platform/contract'
import { expect, test } from 'vitest'
import { z } from 'zod'
import { copyContacts } from './integrations/contactCopies'
import { receive } from './messaging/email/arrival'
import { chatNews } from './messaging/whatsapp/webHook'
import { azerizoneCalls } from './telephony/azerizone'
import { openDemo } from './testing'

const { backend, callAs, personOf, publishTo } = await openDemo()
const root = personOf('demo')
const { tenantId, tenant } = root
const channel = tenant.wazzupSettings!.channels[0]!.from
const onPage = { pageNum: 1, limit: 100 }
/**
 * The name of a publication and the arguments that it is subscribed with. The lists cover the
 * kinds of record that the cases below may leave behind.
 */
const lists: [name: string, ...args: unknown[]][] = [
  ['getContacts', 100, 0, { createdAt: -1 }, {}],
  ['callHistory', { searchQuery: {}, ...onPage }],
  ['wazzupContacts', 100],
  ['receivedEmails', 20, 1, 'full', {}],
  ['smsHistory', { searchQuery: {}, pageNum: 1 }],
]

const call = { callId: 'withheld', direction: 'INBOUND', disposition: 'RING', internalNumber: '101' }
const email = { _id: 'email', userId: root.id, syncedAddress: 'demo@tolvan.example', createdAt: new Date() }
/**
 * The headers are there but have nothing in them: a blank name and address, a lone comma, an empty
 * subject and id, and a body of one space.
 */
const source = 'From: " " < >\r\nTo: ,\r\nSubject: \r\nMessage-ID: \r\n\r\n \r\n'

/** What comes from outside or is typed may have nothing in it that counts. */
const given: Record<string, () => unknown> = {
  'a call from no number': () => {
    // Both the start and the end of the call are reported, as each of them handles the number.
    for (const state of ['NEW', 'HANGUP']) azerizoneCalls.take(backend, tenantId, { ...call, source: '0', state })
  },
  'a WhatsApp message from no number': () =>
    chatNews.take(backend, tenantId, {
      messages: [
        { _id: 'w', status: 99, phone: '00', channel, text: '' },
        { _id: 'x', status: 1 },
      ],
    }),
  'a mail from nobody': () => receive(root, email, { source: Buffer.from(source) }, () => {}),
  'a contact with an empty number and address': () =>
    copyContacts(root, [{ id: 'o', name: 'Ann', phones: [' ', '-'], emails: [' '] }], {
      responsibleUser: root.id,
      groupId: 'none',
    }),
  'a contact whose own fields hold nothing': () =>
    callAs('demo', 'addContact', {
      ...root.find(Contacts)[0],
      _id: 'c',
      contactname: 'Ann',
      customFields: { input: undefined },
    }),
  'an SMS to no number': () =>
    callAs('demo', 'sendSmsBulk', { _id: 's', text: 'Salam' }, { kind: 'contact', ids: [], removed: [], typed: ['-'] }),
}

test.each(Object.entries(given))('%s stops nothing, and every list is as whole as before', async (_, give) => {
  try {
    await give()
  } catch (error) {
    // Turning the input down with a CallError is as good as accepting it. Any other error means
    // that the code tripped over it.
    expect(error).toBeInstanceOf(CallError)
  }
  for (const [name, ...args] of lists)
    for (const [list, rows] of Object.entries(publishTo('demo', name, ...args))) {
      // This lists hides the outer one: here it maps the name of each published list to the schema
      // of its rows.
      const { lists } = (publications as Record<string, Publication>)[name]!
      // Compares the issues with undefined, so that a failure prints what is wrong in which field,
      // along with the name of the publication.
      expect(z.array(lists[list]!).safeParse(rows).error?.issues, name).toBeUndefined()
    }
})
