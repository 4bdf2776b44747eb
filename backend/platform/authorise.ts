import { CallError } from 'live/CallError'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import type { Authorisation, Authoriser } from './authoriser'
import { authoriserStandIn } from './authoriserStandIn'
import type { Me } from './me'
import { newToken } from './secrets'
import { newTicket, readTicket } from './tickets'

const authoriser: Authoriser = authoriserStandIn

const validFor = 10 * 60_000

interface State {
  userId: string
  purpose: string
  returnTo: string
  until: number
  /** Tells two requests of one moment apart. */
  number: string
}

/** States that have come back, until nobody could use them any more. */
const used = new Map<string, number>()

/**
 * The address of the page where the person allows it. He comes back to `returnTo`, a path of ours, with `code` and
 * `state`, which `authorised` takes once, from him alone and for the same purpose alone: whoever opens a link that
 * somebody else has begun connects nothing.
 */
export function authorisationPage(me: Me, purpose: string, returnTo: string, account?: string): string {
  const { publicUrl } = me.backend
  const address = `${publicUrl}${returnTo}`
  const state: State = { userId: me.id, purpose, returnTo: address, until: Date.now() + validFor, number: newToken() }
  const ticket = newTicket(me.backend.vault, 'authorise', state)
  return authoriser.pageFor({ state: ticket, returnTo: address, account }, me.backend)
}

/** The keys to the account that he has come back from; a refusal in words where he has not begun it himself just now. */
export async function authorised(
  me: Me,
  purpose: string,
  { code, state }: { code: string; state: string },
): Promise<Authorisation> {
  const now = Date.now()
  for (const [number, until] of used) if (until < now) used.delete(number)
  const known = readTicket<State>(me.backend.vault, 'authorise', state)
  const isHis = known?.userId === me.id && known.purpose === purpose && known.until >= now && !used.has(known.number)
  if (!known || !isHis) throw new CallError(TolvanErrorReasons.authorisationExpired)
  used.set(known.number, known.until)
  try {
    return await authoriser.authorisationFor(code, known.returnTo, me.backend)
  } catch (error) {
    console.error(error)
    throw new CallError(TolvanErrorReasons.serviceNotReached)
  }
}
