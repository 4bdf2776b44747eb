import DOMPurify from 'dompurify'

/** Pictures and styles of a mail are its own; whatever else it asks for stays away. */
const rules = "default-src 'none'; img-src https: http: data: blob:; style-src 'unsafe-inline'; font-src https: data:"

/** What a stranger has written, as a page that can do nothing but be read. Its links open beside us and learn nothing. */
export function mailPage(html: string): string {
  const clean = DOMPurify.sanitize(html, {
    // Else the styles of a whole page would go with its head.
    FORCE_BODY: true,
    FORBID_TAGS: ['form', 'input', 'button', 'select', 'textarea', 'iframe', 'base', 'meta', 'link', 'audio', 'video'],
    FORBID_ATTR: ['target', 'ping'],
  })
  const head = [
    '<meta charset="utf-8">',
    `<meta http-equiv="Content-Security-Policy" content="${rules}">`,
    '<meta name="referrer" content="no-referrer">',
    '<meta name="viewport" content="width=device-width">',
    '<base target="_blank">',
    '<style>body{margin:0;font:14px/22px system-ui,sans-serif;overflow-wrap:anywhere}img{max-width:100%}</style>',
  ].join('')
  return `<!doctype html><html><head>${head}</head><body>${clean}</body></html>`
}
