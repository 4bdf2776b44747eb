import { Tooltip } from '@mantine/core'
import { useLayoutEffect, useRef, useState } from 'react'
import { Ellipsis } from './Ellipsis'
import { onResize } from './onResize'
import styles from './TagList.module.css'

interface TagListProps {
  tags: readonly { _id: string; name: string }[]
}

/** One of several things in a list. */
export const Tag = ({ name }: { name: string }) => (
  <li className={styles.tag}>
    <Ellipsis>{name}</Ellipsis>
  </li>
)

/** Tags on one line. Those that do not fit become "+2", which names them in a tooltip. */
export function TagList({ tags }: TagListProps) {
  const line = useRef<HTMLUListElement>(null)
  const [room, setRoom] = useState(tags.length)
  const names = tags.map(tag => tag.name).join('\n')

  useLayoutEffect(() => {
    const element = line.current
    if (!element?.firstElementChild) return
    const measure = () => setRoom(roomIn(element))
    // A tag changes its width when its letters arrive.
    const ends = [element, element.firstElementChild].map(each => onResize(each, measure))
    return () => {
      for (const end of ends) end()
    }
  }, [names])

  const hidden = tags.slice(room)
  return (
    <ul ref={line} className={styles.tags}>
      {tags.map((tag, index) => (
        <li key={tag._id} className={styles.tag} data-hidden={index >= room || undefined}>
          <Ellipsis>{tag.name}</Ellipsis>
        </li>
      ))}
      {hidden.length > 0 && (
        <Tooltip label={hidden.map(tag => tag.name).join(', ')}>
          <li className={styles.more} aria-hidden>
            +{hidden.length}
          </li>
        </Tooltip>
      )}
    </ul>
  )
}

const gap = 4
const widthOfMore = 28

/** How many tags fit; at least one, cut short. */
function roomIn(line: HTMLElement) {
  const widths = [...line.querySelectorAll<HTMLElement>(`.${styles.tag}`)].map(tag => tag.offsetWidth + gap)
  let end = -gap
  let room = 0
  for (const width of widths) {
    end += width
    if (end + gap + widthOfMore <= line.clientWidth) room++
  }
  return end <= line.clientWidth ? widths.length : Math.max(1, room)
}
