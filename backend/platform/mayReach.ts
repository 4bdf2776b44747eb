import { lookup } from 'node:dns/promises'
import { createWriteStream } from 'node:fs'
import { type IncomingMessage, request as plainRequest } from 'node:http'
import { request as safeRequest } from 'node:https'
import { BlockList, isIP, isIPv6 } from 'node:net'
import { networkInterfaces } from 'node:os'
import { pipeline } from 'node:stream/promises'
import { CallError } from 'live/CallError'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import type { Backend } from './backend'

/** Nobody waits longer for a host that somebody has typed. */
export const hostTimeout = 10_000
const longestAnswer = 10_000_000
/** What is fetched for good may be large, and come slowly as long as it comes. */
const download = { longest: 200_000_000, timeout: 10 * 60_000 }
const mostRedirects = 5

const listOf = (type: 'ipv4' | 'ipv6', ...networks: string[]) => {
  const list = new BlockList()
  for (const network of networks) {
    const [start = '', length] = network.split('/')
    list.addSubnet(start, Number(length), type)
  }
  return list
}

/** Two lists: in one, an address of the fourth version would also count as one of the sixth. */
const ownNetworks = {
  ipv4: listOf(
    'ipv4',
    '0.0.0.0/8',
    '10.0.0.0/8',
    '100.64.0.0/10',
    '127.0.0.0/8',
    '169.254.0.0/16',
    '172.16.0.0/12',
    '192.0.0.0/24',
    '192.0.2.0/24',
    '192.88.99.0/24',
    '192.168.0.0/16',
    '198.18.0.0/15',
    '198.51.100.0/24',
    '203.0.113.0/24',
    // A cloud answers its own machines at this one, though it looks public.
    '168.63.129.16/32',
    '224.0.0.0/3',
  ),
  // Only 2000::/3 is public, and there these carry an address of the fourth version, or none.
  ipv6: listOf('ipv6', '::/3', '4000::/2', '8000::/1', '2001::/23', '2001:db8::/32', '2002::/16', '3fff::/20'),
}

const typeOf = (address: string) => (isIPv6(address) ? 'ipv6' : 'ipv4')

/** However each of them is written: one address of the sixth version has many spellings. */
function isAmong(hosts: readonly string[], address: string): boolean {
  const list = new BlockList()
  for (const host of hosts) if (isIP(host)) list.addAddress(host, typeOf(host))
  return list.check(address, typeOf(address))
}

/** Whether anybody on the internet could reach it: not this machine, its network, nor what a cloud tells its machines. */
export function isPublicAddress(address: string): boolean {
  const type = typeOf(address)
  if (ownNetworks[type].check(address, type)) return false
  const own = Object.values(networkInterfaces()).flatMap(some => some ?? [])
  return !isAmong(
    own.map(one => one.address),
    address,
  )
}

/** In a web address, one of the sixth version stands in brackets. */
const withoutBrackets = (host: string) => host.trim().replace(/^\[(.*)\]$/, '$1')

/** What the certificate of this host has to name, where that is not its address. */
export function certifiedName(host: string): string | undefined {
  const name = withoutBrackets(host)
  return isIP(name) ? undefined : name
}

/**
 * The address behind a host that a customer typed; an error where it is none of the internet's, and nobody has allowed it.
 * Connect to the address and not to the name, which may lead elsewhere a moment later; a certificate is checked against
 * the name.
 */
export async function mayReach(backend: Backend, host: string): Promise<string> {
  const name = withoutBrackets(host)
  const found = name ? await withinTime(lookup(name, { all: true })) : []
  const allowed = (backend.settings.localHosts ?? []).map(withoutBrackets)
  const isAllowed = allowed.includes(name.toLowerCase())
  const addresses = found.map(one => one.address)
  const address = addresses.find(one => isAllowed || isAmong(allowed, one) || backend.isPublicAddress(one))
  if (!address) throw new CallError(TolvanErrorReasons.hostNotAllowed)
  return address
}

/**
 * Whoever typed the host learns only that it did not work, after ten seconds at the latest. What was opened meanwhile is
 * for its owner to close.
 */
export async function withinTime<Result>(work: Promise<Result>, longest = hostTimeout): Promise<Result> {
  let timer: NodeJS.Timeout | undefined
  const end = new Promise<never>((_, refuse) => {
    timer = setTimeout(refuse, longest, 'No answer in time')
  })
  try {
    return await Promise.race([work, end])
  } catch (cause) {
    throw cause instanceof CallError ? cause : new CallError(TolvanErrorReasons.serviceNotReached)
  } finally {
    clearTimeout(timer)
  }
}

interface Question {
  method?: string
  headers?: Record<string, string>
  body?: string | Buffer
}

interface Answer {
  status: number
  headers: IncomingMessage['headers']
  body: Buffer
}

/** The service takes no more at the moment, or is away. */
export class TryLater extends CallError {}

/** The host was asked, but has not answered to the end: what it was asked for may be done. */
export class NoAnswer extends CallError {
  constructor() {
    super(TolvanErrorReasons.serviceNotReached)
  }
}

/**
 * Asks a web address that a customer typed. What is sent goes to that host alone: only a question without it is sent on.
 * Any refusal but `NoAnswer` says that the question has not left.
 */
export async function askOutside(backend: Backend, address: string, question?: Question): Promise<Answer> {
  const call: OutsideCall = { signal: AbortSignal.timeout(hostTimeout) }
  try {
    return await withinTime(
      ask(backend, address, call, question).then(async response => {
        const parts: Buffer[] = []
        for await (const part of upTo(longestAnswer, response)) parts.push(part)
        return { status: response.statusCode!, headers: response.headers, body: Buffer.concat(parts) }
      }),
    )
  } catch (cause) {
    throw call.isAsked ? new NoAnswer() : cause
  }
}

/** Puts what lies at such an address into a file, and gives the status of the answer. */
export const fetchOutside = (backend: Backend, address: string, file: string): Promise<number> =>
  withinTime(
    ask(backend, address, { signal: AbortSignal.timeout(download.timeout) }).then(async response => {
      await pipeline(upTo(download.longest, response), createWriteStream(file))
      return response.statusCode!
    }),
    download.timeout,
  )

async function* upTo(longest: number, response: IncomingMessage): AsyncGenerator<Buffer> {
  let size = 0
  for await (const part of response) {
    size += part.length
    if (size > longest) throw new Error('The answer is too long')
    yield part
  }
}

interface OutsideCall {
  signal: AbortSignal
  /** The host that is on the line may have read the question. */
  isAsked?: boolean
}

async function ask(backend: Backend, address: string, call: OutsideCall, question: Question = {}) {
  let url = new URL(address)
  let asked = question
  for (let redirects = 0; redirects <= mostRedirects; redirects++) {
    const response = await askOnce(await mayReach(backend, url.hostname), url, asked, call)
    const { statusCode = 0, headers } = response
    if (statusCode < 300 || statusCode >= 400 || !headers.location || asked.body !== undefined) return response
    response.destroy()
    call.isAsked = false
    const next = new URL(headers.location, url)
    if (next.origin !== url.origin) asked = {}
    url = next
  }
  throw new Error(`${address} leads nowhere`)
}

function askOnce(address: string, url: URL, { method = 'GET', headers, body }: Question, call: OutsideCall) {
  if (!/^https?:$/.test(url.protocol)) throw new Error(`${url.protocol} is not asked`)
  const isSafe = url.protocol === 'https:'
  return new Promise<IncomingMessage>((answer, refuse) => {
    const request = (isSafe ? safeRequest : plainRequest)(
      {
        host: address,
        port: url.port || undefined,
        path: url.pathname + url.search,
        method,
        signal: call.signal,
        servername: certifiedName(url.hostname),
        headers: { ...headers, host: url.host },
        agent: false,
        timeout: hostTimeout,
      },
      answer,
    )
    request.on('timeout', () => request.destroy(new Error(`${url.host} says nothing more`)))
    request.on('error', refuse)
    request.on('socket', socket =>
      socket.once(isSafe ? 'secureConnect' : 'connect', () => {
        call.isAsked = true
      }),
    )
    request.end(body)
  })
}
