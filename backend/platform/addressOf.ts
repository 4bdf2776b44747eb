import type { IncomingMessage } from 'node:http'
import { isIPv6 } from 'node:net'

/**
 * Against whom wrong passwords count. Through a proxy on this machine, as https needs one, everybody would have the same
 * address; it names the real one last.
 */
export function addressOf({ socket: { remoteAddress = '' }, headers }: IncomingMessage): string {
  const isLocal = /^(::ffff:)?127\.|^::1$/.test(remoteAddress)
  const behind =
    isLocal &&
    String(headers['x-forwarded-for'] ?? '')
      .split(',')
      .at(-1)!
      .trim()
  return lineOf(behind || remoteAddress)
}

/** Of the sixth version, everybody has 2^64 addresses on his line. */
function lineOf(address: string): string {
  if (!isIPv6(address) || address.includes('.')) return address
  const [start = [], end = []] = address.split('::').map(part => part.split(':').filter(Boolean))
  const groups = [...start, ...Array(8 - start.length - end.length).fill('0'), ...end]
  return `${groups.slice(0, 4).join(':')}::/64`
}
