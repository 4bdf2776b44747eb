import { centuryBefore, isWithinMemory, readDate, showDate } from 'model/platform/dates'

interface FileDates {
  /** A date as the file would have it. */
  show(date: Date): string
  /** Nothing for what is no such date, and for days to come: a file tells of people who were born and added. */
  read(text: string): Date | undefined
}

/** Fields for dates say "GG.AA.İİİİ" in Azerbaijani and "ДД.ММ.ГГГГ" in Russian. */
const units: Record<string, string> = { G: 'D', Д: 'D', A: 'M', М: 'M', I: 'Y', İ: 'Y', Г: 'Y' }

const timeOfFormat = /[^a-z]*h{1,2}\W?m{1,2}(\W?s{1,2})?(\s*(tt|a|am\/pm))?$/i
const timeOfText = /(?<=\d)[\sT,]+(\d{1,2}):(\d\d)(?::\d\d(?:\.\d+)?)?(?:\s*([ap])m)?$/i
const momentOfPrograms = /^\d{4}-\d\d-\d\dT[\d:.]+(Z|[+-]\d\d:?\d\d)$/

/**
 * How a file writes its dates, in small letters or capitals: Excel has months as "mm". The time may stand there or not.
 * Nothing where day, month and year cannot be told apart.
 */
export function fileDates(format: string): FileDates | undefined {
  const typed = format.trim().replace(timeOfFormat, '')
  const day = typed
    .toUpperCase()
    .replace(/\p{L}/gu, letter => units[letter] ?? letter)
    .replace(/(?<![DM])[DM](?![DM])/g, '$&$&')
    .replace(/(?<!Y)Y(?!Y)/, 'YYYY')
  const parts = day.match(/(\p{L})\1*/gu) ?? []
  if (!/^DD M{2,4} (YY|YYYY)$/.test(parts.toSorted().join(' '))) return undefined

  const forms = [day, day.replace(/Y+/, 'YYYY'), ...['DD.MM.YYYY', 'YYYY-MM-DD'].filter(form => !isAlike(form, day))]
  return {
    show: date => showDate(date, typed === format.trim() ? day : `${day} HH:mm`),
    read(text) {
      const [time = '', hour = '0', minute = '00', half] = timeOfText.exec(text) ?? []
      const hours = half ? (Number(hour) % 12) + (/p/i.test(half) ? 12 : 0) : hour
      const tidied = text.slice(0, text.length - time.length).replace(/(?<!\d)\d(?!\d)/g, '0$&')
      const date = momentOfPrograms.test(text)
        ? new Date(text)
        : readDate(
            `${tidied} ${String(hours).padStart(2, '0')}:${minute}`,
            forms.map(form => `${form} HH:mm`),
          )
      if (!date || isWithinMemory(date)) return date
      return /\d{4}/.test(tidied) ? undefined : centuryBefore(date)
    },
  }
}

/** Whether somebody could take one for the other: "05.03.1985" is another day where the month comes first. */
const isAlike = (...forms: string[]) =>
  new Set(forms.map(form => form.replace(/DD|MM/g, '').replace(/Y+/, 'Y'))).size === 1
