import { login } from 'client/platform/login'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { Navigate, useLocation } from 'react-router'
import { ConnectionLine } from './ConnectionLine'
import { linkLanguage } from './firstLanguage'

interface SignedInOnlyProps {
  /** Drawn while a kept login is checked, too: it shows nothing before it knows the person, but can ask already. */
  isPatient?: boolean
  children: ReactNode
}

/** Sends people who are not signed in to the login page, before anything of the page is drawn. */
export const SignedInOnly = observer(function SignedInOnly({ isPatient = false, children }: SignedInOnlyProps) {
  const { pathname, search } = useLocation()
  if (login.userId || (login.inProgress && isPatient)) return children
  if (login.inProgress) return <ConnectionLine />
  // Only links from mails say which language their reader speaks, and they are worth coming back to.
  const language = !login.hasLeft && linkLanguage()
  if (language) return <Navigate to={`/login?language=${language}`} replace state={{ goOnTo: pathname + search }} />
  return <Navigate to="/login" replace />
})

/** Sends signed-in people from the login pages to their start page. */
export const SignedOutOnly = observer(function SignedOutOnly({ children }: { children: ReactNode }) {
  const { state } = useLocation()
  if (!login.userId) return children
  return (
    <>
      {children}
      <Navigate to={state?.goOnTo ?? '/dashboardV2'} replace />
    </>
  )
})
