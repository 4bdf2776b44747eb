import DOMPurify from 'dompurify'
import { wordsIfDeep } from './deepPages'

const purifier = DOMPurify(window)

const outsideAddress = /^\s*(https?:)?\/\//i
const outsideStyle = /url\(\s*(["']\s*)?(https?:)?\/\//i
let hidden: Set<string> | undefined
purifier.addHook('uponSanitizeAttribute', (element, attribute) => {
  const { attrName, attrValue } = attribute
  const isSource = ['src', 'srcset', 'background'].includes(attrName)
  const isPicture = isSource && outsideAddress.test(attrValue)
  if (isPicture || (attrName === 'style' && outsideStyle.test(attrValue))) hidden?.add(attrValue)
  // What comes with a mail and does not stand in its text lies among its files.
  const isFile = isSource && /^\s*cid:/i.test(attrValue)
  if (isFile && attrName === 'src') element.setAttribute('hidden', '')
  if ((isPicture && hidden) || isFile) attribute.keepAttr = false
})

/**
 * What a stranger has written, as a page that can do nothing but be read. Its links open beside us and learn nothing. The
 * pictures that did not come with it are fetched from its sender, who sees by them who reads it, and when.
 */
export function framedEmail(
  html: string,
  withPictures: boolean,
  ownStyles = '',
): { page: string; hidesPictures: boolean } {
  hidden = withPictures ? undefined : new Set()
  const clean = purifier.sanitize(wordsIfDeep(html), {
    // Else the styles of a whole page would go with its head.
    FORCE_BODY: true,
    FORBID_TAGS: ['form', 'input', 'button', 'select', 'textarea', 'iframe', 'base', 'meta', 'link', 'audio', 'video'],
    FORBID_ATTR: ['target', 'ping'],
  })
  const pictures = withPictures ? 'data: blob: https: http:' : 'data: blob:'
  const rules = `default-src 'none'; img-src ${pictures}; style-src 'unsafe-inline'; font-src data:`
  const head = [
    '<meta charset="utf-8">',
    `<meta http-equiv="Content-Security-Policy" content="${rules}">`,
    '<meta name="referrer" content="no-referrer">',
    '<meta name="viewport" content="width=device-width">',
    '<base target="_blank">',
    `<style>body{margin:0;font:14px/22px system-ui,sans-serif;overflow-wrap:anywhere}img{max-width:100%}${ownStyles}</style>`,
  ].join('')
  return {
    page: `<!doctype html><html><head>${head}</head><body>${clean}</body></html>`,
    hidesPictures: !!hidden?.size,
  }
}
