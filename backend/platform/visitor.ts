import type { Session } from 'live/server/LiveServer'
import type { Backend } from './backend'

/** What the back-end remembers of a connection whose person signed in. */
export interface Person {
  userId: string
  /** The hash of the token that this login can be resumed with. */
  token: string
}

/** Somebody at the other end of a connection, signed in or not: login and password recovery act for him. */
export class Visitor {
  /** Solving a captcha buys one login attempt. */
  solvedCaptcha = false

  constructor(
    readonly backend: Backend,
    readonly session: Session<Person>,
  ) {}
}
