import { isStepToFirstEntry, openedFor } from 'client/platform/route'
import { observer } from 'mobx-react-lite'
import { createContext, useContext, useEffect, useRef } from 'react'
import { type Location, useBlocker } from 'react-router'
import { LeaveDialog } from './ConfirmDialog'
import { closeTopLayer } from './useStepBack'

interface Guard {
  /** Whether a reload or a logout would lose something. */
  isTyped(): boolean
  /** It is still there after a look at another page. */
  outlivesPage?: boolean
}

/** What the address calls the tab that a form stands in: it goes with that as with a page. */
export const TabsName = createContext<string | undefined>(undefined)

/** What each form of the page says. */
const guards = new Set<Guard & { tabsName?: string }>()

export const isAnythingTyped = () => [...guards].some(({ isTyped }) => isTyped())

const tabs = new BroadcastChannel('typed')
tabs.addEventListener('message', ({ data }) => {
  if (data === 'anything?' && isAnythingTyped()) tabs.postMessage('yes')
})

/** So long a tab has to answer, in milliseconds. */
const answerTime = 200

/** The same of the other tabs of this browser, which share its login. */
export const isTypedElsewhere = () =>
  new Promise<boolean>(resolve => {
    const hear = ({ data }: MessageEvent) => data === 'yes' && end(true)
    const end = (isTyped: boolean) => {
      tabs.removeEventListener('message', hear)
      resolve(isTyped)
    }
    tabs.addEventListener('message', hear)
    tabs.postMessage('anything?')
    setTimeout(end, answerTime, false)
  })

/** Keeps a page with a form from being left by mistake: there is a question before typed text is lost. */
export function useLeaveGuard({ isTyped, outlivesPage }: Guard) {
  const latest = useRef(isTyped)
  latest.current = isTyped
  const tabsName = useContext(TabsName)
  useEffect(() => {
    const guard = { isTyped: () => latest.current(), outlivesPage, tabsName }
    const ask = (event: BeforeUnloadEvent) => guard.isTyped() && event.preventDefault()
    guards.add(guard)
    window.addEventListener('beforeunload', ask)
    return () => {
      guards.delete(guard)
      window.removeEventListener('beforeunload', ask)
    }
  }, [])
}

/** For what outlives its form: a reload asks first, whatever page is shown by then. */
export const guardReload = (isTyped: () => boolean) =>
  globalThis.window?.addEventListener('beforeunload', event => isTyped() && event.preventDefault())

export function LeaveGuard(guard: Guard) {
  useLeaveGuard(guard)
  return null
}

const tabIn = ({ search }: Location, tabsName: string) => new URLSearchParams(search).get(tabsName)

/**
 * Stands once in the frame, for the router asks one only. A step back closes what floats over the page and no more, which
 * is what people on phones mean by it; else the guards of the page are asked.
 */
export const LeaveQuestion = observer(function LeaveQuestion() {
  const hasClosedLayer = useRef(false)
  const blocker = useBlocker(({ currentLocation, nextLocation, historyAction }) => {
    hasClosedLayer.current = historyAction === 'POP' && closeTopLayer()
    if (hasClosedLayer.current) return true
    if (historyAction === 'POP' && isStepToFirstEntry(currentLocation)) window.history.back()
    const isLeft = (tabsName = '') =>
      currentLocation.pathname !== nextLocation.pathname ||
      openedFor(currentLocation) !== openedFor(nextLocation) ||
      tabIn(currentLocation, tabsName) !== tabIn(nextLocation, tabsName)
    return [...guards].some(({ isTyped, outlivesPage, tabsName }) => !outlivesPage && isLeft(tabsName) && isTyped())
  })
  useEffect(() => {
    if (hasClosedLayer.current) blocker.reset?.()
  }, [blocker])

  return (
    <LeaveDialog
      opened={blocker.state === 'blocked' && !hasClosedLayer.current}
      onClose={() => blocker.reset?.()}
      onConfirm={() => {
        blocker.proceed?.()
        // It closes as the page goes.
        return false
      }}
    />
  )
})
