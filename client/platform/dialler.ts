type Dial = (number: string) => void

/**
 * From now on every link to a number dials through the phone panel, wherever it stands; before that, and after the given
 * function was called, it is the device that dials.
 */
export function dialThrough(panel: Dial): () => void {
  function follow(event: MouseEvent) {
    const link = event.target instanceof Element && event.target.closest<HTMLAnchorElement>('a[href^="tel:"]')
    if (!link || event.defaultPrevented) return
    event.preventDefault()
    // As people have written it: what is dialled for it depends on the exchange.
    panel(link.dataset.phone ?? decodeURIComponent(link.pathname))
  }
  document.addEventListener('click', follow)
  return () => document.removeEventListener('click', follow)
}
