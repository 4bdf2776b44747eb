import { CallError, lostConnection } from 'live/CallError'
import type { Connection } from 'live/client/Connection'
import { observable, runInAction } from 'mobx'

const keptUnder = 'loginToken'
export const keptLogin = () => localStorage.getItem(keptUnder)

/** Who is signed in on this device. `inProgress` until the kept login was accepted or refused. */
export const login = observable({
  userId: undefined as string | undefined,
  inProgress: keptLogin() !== null,
  /** Somebody was signed in since the page was opened. */
  hasLeft: false,
  /** What has ended his login, where he did not do it himself here. */
  endedBy: undefined as string | undefined,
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
  runInAction(() => Object.assign(login, { userId, inProgress: false, endedBy: undefined }))
  if (isNew) for (const hook of hooks) hook()
}

export function signedOut(endedBy = login.endedBy) {
  localStorage.removeItem(keptUnder)
  const hasLeft = login.hasLeft || login.userId !== undefined
  runInAction(() => Object.assign(login, { userId: undefined, inProgress: false, hasLeft, endedBy }))
}

/** Signs in again with the kept token, before the connection carries anything else. `endedBy`: what may have ended it. */
export async function resumeLogin(connection: Connection, endedBy?: string) {
  const token = keptLogin()
  if (!token) return signedOut(endedBy)
  try {
    signedIn((await connection.callAhead('resume', [token])) as { userId: string; token: string })
  } catch (error) {
    if (error instanceof CallError && error.error === lostConnection) throw error
    signedOut(endedBy)
  }
}
