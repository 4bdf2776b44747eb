import { useEffect, useRef } from 'react'
import { connection } from './connection'

/**
 * Asks the back-end now, when one of `reasons` changes and after the connection was lost. An answer counts until a later
 * question has been answered; a refusal leaves the one before. Use it inside an `observer`.
 */
export function useAnswer<Answer>(
  ask: () => Promise<Answer>,
  take: (answer: Answer) => void,
  reasons: readonly unknown[],
) {
  const { connected } = connection
  const questions = useRef({ asked: 0, answered: 0 })
  useEffect(() => {
    if (!connected) return
    const { current } = questions
    const question = ++current.asked
    ask().then(
      answer => {
        if (question < current.answered) return
        current.answered = question
        take(answer)
      },
      () => undefined,
    )
  }, [connected, ...reasons])
}
