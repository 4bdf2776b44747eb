import { useState } from 'react'
import styles from './Avatar.module.css'

export interface AvatarProps {
  /** The person's id: it picks the tint, so that a colleague keeps one colour. */
  id: string
  name: string
  /** Address of the picture. */
  picture?: string
  size?: 'small' | 'medium' | 'portrait' | 'large'
}

/** A person's picture, else the initials. The name stands beside it or in its tooltip. */
export function Avatar({ id, name, picture, size = 'small' }: AvatarProps) {
  const [missing, setMissing] = useState<string>()
  const hasPicture = picture !== undefined && picture !== missing
  return (
    <span className={`${styles.avatar} ${styles[size]}`} data-tint={tintOf(id)} title={name} aria-hidden>
      {hasPicture ? <img src={picture} alt="" loading="lazy" onError={() => setMissing(picture)} /> : initialsOf(name)}
    </span>
  )
}

function initialsOf(name: string) {
  const words = name.trim().split(/\s+/)
  const letters = words.length > 1 ? [words[0], words.at(-1)] : words
  return letters.map(word => [...(word ?? '')][0] ?? '').join('')
}

const tints = 6
const tintOf = (id: string) =>
  ([...id].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 9973, 7) % tints) + 1
