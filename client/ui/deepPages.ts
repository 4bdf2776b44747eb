/** The time that a browser takes grows with the square of it: 20,000 tags within each other take a quarter of a minute. */
const deepest = 2_000
/** Tables that only seem to end lie within each other, too. Of so many it takes some seconds. */
const mostTables = 10_000

/** Nothing lies within these, or they end where the next one begins. */
const flat = new Set(
  'area base br col embed hr img input link meta param source track wbr circle line path polygon rect stop use dd dt li option p tbody td th thead tr'.split(
    ' ',
  ),
)

function isDeep(html: string): boolean {
  const open = new Map<string, number>()
  let depth = 0
  let tables = 0
  for (const [, slash, tag = ''] of html.matchAll(/<(\/?)([a-z][^\s/>]{0,20})/gi)) {
    const name = tag.toLowerCase()
    const count = open.get(name) ?? 0
    // Whoever closes what is not open closes nothing.
    if (flat.has(name) || (slash && count === 0)) continue
    const step = slash ? -1 : 1
    open.set(name, count + step)
    depth += step
    if (!slash && name === 'table') tables++
    if (depth > deepest || tables > mostTables) return true
  }
  return false
}

/** The page, or where its tags lie too deep for a browser, or might, only what stands between them. */
export function wordsIfDeep(html: string): string {
  if (!isDeep(html)) return html
  let unseen = ''
  const words = html.split('<').map((piece, index) => {
    const [tag = ''] = /^\/?\w*/.exec(piece)!
    const name = tag.toLowerCase()
    if (unseen && name !== unseen) return ''
    unseen = /^(style|script|title)$/.test(name) ? `/${name}` : ''
    if (index === 0 || unseen) return unseen ? '' : piece
    const between = piece.slice(piece.indexOf('>') + 1)
    return /^(br|\/?(p|div|tr|li|h\d))$/.test(name) ? `\n${between}` : between
  })
  return `<div style="white-space:pre-line">${words.join('').replace(/\n\s+/g, '\n')}</div>`
}
