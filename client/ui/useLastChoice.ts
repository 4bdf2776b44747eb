import { useRef, useState } from 'react'

/**
 * For what is stored as soon as it is chosen: the last choice counts, also one that comes while another is on its way.
 * `stored` is what the data say.
 */
export function useLastChoice<Choice>(stored: Choice, store: (choice: Choice) => Promise<unknown>) {
  const wanted = useRef(stored)
  const running = useRef<Promise<void>>(undefined)
  const [busy, setBusy] = useState(false)

  async function storeAll() {
    setBusy(true)
    let sent: Choice
    try {
      do {
        sent = wanted.current
        await store(sent)
      } while (sent !== wanted.current)
    } finally {
      running.current = undefined
      setBusy(false)
    }
  }

  /** Ends once nothing is on its way any more. */
  async function choose(choice: Choice) {
    if (choice !== (running.current ? wanted.current : stored)) {
      wanted.current = choice
      running.current ??= storeAll()
    }
    await running.current
  }
  return { busy, choose }
}
