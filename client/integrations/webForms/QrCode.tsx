import { useEffect, useState } from 'react'

/** A text for the camera of a phone. What draws it is fetched with the first one. */
export function QrCode({ text, label }: { text: string; label: string }) {
  const [picture, setPicture] = useState<string>()
  useEffect(() => {
    let isWanted = true
    void import('qrcode')
      .then(codes => codes.toString(text, { type: 'svg', margin: 0 }))
      .then(svg => isWanted && setPicture(`data:image/svg+xml,${encodeURIComponent(svg)}`))
    return () => {
      isWanted = false
    }
  }, [text])
  return <img width={162} height={162} alt={label} src={picture} />
}
