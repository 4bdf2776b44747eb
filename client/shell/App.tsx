import { lazy, Suspense } from 'react'
import { createBrowserRouter, RouterProvider } from 'react-router'
import { followRouter } from '../platform/route'
import { AppNotFound } from '../ui/AppNotFound'
import { AccountsLayout } from './AccountsLayout'
import { ForgotPassword } from './ForgotPassword'
import { Login } from './Login'
import { ResetPassword } from './ResetPassword'
import { routes, signedOutRoutes } from './routes'
import { RoutePage } from './Template'
import { SignedInOnly, SignedOutOnly } from './triggers'
import { VerifyEmail } from './VerifyEmail'

// What stands around the pages is of no use to somebody who has yet to sign in.
const Layout = lazy(async () => ({ default: (await import('./Layout')).Layout }))

const signedOutPages: Record<string, React.ReactNode> = {
  login: (
    <SignedOutOnly>
      <Login />
    </SignedOutOnly>
  ),
  forgotPassword: (
    <SignedOutOnly>
      <ForgotPassword />
    </SignedOutOnly>
  ),
  resetPassword: <ResetPassword />,
}

const router = createBrowserRouter([
  {
    element: <AccountsLayout />,
    children: [
      ...signedOutRoutes.map(row => ({ path: row.path, handle: row, element: signedOutPages[row.main] })),
      { path: '*', element: <AppNotFound /> },
    ],
  },
  {
    element: (
      <SignedInOnly>
        <Suspense>
          <Layout />
        </Suspense>
      </SignedInOnly>
    ),
    children: routes.map(row => ({ path: row.path, handle: row, element: <RoutePage regions={row} /> })),
  },
  {
    path: '/verify-email/:token',
    handle: { name: 'verify-email' },
    element: (
      <SignedInOnly>
        <VerifyEmail />
      </SignedInOnly>
    ),
  },
])
followRouter(router)

export const App = () => <RouterProvider router={router} />
