import { saveFile } from 'client/platform/saveFile'

interface Entry {
  name: string
  colour: string
}

/** For screens with twice as many points. */
const sharpness = 2
const edge = 24
const lineHeight = 22

/** Saves a drawn chart as a picture, with its title and the names of its colours: away from its page it has no list. */
export async function saveChart(chart: Element, title: string, entries: readonly Entry[]) {
  const drawing = chart.querySelector('svg')!
  const { width, height } = drawing.getBoundingClientRect()
  const picture = new Image()
  picture.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(drawing))}`
  await picture.decode()

  const canvas = document.createElement('canvas')
  const pen = canvas.getContext('2d')!
  const style = getComputedStyle(chart)
  const font = (weight: number, size: number) => `${weight} ${size}px ${style.fontFamily}`
  const places = inLines(entries, width, name => {
    pen.font = font(400, 13)
    return pen.measureText(name).width
  })
  const lines = (places.at(-1)?.line ?? -1) + 1
  const top = edge + 36
  canvas.width = (width + 2 * edge) * sharpness
  canvas.height = (top + height + 16 + lines * lineHeight + edge) * sharpness
  pen.scale(sharpness, sharpness)
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.fillStyle = style.color
  pen.font = font(600, 16)
  pen.fillText(title, edge, edge + 14)
  pen.drawImage(picture, edge, top, width, height)
  pen.font = font(400, 13)
  for (const { name, colour, x, line } of places) {
    const y = top + height + 16 + line * lineHeight
    pen.fillStyle = getComputedStyle(document.documentElement).getPropertyValue(colour.slice(4, -1))
    pen.fillRect(edge + x, y + 4, 10, 10)
    pen.fillStyle = style.color
    pen.fillText(name, edge + x + 18, y + 14)
  }
  const file = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve))
  if (file) saveFile(`${title}.png`, file)
}

/** Beside each other, and below where there is no more room. */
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
