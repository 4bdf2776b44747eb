import { withoutHalves } from './letters'

const word = '[^<>()[\\]\\\\.,;:\\s@"]+'
const local = `(${word}(\\.${word})*|"[^"\\r\\n]+")`
const domain = '(([\\p{L}\\p{M}\\d-]+\\.)+(\\p{L}{2,}|xn--[a-z\\d-]+)|\\[\\d{1,3}(\\.\\d{1,3}){3}\\])'

/** One whole address, with letters of any language. */
export const emailAddress = new RegExp(`^${local}@${domain}$`, 'iu')

export const isEmailChecker = (text: string) => emailAddress.test(text)

/** Finds addresses that begin like the one being typed. */
export function addressesLike(typed: string): (address: string) => boolean {
  const beginning = typed.trim().toLowerCase()
  return address => beginning !== '' && address.toLowerCase().startsWith(beginning)
}

/** Opens a new mail. Some mail programs know an address only by its plain at sign. */
export const emailLink = (address: string) =>
  `mailto:${encodeURIComponent(withoutHalves(address)).replaceAll('%40', '@')}`
