import type { Backend } from './backend'
import { type LoginRecord, Logins } from './kinds'
import { hashToken } from './secrets'

type KeptLogin = LoginRecord['sessions'][number]

/** A browser that has been away for longer has to ask again. */
const keptUnused = 90 * 86_400_000

export const lastUse = ({ since, used = since }: KeptLogin) => used.getTime()
export const isExpired = (login: KeptLogin) => lastUse(login) < Date.now() - keptUnused

/**
 * Goes with each mail that has a link which opens an account. The links say the same, but some mail servers put others in
 * their place.
 */
export const linkMark = (token: string) => ({ 'X-Account-Link': hashToken(token) })

const marks = /X-Account-Link:\s+([\w-]{43})|(?:reset-password|verify-email)(?:\/|%2F|%252F)([\w-]{43})/gi
const mostMarks = 1_000

/** Whose accounts can be opened with what stands in this text. Marks that others have made up open none. */
export function accountsOpenedBy({ store }: Backend, text: string): string[] {
  const logins = store.table(Logins, '')
  const hashes = Array.from(text.matchAll(marks), ([, hash, token = '']) => ({ hash, token }))
    .slice(0, mostMarks)
    .map(({ hash, token }) => hash ?? hashToken(token))
  return [...new Set(hashes)]
    .flatMap(hash => [...logins.lookUp('reset.token', hash), ...logins.lookUp('verify.token', hash)])
    .map(({ _id }) => _id)
}
