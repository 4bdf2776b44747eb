/*
 * Draws a value as CODE128 bars, with the value written below, once the drawing library has been
 * loaded on demand; the figure is hidden when drawing throws.
 */
import { useEffect, useRef, useState } from 'react'
import styles from './ProductForm.module.css'

/** The stored barcode as a picture; nothing where it has letters that no barcode knows. */
export function Barcode({ value }: { value: string }) {
  const picture = useRef<SVGSVGElement>(null)
  const [isWrong, setWrong] = useState(false)
  useEffect(() => {
    let isStale = false
    void import('jsbarcode').then(({ default: draw }) => {
      if (isStale) return
      try {
        draw(picture.current, value, { format: 'CODE128', displayValue: false, height: 32, margin: 0 })
        setWrong(false)
      } catch {
        setWrong(true)
      }
    })
    return () => {
      // The library may arrive after the value has changed or the picture has gone; the old value
      // must not be drawn then.
      isStale = true
    }
  }, [value])
  return (
    <figure className={styles.barcode} hidden={isWrong}>
      <svg ref={picture} id="barcodeCanvas" role="img" aria-label={value} />
      <figcaption>{value}</figcaption>
    </figure>
  )
}
