/** As people write them in our languages. */
const units: [RegExp, seconds: number][] = [
  [/^(s|sec|san|с|сек)?$/i, 1],
  [/^(m|min|dəq|м|мин)$/i, 60],
  [/^(h|saat|ч|час)$/i, 3600],
]

/** Seconds for "20s", "10 мин", "1.5h" or "90"; nothing for a text that says no duration. */
export function readDuration(typed: string): number | undefined {
  const [, amount, unit = ''] = /^(\d+(?:[.,]\d+)?)\s*(\p{L}*)$/u.exec(typed.trim()) ?? []
  const [, seconds] = units.find(([name]) => name.test(unit)) ?? []
  return amount && seconds ? Number(amount.replace(',', '.')) * seconds : undefined
}

const twoDigits = (parts: number[]) => parts.map(part => `${part}`.padStart(2, '0')).join(':')

/** "02:05:09": a month of calls may have a hundred hours. */
export function durationText(length: number): string {
  const whole = Math.round(length)
  return twoDigits([Math.floor(whole / 3600), Math.floor(whole / 60) % 60, whole % 60])
}

/** "01:15", as tasks say how long they take. */
export const hoursText = (minutes: number) => twoDigits([Math.floor(minutes / 60), minutes % 60])
