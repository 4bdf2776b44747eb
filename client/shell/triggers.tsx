import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { Navigate, useLocation } from 'react-router'
import { login } from '../platform/login'

/** An address that is worth coming back to after the login, such as a link from a mail. */
const keptAddress = 'addressAfterLogin'

/** Sends people who are not signed in to the login page, before anything of the page is drawn. */
export const SignedInOnly = observer(function SignedInOnly({ children }: { children: ReactNode }) {
  const { pathname } = useLocation()
  if (login.inProgress) return null
  if (login.userId) return children
  if (pathname.startsWith('/verify-email/')) sessionStorage.setItem(keptAddress, pathname)
  return <Navigate to="/login" replace />
})

/** Sends signed-in people from the login pages to their start page. */
export const SignedOutOnly = observer(function SignedOutOnly({ children }: { children: ReactNode }) {
  if (login.inProgress) return null
  if (!login.userId) return children
  const kept = sessionStorage.getItem(keptAddress)
  sessionStorage.removeItem(keptAddress)
  return <Navigate to={kept ?? '/dashboardV2'} replace />
})
