import { route } from 'client/platform/route'

const isMainPage = (path: string) => /^\/(dashboard(V2)?)?$/.test(path)

/** The address of another page of figures, which shows the same time; a main page in the same currency and pipeline, too. */
export function withPeriod(path: string): string {
  const names = isMainPage(path) && isMainPage(route.path) ? ['dateInterval', 'curr', 'pipe'] : ['dateInterval']
  const chosen = new URLSearchParams(
    names.flatMap(name => (route.query.get(name) ? [[name, route.query.get(name)!]] : [])),
  )
  return chosen.size > 0 ? `${path}?${chosen}` : path
}
