import { openedFor, route } from 'client/platform/route'
import { AppNotFound } from 'client/ui/AppNotFound'
import { Loading } from 'client/ui/Loading'
import { observer } from 'mobx-react-lite'
import { useRef } from 'react'
import { useLocation, useMatches } from 'react-router'
import { gates } from './gates'
import { PageBoundary } from './PageFailed'
import type { Regions, RouteRow } from './routes'
import { templates } from './templates'

export const useRouteRow = () => useMatches().at(-1)!.handle as RouteRow

/** The page of the current route, behind its gate. */
export const RoutePage = observer(function RoutePage() {
  const row = useRouteRow()
  const name = pageBehindGate(row)
  // The form for a new record stays when the right to add one goes: what was typed would be gone for good.
  const form = useRef<string>(undefined)
  if (form.current !== row.path) form.current = row.key === 'add' && name === row.temp ? row.path : undefined
  return (
    <PageBoundary>
      <Template name={form.current ? row.temp : name} />
    </PageBoundary>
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
  const whom = openedFor(useLocation())
  if (name === undefined) return <Loading />
  const Page = templates[name]
  // Another profile, caller or customer starts the page afresh, but leaves the frame and a running call alone.
  return Page ? <Page key={`${name} ${route.params.username ?? ''} ${whom}`} waiting={<Loading />} /> : <AppNotFound />
})
