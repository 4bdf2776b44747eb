const seconds = { s: 1, m: 60, h: 3600 }

/** Seconds for "20s", "10m", "1.5h" or "90"; nothing for a text that says no duration. */
export function readDuration(typed: string): number | undefined {
  const [, amount, unit = 's'] = /^(\d+(?:[.,]\d+)?)\s*([smh])?$/i.exec(typed.trim()) ?? []
  return amount ? Number(amount.replace(',', '.')) * seconds[unit.toLowerCase() as keyof typeof seconds] : undefined
}
