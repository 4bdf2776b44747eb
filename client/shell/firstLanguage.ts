import { setLanguage } from 'client/platform/texts'
import { type LanguageCode, languageCodes } from 'model/platform/reference'
import { useEffect, useState } from 'react'

/**
 * Switches to the language that a layout begins with. False until its texts have arrived, so that nobody sees a page in
 * one language turn into another; later switches leave the page standing.
 */
export function useFirstLanguage(code: LanguageCode | undefined): boolean {
  const [isShown, setShown] = useState(false)
  useEffect(() => {
    if (code) void setLanguage(code).then(() => setShown(true))
  }, [code])
  return isShown
}

/** A link that somebody gets before his first sign-in says which language he reads. */
export function linkLanguage(): LanguageCode | undefined {
  const wanted = new URLSearchParams(location.search).get('language')
  return languageCodes.find(code => code === wanted)
}

/** A Russian browser gets Russian on its first visit; everybody else starts in Azerbaijani. */
export function visitorsLanguage(): LanguageCode {
  const isFirstVisit = localStorage.getItem('currentLanguage') === null
  if (!isFirstVisit || !navigator.language.includes('ru')) return 'az'
  localStorage.setItem('currentLanguage', 'ru')
  return 'ru'
}
