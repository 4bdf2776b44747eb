import type { Me } from 'backend/platform/me'

/** A service that takes messages to people. `gateway.ts` in the room of its channel chooses it by the company's account. */
export interface Gateway<Message, Account, Answer> {
  /**
   * Gives what the service answers. It throws when the service has refused the message: `TryLater` if only for now, and
   * `NoAnswer` if it may have taken it, as when `askOutside` fails.
   */
  send(message: Message, account: Account, me: Me): Promise<Answer>
}

/** The service takes no more at the moment. */
export class TryLater extends Error {}

/** The connection broke while the message was on its way. */
export class NoAnswer extends Error {}
