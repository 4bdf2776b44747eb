import { shownNumber } from 'model/platform/phones'
import { make, part } from './parts'

/** What the program around us knows of a number. Links come as markup, of which only address and text are taken. */
export interface CallerInfo {
  number?: string
  contact?: object
  contactLink?: string
  company?: object
  companyLink?: string
  leadResult?: string
}

interface Named {
  path: string
  name: string
}

const namedIn = (markup = ''): Named[] =>
  [...new DOMParser().parseFromString(markup, 'text/html').querySelectorAll<HTMLElement>('[data-href]')].map(link => ({
    path: link.dataset.href ?? '',
    name: link.textContent ?? '',
  }))

/** The caller's card belongs to his number: it never stays for the next one. */
const known = new Map<string, CallerInfo>()

export const noteCaller = (info: CallerInfo) => known.set(info.number ?? '', info)

export function knownName(number: string): string {
  const { contactLink, companyLink } = known.get(number) ?? {}
  return [...namedIn(contactLink), ...namedIn(companyLink)].map(({ name }) => name).join(', ')
}

interface CardOptions {
  /** The number stands above the card already. */
  hasTitle: boolean
  open(path: string): void
}

export function drawCaller(number: string, { hasTitle, open }: CardOptions) {
  const info = known.get(number)
  const rows: [string, string | undefined][] = [
    ['callerInfoContactVal', info?.contact && info.contactLink],
    ['callerInfoCompanyVal', info?.company && info.companyLink],
    ['callerOpenDealsVal', info?.leadResult],
  ]
  for (const [id, markup] of rows) {
    const links = namedIn(markup).map(({ path, name }) => {
      if (!path) return make('span', { textContent: name })
      const link = make('a', { href: path, textContent: name })
      link.dataset.href = path
      link.onclick = event => {
        event.preventDefault()
        open(path)
      }
      return link
    })
    part(id).replaceChildren(...links)
    part(id).parentElement!.hidden = links.length === 0
  }
  part('callerInfoNumberVal').textContent = shownNumber(number)
  part('callerInfoNumberVal').parentElement!.hidden = hasTitle
  part('callerInfo').hidden = !info || (hasTitle && !knownName(number))
  part('caller').textContent = info || hasTitle ? '' : shownNumber(number)
}
