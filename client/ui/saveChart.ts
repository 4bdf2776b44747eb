import { saveFile } from 'client/platform/saveFile'

interface Entry {
  name: string
  colour: string
}

/** What stands at both sides of a row of the chart. */
interface Row {
  name: string
  value: string
}

/** Screens with twice as many points show a picture of this size sharp. */
const sharpness = 2
const edge = 24
const lineHeight = 22

/**
 * Saves a drawn chart as a picture, with its title and the names of its colours or rows: away from its page it has no list.
 */
export async function saveChart(chart: Element, title: string, entries: readonly Entry[], rows: readonly Row[] = []) {
  const drawing = chart.querySelector('svg')!
  const { width, height } = drawing.getBoundingClientRect()
  const style = getComputedStyle(chart)
  // A picture knows neither the page's font nor its colours.
  const copy = drawing.cloneNode(true) as SVGElement
  copy.setAttribute('font-family', style.fontFamily)
  const colours = getComputedStyle(document.documentElement)
  const text = new XMLSerializer()
    .serializeToString(copy)
    .replace(/var\((.*?)\)/g, (_, name) => colours.getPropertyValue(name))
  const picture = new Image()
  picture.src = `data:image/svg+xml,${encodeURIComponent(text)}`
  await picture.decode()

  const canvas = document.createElement('canvas')
  const pen = canvas.getContext('2d')!
  const font = (weight: number, size: number) => `${weight} ${size}px ${style.fontFamily}`
  const widthOf = (text: string) => {
    pen.font = font(400, 13)
    return pen.measureText(text).width
  }
  const places = inLines(entries, width, widthOf)
  const left = edge + Math.max(0, ...rows.map(({ name }) => widthOf(name) + 16))
  const right = edge + Math.max(0, ...rows.map(({ value }) => widthOf(value) + 16))
  const lines = (places.at(-1)?.line ?? -1) + 1
  const top = edge + 36
  canvas.width = (left + width + right) * sharpness
  canvas.height = (top + height + 16 + lines * lineHeight + edge) * sharpness
  pen.scale(sharpness, sharpness)
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.fillStyle = style.color
  pen.font = font(600, 16)
  pen.fillText(title, edge, edge + 14)
  pen.drawImage(picture, left, top, width, height)
  pen.font = font(400, 13)
  for (const [index, { name, value }] of rows.entries()) {
    const y = top + ((index + 0.5) * height) / rows.length + 5
    pen.fillText(name, edge, y)
    pen.fillText(value, left + width + 16, y)
  }
  for (const { name, colour, x, line } of places) {
    const y = top + height + 16 + line * lineHeight
    pen.fillStyle = colours.getPropertyValue(colour.slice(4, -1))
    pen.fillRect(edge + x, y + 4, 10, 10)
    pen.fillStyle = style.color
    pen.fillText(name, edge + x + 18, y + 14)
  }
  const file = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve))
  if (file) saveFile(`${title}.png`, file)
}

/** They stand beside each other, and below where there is no more room. */
function inLines(entries: readonly Entry[], width: number, widthOf: (name: string) => number) {
  let [x, line] = [0, 0]
  return entries.map(entry => {
    const own = widthOf(entry.name) + 18
    if (x > 0 && x + own > width) [x, line] = [0, line + 1]
    const place = { ...entry, x, line }
    x += own + 24
    return place
  })
}
