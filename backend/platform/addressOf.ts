import type { IncomingMessage } from 'node:http'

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
  return behind || remoteAddress
}
