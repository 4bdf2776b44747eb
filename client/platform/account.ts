import { CallError } from 'live/CallError'
import type { OwnUser } from 'model/accounts/users'
import { Users } from './collections'
import { call, connection } from './connection'
import { keptLogin, login, resumeLogin, signedOut } from './login'

/** The signed-in person's document, once it has arrived. */
export const currentUser = (): OwnUser | undefined =>
  login.userId ? (Users.get(login.userId) as OwnUser | undefined) : undefined

/** Whether that is an administrator, who may do everything. */
export const isRoot = () => currentUser()?.profile.isRoot

// The tabs of a browser share one login: whoever comes to one, or leaves it, does so in all.
window.addEventListener('storage', () => {
  if (login.userId && !keptLogin()) void signOut()
  else if (!login.userId && keptLogin()) void resumeLogin(connection).catch(() => {})
})

/** Signs this device out; the back-end forgets the token when it can be reached. */
export async function signOut() {
  try {
    await call('logout')
  } catch (error) {
    if (!(error instanceof CallError)) throw error
  }
  signedOut()
}
