import { useMediaQuery } from '@mantine/hooks'
import { media } from './media'

const agent = navigator.userAgent

/** The phone app's web view names itself in its user agent. */
export const isPhoneApp = () => agent.includes('TolvanApp')
export const isIphoneIpadIpod = () => /iPad|iPhone|iPod/.test(agent)
const isAndroid = () => /android/i.test(agent)
export const isAndroidPhoneApp = () => isPhoneApp() && isAndroid()

// An iPad calls itself a Macintosh, but no Macintosh has a touch screen.
const isHiddenIpad = agent.includes('Macintosh') && navigator.maxTouchPoints > 1
const isPhone = () => /iPhone|iPod|Android.*Mobile|Windows Phone/i.test(agent)
const isTablet = () => !isPhone() && (isHiddenIpad || isAndroid() || /iPad|Tablet/.test(agent))
export const isDesktop = () => !isPhone() && !isTablet()

/** `narrow` is a phone's form: one column, the menu along the bottom. */
export type Width = 'wide' | 'medium' | 'narrow'

/** The form that the window has room for; the screen is drawn again when it changes. */
export function useWidth(): Width {
  const isNarrow = useMedia(media.narrow)
  const isMedium = useMedia('(max-width: 1100px)')
  return isNarrow ? 'narrow' : isMedium ? 'medium' : 'wide'
}

/** Right from the first drawing on. */
export const useMedia = (query: string) => useMediaQuery(query, undefined, { getInitialValueInEffect: false })
