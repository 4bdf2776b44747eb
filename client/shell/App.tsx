/*
 * Builds the browser router once, when the module loads, and renders it as the whole app. The
 * signed-out pages share one account layout and take their content from a record of ready
 * elements, while the signed-in rows share a single lazily loaded frame. Every row of both tables
 * travels along as the handle of its route, which is how code below the router can learn which row
 * was matched.
 */
import { lazyPage } from 'client/platform/lazy'
import { login } from 'client/platform/login'
import { followRouter, route } from 'client/platform/route'
import { AppNotFound } from 'client/ui/AppNotFound'
import { WindowLoading } from 'client/ui/Loading'
import { reaction } from 'mobx'
import { createBrowserRouter, RouterProvider } from 'react-router'
import { AccountsLayout } from './AccountsLayout'
import { ConnectionLine } from './ConnectionLine'
import { ForgotPassword } from './ForgotPassword'
import { loadFrame } from './frame'
import { Login } from './Login'
import { PageFailed } from './PageFailed'
import { ResetPassword } from './ResetPassword'
import { renew } from './renewal'
import { routes, signedOutRoutes } from './routes'
import { SignedInOnly, SignedOutOnly } from './triggers'
import { VerifyEmail } from './VerifyEmail'

const Layout = lazyPage(loadFrame, 'Layout')

/**
 * Keyed by the `main` of the rows in signedOutRoutes, so a new row there needs an entry here, or
 * its route has no element to draw. The reset page has no SignedOutOnly around it: it also opens
 * while somebody is signed in, and deals with that itself after saving.
 */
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

/**
 * React Router ranks paths by how specific they are, not by their order, so the '*' in the first
 * group does not swallow the paths of the groups after it.
 */
const router = createBrowserRouter([
  {
    element: <AccountsLayout />,
    errorElement: <PageFailed />,
    children: [
      ...signedOutRoutes.map(row => ({ path: row.path, handle: row, element: signedOutPages[row.main] })),
      { path: '*', element: <AppNotFound /> },
    ],
  },
  {
    element: (
      <SignedInOnly isPatient>
        <Layout
          waiting={
            <>
              <WindowLoading />
              <ConnectionLine />
            </>
          }
        />
      </SignedInOnly>
    ),
    errorElement: <PageFailed />,
    // The layout draws the page that the current row names.
    children: routes.map(row => ({ path: row.path, handle: row, element: null })),
  },
  {
    path: '/verify-email/:token',
    element: (
      <SignedInOnly>
        <VerifyEmail />
      </SignedInOnly>
    ),
  },
])
// Comes before the reaction below, which takes the path it finds as its starting value and calls
// renew only when that value changes.
followRouter(router)
// A tab that stays open over an update goes over to the new version on the way to another page.
reaction(() => route.path, renew)

// Whoever was signed in before will be so in a moment.
if (login.inProgress) void Layout.load()

export const App = () => <RouterProvider router={router} />
