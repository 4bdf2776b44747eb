import { centsText } from 'client/platform/numbers'
import { currencyName } from 'client/record/names'

/** The project's own currency first; others stand beside it, since nothing is converted. */
export const sumsText = (sums: Record<string, number>, own: string) =>
  Object.entries({ [own]: 0, ...sums })
    .filter(([currency, sum]) => currency === own || sum !== 0)
    .map(([currency, sum]) => `${centsText(sum)} ${currencyName(currency)}`)
    .join(' · ')
