import { Logins } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { hashToken, newToken } from 'backend/platform/secrets'
import { newId } from 'model/platform/ids'

/** Each administrator has his own; they end with his account. */
export const tokensOf = (me: Me) => me.needsRoot().get(Logins, me.id)?.apiTokens ?? []

/** Only its hash is kept: whoever loses the token makes another one. */
export function makeToken(me: Me, name: string): string {
  const token = newToken()
  me.change(Logins, me.id, { apiTokens: [...tokensOf(me), { _id: newId(), name, token: hashToken(token) }] })
  return token
}

export const removeToken = (me: Me, id: string): true =>
  me.change(Logins, me.id, { apiTokens: tokensOf(me).filter(({ _id }) => _id !== id) })
