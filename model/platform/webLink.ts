const scheme = /^https?:\/\//i
const hostName = /^[\p{L}\d-]+(\.[\p{L}\d-]+)+(?=[:/?#]|$)/u

/** As `URL.canParse`, which Safari has since version 17 only. */
function isAddress(text: string): boolean {
  try {
    return !!new URL(text)
  } catch {
    return false
  }
}

/** The address behind what was typed as a web site or profile; nothing when that is no page, but perhaps a script. */
export function webLink(typed = ''): string | undefined {
  const text = typed.trim()
  const address = hostName.test(text) ? `https://${text}` : text
  return scheme.test(address) && isAddress(address) ? address : undefined
}
