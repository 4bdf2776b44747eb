import { observer } from 'mobx-react-lite'
import { createContext, Suspense, useContext } from 'react'
import { route } from '../platform/route'
import { AppNotFound } from '../ui/AppNotFound'
import { Loading } from '../ui/Loading'
import { gates } from './gates'
import type { Regions } from './routes'
import { templates } from './templates'

const RegionsContext = createContext<Regions>({ main: '' })

/** What the current route handed to its layout, for every template inside. */
export const useRegions = () => useContext(RegionsContext)

/** The page of a route, behind its gate. */
export const RoutePage = observer(function RoutePage({ regions }: { regions: Regions }) {
  return (
    <RegionsContext value={regions}>
      <Suspense fallback={<Loading />}>
        <Template name={pageBehindGate(regions)} />
      </Suspense>
    </RegionsContext>
  )
})

/** Undefined while the gate does not know yet. */
function pageBehindGate(regions: Regions): string | undefined {
  const gate = gates[regions.main]
  if (!gate) return regions.main
  const isOpen = gate(regions, route.params)
  if (isOpen === undefined) return undefined
  return (isOpen ? regions.temp : regions.profile) ?? 'App_notFound'
}

const Template = observer(function Template({ name }: { name: string | undefined }) {
  if (name === undefined) return <Loading />
  const Page = templates[name]
  // Moving from one profile to another starts the page afresh, but leaves the frame and a running call alone.
  return Page ? <Page key={`${name} ${route.params.username ?? ''}`} /> : <AppNotFound />
})
