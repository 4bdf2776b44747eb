/** "9", "930" and "9.30" as "09:30"; anything else as it is. */
export function tidyTime(text: string): string {
  const [, hours = '', minutes = '00'] = /^([01]?\d|2[0-3])(?:[:. ]?([0-5]\d))?$/.exec(text.trim()) ?? []
  return hours ? `${hours.padStart(2, '0')}:${minutes}` : text.trim()
}
