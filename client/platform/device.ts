import { useSyncExternalStore } from 'react'

const agent = navigator.userAgent

/** The phone app's web view names itself in its user agent. */
export const isPhoneApp = () => agent.includes('TolvanApp')
export const isIphoneIpadIpod = () => /iPad|iPhone|iPod/.test(agent)
export const isAndroid = () => /android/i.test(agent)
export const isAndroidPhoneApp = () => isPhoneApp() && isAndroid()

// An iPad calls itself a Macintosh, but no Macintosh has a touch screen.
const isHiddenIpad = agent.includes('Macintosh') && navigator.maxTouchPoints > 1
export const isPhone = () => /iPhone|iPod|Android.*Mobile|Windows Phone/i.test(agent)
export const isTablet = () => !isPhone() && (isHiddenIpad || isAndroid() || /iPad|Tablet/.test(agent))
export const isDesktop = () => !isPhone() && !isTablet()

/** `narrow` is a phone's form: one column, the menu along the bottom. */
export type Width = 'wide' | 'medium' | 'narrow'

const narrow = window.matchMedia('(max-width: 500px), (max-height: 590px)')
const medium = window.matchMedia('(max-width: 1100px)')

export const currentWidth = (): Width => (narrow.matches ? 'narrow' : medium.matches ? 'medium' : 'wide')

/** The form that the window has room for; the screen is drawn again when it changes. */
export const useWidth = (): Width => useSyncExternalStore(followWidth, currentWidth)

function followWidth(changed: () => void) {
  for (const query of [narrow, medium]) query.addEventListener('change', changed)
  return () => {
    for (const query of [narrow, medium]) query.removeEventListener('change', changed)
  }
}
