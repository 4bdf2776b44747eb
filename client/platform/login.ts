import { CallError, lostConnection } from 'live/CallError'
import type { Connection } from 'live/client/Connection'
import { observable, runInAction } from 'mobx'

const keptUnder = 'loginToken'
export const keptLogin = () => localStorage.getItem(keptUnder)

/** Who is signed in on this device. `inProgress` until the kept login was accepted or refused. */
export const login = observable({
  userId: undefined as string | undefined,
  inProgress: keptLogin() !== null,
})

type LoginHook = () => void
const hooks: LoginHook[] = []

/** Runs after every login, a resumed one included. */
export function onLogin(hook: LoginHook) {
  hooks.push(hook)
}

export function signedIn({ userId, token }: { userId: string; token: string }) {
  localStorage.setItem(keptUnder, token)
  const isNew = login.userId !== userId
  runInAction(() => Object.assign(login, { userId, inProgress: false }))
  if (isNew) for (const hook of hooks) hook()
}

export function signedOut() {
  localStorage.removeItem(keptUnder)
  runInAction(() => Object.assign(login, { userId: undefined, inProgress: false }))
}

/** Signs in again with the kept token, before the connection carries anything else. */
export async function resumeLogin(connection: Connection) {
  const token = keptLogin()
  if (!token) return signedOut()
  try {
    signedIn((await connection.callAhead('resume', [token])) as { userId: string; token: string })
  } catch (error) {
    if (error instanceof CallError && error.error === lostConnection) throw error
    signedOut()
  }
}
