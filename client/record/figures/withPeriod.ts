import { route } from 'client/platform/route'

const isMainPage = (path: string) => /^\/(dashboard(V2)?)?$/.test(path)

/** The address of another page of figures, which shows the same time; a main page in the same currency and pipeline, too. */
export function withPeriod(path: string): string {
  const names = isMainPage(path) && isMainPage(route.path) ? ['dateInterval', 'curr', 'pipe'] : ['dateInterval']
  const chosen = [...route.query].filter(([name, value]) => value && names.includes(name))
  return chosen.length > 0 ? `${path}?${new URLSearchParams(chosen)}` : path
}
