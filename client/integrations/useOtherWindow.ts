import { showAlert } from 'client/platform/alerts'
import { t } from 'client/platform/texts'
import { useEffect, useRef, useState } from 'react'

const size = 'popup,width=520,height=680'

/**
 * A second window in which somebody allows something at another service. It closes with what has opened it, and whoever
 * closes it first reads that nothing was connected.
 */
export function useOtherWindow() {
  const [isOpen, setOpen] = useState(false)
  const other = useRef<Window | null>(null)

  useEffect(() => () => other.current?.close(), [])
  useEffect(() => {
    if (!isOpen) return
    const watch = setInterval(() => {
      if (!other.current?.closed) return
      setOpen(false)
      showAlert('warning', t('authorisation.givenUp'))
    }, 500)
    return () => clearInterval(watch)
  }, [isOpen])

  /** `ask` finds out the address. A browser opens a window at a click alone, so it is there before that. */
  async function open(ask: (show: (address: string) => void) => Promise<boolean>) {
    other.current = window.open('', 'authorisation', size)
    setOpen(true)
    // Where a browser allows no second window, it happens in this one.
    const isAnswered = await ask(address => (other.current ?? window).location.assign(address))
    if (isAnswered) return
    other.current?.close()
    setOpen(false)
  }

  return { isOpen, open }
}
