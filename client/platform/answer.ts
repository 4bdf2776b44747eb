import { useEffect } from 'react'
import { connection } from './connection'

/**
 * Asks the back-end now, when one of `reasons` changes and after the connection was lost. Only the answer to the last
 * question counts; a refusal leaves the earlier one. Use it inside an `observer`.
 */
export function useAnswer<Answer>(
  ask: () => Promise<Answer>,
  take: (answer: Answer) => void,
  reasons: readonly unknown[],
) {
  const { connected } = connection
  useEffect(() => {
    if (!connected) return
    let isLatest = true
    ask().then(
      answer => isLatest && take(answer),
      () => undefined,
    )
    return () => {
      isLatest = false
    }
  }, [connected, ...reasons])
}
