import '@fontsource-variable/inter/wght.css'
import './tokens.css'
import './global.css'
import './firstStyles.css'
import './mantine.css'
import { getDefaultZIndex, MantineProvider } from '@mantine/core'
import { DatesProvider } from '@mantine/dates'
import { Notifications } from '@mantine/notifications'
import { language } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { cssVariables, theme } from './theme'

const { visualViewport } = window
/** A phone's keyboard lies over the lower end of the page, and of what stands there. */
function followKeyboard() {
  const { offsetTop, height, scale } = visualViewport!
  // Whoever enlarges the page sees less of it without one, too.
  const hidden = scale > 1.01 ? 0 : window.innerHeight - offsetTop - height
  document.documentElement.style.setProperty('--keyboard-height', `${Math.round(hidden)}px`)
}
visualViewport?.addEventListener('resize', followKeyboard)

/** What every screen stands in: the look, and the alerts, which outlive a change of screen. */
export const Provider = observer(function Provider({ children }: { children: ReactNode }) {
  return (
    <MantineProvider theme={theme} cssVariablesResolver={cssVariables} forceColorScheme="light">
      {/* Over dialogs, but under a menu that somebody opens meanwhile. */}
      <Notifications position="top-center" zIndex={getDefaultZIndex('popover') - 1} />
      <DatesProvider settings={{ locale: language.ofDates, weekendDays: [] }}>{children}</DatesProvider>
    </MantineProvider>
  )
})
