/** The part of a whole, such as "12%"; what comes to nothing has none. */
export const shareText = (value: number, total: number) =>
  value > 0 && total > 0 ? `${Math.round((100 * value) / total)}%` : ''
