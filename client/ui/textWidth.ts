let pen: CanvasRenderingContext2D | undefined

/** How wide a small text stands on the page. Nothing is laid out for the question. */
export function textWidth(text: string): number {
  if (!pen) {
    pen = document.createElement('canvas').getContext('2d')!
    pen.font = `12px ${getComputedStyle(document.body).fontFamily}`
  }
  return pen.measureText(text).width
}
