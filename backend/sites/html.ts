import { escapeHtml } from 'model/platform/mergeCodes'

/** Markup that is safe to send: only `html` makes it. */
export class Markup {
  constructor(readonly text: string) {}
}

type Part = Markup | string | number | false | undefined | readonly Part[]

/** Whatever is put into it is text, however it looks, unless it is markup itself: html`<h1>${name}</h1>`. */
export const html = ({ raw }: TemplateStringsArray, ...parts: Part[]) =>
  new Markup(String.raw({ raw }, ...parts.map(textOf)))

function textOf(part: Part): string {
  if (part instanceof Markup) return part.text
  if (part === false || part === undefined) return ''
  return typeof part === 'object' ? part.map(textOf).join('') : escapeHtml(String(part))
}
