import '@fontsource-variable/inter/wght.css'
import './tokens.css'
import './global.css'
import './firstStyles.css'
import './mantine.css'
import { MantineProvider } from '@mantine/core'
import { Notifications } from '@mantine/notifications'
import type { ReactNode } from 'react'
import { cssVariables, theme } from './theme'

/** What every screen stands in: the look, and the alerts, which outlive a change of screen. */
export function Provider({ children }: { children: ReactNode }) {
  return (
    <MantineProvider theme={theme} cssVariablesResolver={cssVariables} forceColorScheme="light">
      <Notifications position="top-right" containerWidth={400} />
      {children}
    </MantineProvider>
  )
}
