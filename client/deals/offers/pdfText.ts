import type { Content } from 'pdfmake/interfaces'

/** What Roboto can write: Latin, Greek and Cyrillic letters, with the usual signs. */
const ofFont =
  /^[\s -~\u00A0-\u017F\u018F\u0259\u0384-\u0513\u1EA0-\u1EF9\u2010-\u203A\u20A3-\u20C1\u2116\u2122\u2212]*$/
const fontSize = 12
const lineHeight = 14
/** For a printer. */
const sharpness = 4

/** A text of a PDF. Lines that the font would fill with empty boxes are drawn, as this browser writes them. */
export const pdfText = (text: string, width: number, color = '#000'): Content => ({
  stack: text
    .normalize()
    .split('\n')
    .flatMap((line): Content[] => (ofFont.test(line) ? [{ text: line || ' ', color }] : drawn(line, width, color))),
})

function drawn(text: string, width: number, color: string): Content[] {
  const canvas = document.createElement('canvas')
  const context = canvas.getContext('2d')!
  const font = `${fontSize}px ${getComputedStyle(document.body).fontFamily}`
  context.font = font
  const widthOf = (line: string) => context.measureText(line).width
  const lines = ['']
  // Chinese and Japanese have no blanks.
  for (const word of text.split(/(?<=\s|\p{Script=Han}|\p{Script=Hiragana}|\p{Script=Katakana})/u)) {
    const longer = lines.at(-1) + word
    if (widthOf(longer) <= width) lines[lines.length - 1] = longer
    else lines.push(word)
  }
  // One picture a line, so that a long text goes on on the next page.
  return lines.filter(Boolean).map(line => {
    context.font = font
    const lineWidth = Math.ceil(widthOf(line))
    canvas.width = lineWidth * sharpness
    canvas.height = lineHeight * sharpness
    // With its size, a canvas has lost the rest.
    context.scale(sharpness, sharpness)
    Object.assign(context, { font, fillStyle: color, textBaseline: 'middle' })
    // Else black, which is what nothing counts as, would show around the letters.
    context.globalAlpha = 1 / 255
    context.fillRect(0, 0, lineWidth, lineHeight)
    context.globalAlpha = 1
    context.fillText(line, 0, lineHeight / 2)
    return { image: canvas.toDataURL(), width: Math.min(width, lineWidth) }
  })
}
