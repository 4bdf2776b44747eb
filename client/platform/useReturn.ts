import { useEffect } from 'react'
import { route } from './route'

/** What opens an account at an outside service. */
export interface Permission {
  code: string
  state: string
}

/**
 * An outside service sends people back to a page of ours, with its answer in the address: `take` gets that once, and nothing
 * where they have refused. Says whether somebody has come back so.
 */
export function useReturn(take: (permission: Permission | undefined) => unknown): boolean {
  const [code, state, refusal] = ['code', 'state', 'error'].map(name => route.query.get(name))
  const isBack = !!state && !!(code || refusal)
  useEffect(() => {
    if (isBack) void take(code ? { code, state } : undefined)
  }, [state])
  return isBack
}
