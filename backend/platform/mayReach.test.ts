import { createServer } from 'node:http'
import { syncBuiltinESMExports } from 'node:module'
import type { AddressInfo } from 'node:net'
import os, { type NetworkInterfaceInfo } from 'node:os'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { afterAll, expect, test, vi } from 'vitest'
import type { Backend } from './backend'
import { askOutside, isPublicAddress, mayReach, NoAnswer } from './mayReach'

const withLocal = (...localHosts: string[]) =>
  ({
    isPublicAddress,
    settings: { port: 0, host: '', clientDir: '', mailFrom: '', localHosts },
  }) as Partial<Backend> as Backend
const strict = withLocal()

// Many are one address in other spellings: 2130706433 is 127 × 2^24 + 1, and 0x7f and 0177 are
// both 127. The empty host is never looked up, so it has no address that could pass.
test.each([
  '127.0.0.1',
  '127.1',
  '2130706433',
  '0x7f.0.0.1',
  '0177.0.0.1',
  '0',
  'localhost',
  '[::1]',
  '::',
  '',
  '10.1.2.3',
  '172.31.0.1',
  '192.168.1.1',
  '100.64.0.1',
  '169.254.169.254',
  '168.63.129.16',
  '224.0.0.1',
  '::ffff:127.0.0.1',
  '::ffff:7f00:1',
  '::127.0.0.1',
  '64:ff9b::7f00:1',
  '2002:7f00:1::',
  'fd00:ec2::254',
  'fe80::1',
])('"%s" is not reached for a customer', host =>
  expect(mayReach(strict, host)).rejects.toThrow(TolvanErrorReasons.hostNotAllowed),
)

test.each(['93.184.215.14', '2606:2800:21f:cb07:6820:80da:af6b:8b2c'])('%s is on the internet', async host =>
  expect(await mayReach(strict, host)).toBe(host),
)

test.each([
  ['localhost', 'LocalHost'],
  ['127.0.0.1', '127.0.0.1'],
  ['127.0.0.1', '::ffff:127.0.0.1'],
  ['[::1]', '::1'],
  ['::1', '[0:0::1]'],
])('a host in the own network is reached once "%s" is allowed, also as "%s", and no other', async (allowed, host) => {
  const backend = withLocal(allowed)
  expect(await mayReach(backend, host)).toMatch(/1$/)
  await expect(mayReach(backend, '127.0.0.2')).rejects.toThrow(TolvanErrorReasons.hostNotAllowed)
  await expect(mayReach(backend, '::2')).rejects.toThrow(TolvanErrorReasons.hostNotAllowed)
})

test.each(['2606:2800::5', '2606:2800:0::0005', '2606:2800::5%lo'])(
  '%s is not reached where it is this machine, whose services may trust it',
  async host => {
    const own = { address: '2606:2800::5', family: 'IPv6' } as NetworkInterfaceInfo
    const interfaces = vi.spyOn(os, 'networkInterfaces').mockReturnValue({ eth0: [own] })
    // `mayReach.ts` imports `networkInterfaces` by name, and such an import sees the spy, and
    // later its removal, only after this call.
    syncBuiltinESMExports()
    await expect(mayReach(strict, host)).rejects.toThrow(TolvanErrorReasons.hostNotAllowed)
    interfaces.mockRestore()
    syncBuiltinESMExports()
  },
)

const heard: { url?: string; key?: unknown }[] = []
const server = createServer(({ url, headers }, response) => {
  heard.push({ url, key: headers.key })
  if (url === '/away') response.writeHead(302, { location: `http://localhost:${port}/there` })
  if (url === '/inside') response.writeHead(302, { location: 'http://127.0.0.2/secrets' })
  if (url === '/lost') response.destroy()
  // The `else` belongs to this `if` alone, so the redirects above are ended by it too. Here 2 of
  // 10 promised bytes leave before the connection breaks.
  if (url === '/half') response.writeHead(200, { 'content-length': 10 }).write('Sa', () => response.destroy())
  else response.end('Salam')
})
await new Promise<void>(ready => server.listen(0, '127.0.0.1', ready))
/**
 * The handler reads `port` only when a request comes, by which time it is set.
 */
const { port } = server.address() as AddressInfo
afterAll(() => server.close())
const address = `http://127.0.0.1:${port}`
const trusting = withLocal('127.0.0.1')

test('a redirect is followed without what was meant for the first host, and never inside', async () => {
  const answer = await askOutside(trusting, `${address}/away`, { headers: { key: 'secret' } })
  expect([answer.status, `${answer.body}`]).toEqual([200, 'Salam'])
  expect(heard).toEqual([
    { url: '/away', key: 'secret' },
    { url: '/there', key: undefined },
  ])
  await expect(askOutside(trusting, `${address}/inside`)).rejects.toThrow(TolvanErrorReasons.hostNotAllowed)
  await expect(askOutside(strict, address)).rejects.toThrow(TolvanErrorReasons.hostNotAllowed)
})

test.each([
  ['was asked and hung up', `${address}/lost`, true],
  ['broke off in the middle of its answer', `${address}/half`, true],
  ['was not there', 'http://127.0.0.1:1/', false],
  ['did not speak as it should, and so never heard the question', `https://127.0.0.1:${port}/`, false],
])('of a host that %s, it is known whether it may have done what it was asked', async (_, url, isAsked) => {
  const refusal = await askOutside(trusting, url, { method: 'POST', body: 'Salam' }).catch(error => error)
  expect(refusal).toMatchObject({ error: TolvanErrorReasons.serviceNotReached })
  // Both kinds of refusal carry the same error, so only the class tells them apart. Without a
  // finished TLS handshake `secureConnect` never fires, and the call does not count as asked.
  expect(refusal instanceof NoAnswer).toBe(isAsked)
})
