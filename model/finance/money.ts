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
