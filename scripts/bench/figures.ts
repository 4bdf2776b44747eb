export const median = (figures: number[]) => figures.toSorted((a, b) => a - b)[figures.length >> 1]!

/** One line, with the bound that the figure should keep to. */
export function report(what: string, figure: number, unit: string, bound?: number) {
  const limit = bound === undefined ? '' : `  bound: ${bound} ${unit}${figure > bound ? ', OVER' : ''}`
  console.log(`${what.padEnd(70)}${figure.toFixed(1).padStart(8)} ${unit}${limit}`)
}
