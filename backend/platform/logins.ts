import type { LoginRecord } from './kinds'

type KeptLogin = LoginRecord['sessions'][number]

/** A browser that has been away for longer has to ask again. */
const keptUnused = 90 * 86_400_000

export const lastUse = ({ since, used = since }: KeptLogin) => used.getTime()
export const isExpired = (login: KeptLogin) => lastUse(login) < Date.now() - keptUnused
