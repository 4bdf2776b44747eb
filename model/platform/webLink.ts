const scheme = /^https?:\/\//i
const hostName = /^[\p{L}\d-]+(\.[\p{L}\d-]+)+(?=[:/?#]|$)/u

/** The address behind what was typed as a web site or profile; nothing when that is no page, but perhaps a script. */
export function webLink(typed = ''): string | undefined {
  const text = typed.trim()
  const address = hostName.test(text) ? `https://${text}` : text
  return scheme.test(address) && URL.canParse(address) ? address : undefined
}
