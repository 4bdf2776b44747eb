import { useEffect } from 'react'

const product = 'Tolvan'

/** What the browser's tab says while a page is shown. */
export function useTabTitle(title: string | undefined) {
  useEffect(() => {
    if (title === undefined) return
    document.title = title ? `${title} · ${product}` : product
    return () => {
      document.title = product
    }
  }, [title])
}
