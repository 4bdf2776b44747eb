import type { ElementEventPayloadMap } from '@atlaskit/pragmatic-drag-and-drop/element/adapter'
import { setCustomNativeDragPreview } from '@atlaskit/pragmatic-drag-and-drop/element/set-custom-native-drag-preview'
import styles from './liftedCopy.module.css'

/** Room for the shadow and the corners of the tilted card. */
const margin = 32

/** What the pointer carries: the card as it looks, lifted off the page. */
export function liftedCopy({ nativeSetDragImage, source, location }: ElementEventPayloadMap['onGenerateDragPreview']) {
  const card = source.element as HTMLElement
  const { left, top, width, height } = card.getBoundingClientRect()
  const { clientX, clientY } = location.current.input
  setCustomNativeDragPreview({
    nativeSetDragImage,
    getOffset: () => ({ x: clientX - left + margin, y: clientY - top + margin }),
    render({ container }) {
      const copy = card.cloneNode(true) as HTMLElement
      copy.className = `${card.className} ${styles.lifted}`
      copy.style.width = `${width}px`
      copy.style.height = `${height}px`
      container.style.padding = `${margin}px`
      container.append(copy)
    },
  })
}
