/** Of a whole; what comes to nothing has none. */
export const shareText = (value: number, total: number) =>
  value > 0 && total > 0 ? `${Math.round((100 * value) / total)}%` : ''
