import { openDemo } from 'backend/testing'
import fastify from 'fastify'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { afterEach, expect, test, vi } from 'vitest'
import { authorisationPage, authorised } from './authorise'
import { serveAuthoriser } from './authoriserStandIn'

const { backend, personOf } = await openDemo()
backend.publicUrl = 'https://crm.example'
const http = fastify()
await http.register(serveAuthoriser, { backend })
afterEach(() => void vi.useRealTimers())

const ann = personOf('demo')
const purpose = 'mailbox company'
const account = 'office@"<tea>.example'

/** Goes to the page and presses one of its buttons. */
async function press(button: 'allow' | 'deny') {
  const address = new URL(authorisationPage(ann, purpose, '/emailSettings?tab=company', account))
  const page = await http.inject(address.pathname + address.search)
  expect(page.body).toContain('office@&quot;&lt;tea&gt;.example')
  // The link stands in an attribute, where each & is written as an entity, so that is undone
  // before the address is parsed.
  const link = new RegExp(`id="${button}" href="(.*?)"`).exec(page.body)![1]!.replaceAll('&amp;', '&')
  expect(link).toMatch(/^https:\/\/crm\.example\/emailSettings\?tab=company&/)
  const answer = new URL(link).searchParams
  return { code: answer.get('code')!, state: answer.get('state')!, error: answer.get('error') }
}

test('whoever allows it comes back with a key to that account, once', async () => {
  const answer = await press('allow')
  expect(await authorised(ann, purpose, answer)).toMatchObject({ account, refreshToken: expect.any(String) })
  await expect(authorised(ann, purpose, answer)).rejects.toThrow(TolvanErrorReasons.authorisationExpired)
  expect(await press('deny')).toMatchObject({ code: null, error: 'access_denied' })
})

test('nobody connects what somebody else has begun, or what was meant for something else, or too late', async () => {
  const answer = await press('allow')
  const refused = (...args: Parameters<typeof authorised>) =>
    expect(authorised(...args)).rejects.toThrow(TolvanErrorReasons.authorisationExpired)
  await refused(personOf('manager'), purpose, answer)
  await refused(ann, 'mailbox private', answer)
  // What stands before the first dot is kept, so only the rest of the state is wrong.
  await refused(ann, purpose, { ...answer, state: `${answer.state.split('.')[0]}.forged` })
  // States hold for ten minutes. The refusals above did not use this one up, so only its age can
  // be the reason now.
  vi.useFakeTimers({ now: Date.now() + 11 * 60_000 })
  await refused(ann, purpose, answer)
})

test('the page leads to no other site', async () => {
  // The first address begins with the text of `publicUrl` but has no slash after it; the second
  // arrives as a list.
  for (const query of [`returnTo=${encodeURIComponent('https://crm.example.evil/')}`, 'returnTo=a&returnTo=b'])
    expect((await http.inject(`/authorise?${query}`)).statusCode).toBe(404)
})
