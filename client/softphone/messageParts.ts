type MessagePart =
  | { text: string }
  | { isLineEnd: true }
  | { link: string /** Stands in the link in place of the address. */; picture?: string }

const tokens = /(https?:\/\/[^ \n\r]*)|\n\r|\n|\r/g

/** What a chat message shows. Nothing in it is ever read as markup. */
export function messageParts(body: string): MessagePart[] {
  const parts: MessagePart[] = []
  let end = 0
  for (const { 0: token, 1: link, index } of body.matchAll(tokens)) {
    if (index > end) parts.push({ text: body.slice(end, index) })
    if (!link) parts.push({ isLineEnd: true })
    else parts.push(/\.(gif|jpe?g|png)/.test(link) ? { link, picture: pictureAt(link) } : { link })
    end = index + token.length
  }
  if (end < body.length) parts.push({ text: body.slice(end) })
  return parts
}

/** Links to shared files that end so lead to a page about the file. */
const pictureAt = (link: string) => link.replace(/\?dl=0$/, '?dl=1')
