import { Tooltip } from '@mantine/core'
import { useLayoutEffect, useRef, useState } from 'react'
import styles from './TagList.module.css'

interface TagListProps {
  tags: readonly { _id: string; name: string }[]
}

/** Tags on one line. Those that do not fit become "+2", which names them in a tooltip. */
export function TagList({ tags }: TagListProps) {
  const line = useRef<HTMLUListElement>(null)
  const [{ shown, end }, setFit] = useState({ shown: tags.length, end: 0 })
  const names = tags.map(tag => tag.name).join('\n')

  useLayoutEffect(() => {
    if (!line.current) return
    const element = line.current
    const measure = () => setFit(last => sameFit(last, fitOf(element)))
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    measure()
    return () => observer.disconnect()
  }, [names])

  const hidden = tags.slice(shown)
  return (
    <div className={styles.place}>
      <ul ref={line} className={styles.tags}>
        {tags.map((tag, place) => (
          <li key={tag._id} className={styles.tag} data-hidden={place >= shown || undefined}>
            {tag.name}
          </li>
        ))}
      </ul>
      {hidden.length > 0 && (
        <Tooltip label={hidden.map(tag => tag.name).join(', ')} multiline maw={400}>
          <span className={styles.more} style={{ insetInlineStart: end }} aria-hidden>
            +{hidden.length}
          </span>
        </Tooltip>
      )}
    </div>
  )
}

interface Fit {
  shown: number
  /** Where the last shown tag ends. */
  end: number
}

const roomForMore = 32

function fitOf(line: HTMLElement): Fit {
  const ends = Array.from(line.children, tag => (tag as HTMLElement).offsetLeft + (tag as HTMLElement).offsetWidth)
  if ((ends.at(-1) ?? 0) <= line.clientWidth) return { shown: ends.length, end: 0 }
  const shown = Math.max(1, ends.filter(end => end + roomForMore <= line.clientWidth).length)
  return { shown, end: ends[shown - 1] ?? 0 }
}

const sameFit = (last: Fit, next: Fit) => (last.shown === next.shown && last.end === next.end ? last : next)
