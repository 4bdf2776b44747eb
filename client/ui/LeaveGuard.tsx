import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { useEffect, useRef } from 'react'
import { useBlocker } from 'react-router'
import { ConfirmDialog } from './ConfirmDialog'
import { expectUndoing, hasOpenLayer } from './useStepBack'

interface LeaveGuardProps {
  /** Whether leaving the page would lose something. */
  isTyped(): boolean
}

/**
 * Keeps a page with a long form from being left by mistake. A step back closes what floats over the page and no more,
 * which is what people on phones mean by it; else it asks before typed text is lost. One a page.
 */
export const LeaveGuard = observer(function LeaveGuard({ isTyped }: LeaveGuardProps) {
  const closesLayer = useRef(false)
  const blocker = useBlocker(({ currentLocation, nextLocation, historyAction }) => {
    const isStep = historyAction === 'POP'
    closesLayer.current = isStep && hasOpenLayer()
    const isRefused = closesLayer.current || (isTyped() && currentLocation.pathname !== nextLocation.pathname)
    if (isRefused && isStep) expectUndoing()
    return isRefused
  })
  const isBlocked = blocker.state === 'blocked'
  useEffect(() => {
    if (isBlocked && closesLayer.current) blocker.reset()
  }, [isBlocked])

  const latest = useRef(isTyped)
  latest.current = isTyped
  useEffect(() => {
    const ask = (event: BeforeUnloadEvent) => latest.current() && event.preventDefault()
    window.addEventListener('beforeunload', ask)
    return () => window.removeEventListener('beforeunload', ask)
  }, [])

  return (
    <ConfirmDialog
      opened={isBlocked && !closesLayer.current}
      onClose={() => blocker.reset?.()}
      title={t('leaveWithoutSaving')}
      confirm={t('leave')}
      dismiss={t('cancel')}
      onConfirm={() => {
        blocker.proceed?.()
        // It closes as the page goes.
        return false
      }}
    >
      {t('typedWillBeLost')}
    </ConfirmDialog>
  )
})
