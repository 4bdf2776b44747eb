import { centsOf, sumOf } from 'model/platform/prices'

/** What a company spends and earns has the same forms, lists and rules. */
export type MoneyKind = 'expense' | 'income'

interface Money {
  amount: number
  currency: string
}

/** How many amounts there are in each currency, and their sum in cents. */
export type Purse = Map<string, { count: number; cents: number }>

/** Puts an amount in, or takes it out again with -1. */
export function addTo(purse: Purse, { amount, currency }: Money, sign: 1 | -1 = 1) {
  const { count, cents } = purse.get(currency) ?? { count: 0, cents: 0 }
  if (count + sign === 0) purse.delete(currency)
  else purse.set(currency, { count: count + sign, cents: cents + sign * centsOf(amount) })
}

export const sumsIn = (purse: Purse): Record<string, number> =>
  Object.fromEntries([...purse].map(([currency, { cents }]) => [currency, cents / 100]))

/** What amounts add up to, in each currency. */
export function sumsOf(amounts: Iterable<Money>): Record<string, number> {
  const purse: Purse = new Map()
  for (const money of amounts) addTo(purse, money)
  return sumsIn(purse)
}

/** What is left to be paid. */
export const owedOf = (budget: number, paid: number) => sumOf([budget, -paid])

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
  const owed = sumOf([expense, -advance, -income])
  return { isOwed: owed > 0, amount: Math.abs(owed) }
}
