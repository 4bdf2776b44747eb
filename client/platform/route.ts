import { observable, observableRef, runInAction } from 'mobx'
import type { DataRouter, Location } from 'react-router'

interface CurrentRoute {
  path: string
  params: Record<string, string | undefined>
  query: URLSearchParams
}

/** Where the person is now. */
export const route: CurrentRoute = observable(
  { path: '/', params: {}, query: new URLSearchParams() },
  { params: observableRef, query: observableRef },
)

let router: DataRouter | undefined

export function followRouter(followed: DataRouter) {
  router = followed
  const follow = ({ location, matches }: DataRouter['state']) =>
    runInAction(() => {
      const last = matches.at(-1)
      Object.assign(route, {
        path: location.pathname,
        params: last?.params ?? {},
        query: new URLSearchParams(location.search),
      })
    })
  followed.subscribe(follow)
  follow(followed.state)
}

export const go = (path: string, options?: { replace?: boolean }) => router?.navigate(path, options)

/**
 * On the first page of a tab a step back would leave the program, and nothing could hold it: the page gets a second
 * entry.
 */
export function makeStepBackHoldable() {
  const { location, blockers } = router!.state
  const isLeaving = [...blockers.values()].some(({ state }) => state === 'blocked')
  if (window.history.state?.idx === 0 && !isLeaving)
    void router?.navigate(location, { state: { ...location.state, isSecondEntry: true }, preventScrollReset: true })
}

/** Whether the step leads from that second entry to the first one, where nothing would be different. */
export const isStepToFirstEntry = (from: Location) => !!from.state?.isSecondEntry && window.history.state?.idx === 0

/** Whom the form for a new record is opened for: a caller, or the customers on whose card somebody was. */
export const openedFor = ({ search, state }: Location): string =>
  [new URLSearchParams(search).get('phone'), state?.contact?.id, state?.company?.id].join()

/** The first page of a tab has nothing behind it but the start page. */
export function goBack() {
  const { idx, usr } = window.history.state ?? {}
  const pagesBehind = usr?.isSecondEntry ? 0 : idx
  if (pagesBehind > 0) window.history.back()
  else void go('/')
}
