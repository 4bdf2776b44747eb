import type { Me } from 'backend/platform/me'

/** A service that takes messages to people. `gateway.ts` in the room of its channel chooses it by the company's account. */
export interface Gateway<Message, Account, Answer> {
  /**
   * Gives what the service answers. It throws a `CallError` when the service has refused the message, and `TryLater` if only
   * for now. After any other error, as after `NoAnswer`, the message may have arrived.
   */
  send(message: Message, account: Account, me: Me): Promise<Answer>
}
