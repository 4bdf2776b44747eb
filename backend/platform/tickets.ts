import { isSameSecret, type Vault } from './secrets'

/**
 * What we hand out and take back unchanged, in the back-end's own hand: for addresses that know no login. A ticket for one
 * purpose is none for another.
 */
export function newTicket(vault: Vault, purpose: string, content: object): string {
  const text = Buffer.from(JSON.stringify(content)).toString('base64url')
  return `${text}.${vault.sign(`${purpose} ${text}`)}`
}

/** Nothing where somebody else has written or changed it. */
export function readTicket<Content extends object>(
  vault: Vault,
  purpose: string,
  shown: string | null | undefined,
): Content | undefined {
  const [text = '', signature] = shown?.split('.') ?? []
  if (!isSameSecret(signature, vault.sign(`${purpose} ${text}`))) return undefined
  return JSON.parse(Buffer.from(text, 'base64url').toString())
}
