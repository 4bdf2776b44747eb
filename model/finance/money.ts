import { roundToTwo } from 'model/platform/prices'

interface Money {
  amount: number
  currency: string
}

/** What amounts add up to, in each currency. Counted in cents, so that many small ones make no crumbs. */
export function sumsOf(amounts: Iterable<Money>): Record<string, number> {
  const cents = new Map<string, number>()
  for (const { amount, currency } of amounts) cents.set(currency, (cents.get(currency) ?? 0) + Math.round(amount * 100))
  return Object.fromEntries([...cents].map(([currency, sum]) => [currency, sum / 100]))
}

interface Balance {
  expense?: number
  income?: number
  advance?: number
}

/**
 * What a report ends in: what was spent beyond advances and incomes is still to be paid out, else something is left over.
 * Nothing as long as one of the figures is hidden.
 */
export function resultOf({ expense, income, advance }: Balance): { isOwed: boolean; amount: number } | undefined {
  if (expense === undefined || income === undefined || advance === undefined) return undefined
  const owed = roundToTwo(expense - advance - income)
  return { isOwed: owed > 0, amount: Math.abs(owed) }
}
