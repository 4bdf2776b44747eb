/*
 * Shows a row of small pictures and, over the whole window, one of them in full size. The gallery
 * keeps only the `_id` of the open picture; the viewer looks it up in the same list at each render
 * and reports turning and closing through `onTurn`, which sets that id. Removing is left to the
 * caller, who passes a new list. If the open picture is no longer in it, the viewer closes.
 */
import { ActionIcon, Modal } from '@mantine/core'
import { IconChevronLeft, IconChevronRight, IconDownload, IconX } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { downloadLink, fileLink, type StoredFile } from 'client/platform/uploads'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useState } from 'react'
import styles from './PictureGallery.module.css'
import { useStepBack } from './useStepBack'

/**
 * The three fields that links, captions and keys here are made from, so a file just uploaded can
 * be shown like a stored one.
 */
export type Picture = Pick<StoredFile, '_id' | 'collection' | 'name'>

interface PictureGalleryProps {
  /**
   * Each `_id` may occur once: it is the key of the row, and the viewer finds the first match
   * only.
   */
  pictures: readonly Picture[]
  /** Draws a cross over each picture. */
  onRemove?(picture: Picture): void
  /** Nothing of it may be cut off, as of a logo. */
  isWhole?: boolean
  /** The id of that cross. */
  removeId?(picture: Picture): string | undefined
  /** Goes on in the row of pictures. */
  children?: ReactNode
}

/** Small pictures; each opens in its full size, from where one goes on to the others. */
export const PictureGallery = observer(function PictureGallery({
  pictures,
  onRemove,
  removeId,
  isWhole = false,
  children,
}: PictureGalleryProps) {
  // An id and not a position, so that it still means the same picture when the list grows or
  // shrinks meanwhile.
  const [open, setOpen] = useState<string>()
  // Without pictures the row still stands if it has children, so that whatever the caller put
  // there stays within reach.
  if (pictures.length === 0 && !children) return null
  return (
    <>
      <ul className={styles.pictures} data-whole={isWhole || undefined}>
        {pictures.map(picture => (
          <li key={picture._id}>
            <a
              href={fileLink(picture)}
              target="_blank"
              rel="noopener"
              title={picture.name}
              onClick={event => {
                // With a key held down it opens as any other link.
                if (event.ctrlKey || event.metaKey || event.shiftKey) return
                // Keeps the plain click from following the link into a new tab; the address stays
                // on the link for clicks with a key held down.
                event.preventDefault()
                setOpen(picture._id)
              }}
            >
              <img
                src={fileLink(picture, isWhole ? 'preview' : 'thumbnail100')}
                srcSet={`${fileLink(picture, 'preview')} 2x`}
                alt={picture.name}
                loading="lazy"
              />
            </a>
            {onRemove && (
              <ActionIcon
                id={removeId?.(picture)}
                className={styles.remove}
                data-id={picture._id}
                variant="default"
                size="24px"
                aria-label={`${t('delete')}: ${picture.name}`}
                onClick={() => onRemove(picture)}
              >
                <IconX size={14} />
              </ActionIcon>
            )}
          </li>
        ))}
        {children && <li>{children}</li>}
      </ul>
      <FullSize pictures={pictures} open={open} onTurn={setOpen} />
    </>
  )
})

interface FullSizeProps {
  pictures: readonly Picture[]
  /** Without one it is closed. */
  open: string | undefined
  /**
   * Takes the `_id` of the picture to show next, or undefined to close.
   */
  onTurn(picture: string | undefined): void
}

const FullSize = observer(function FullSize({ pictures, open, onTurn }: FullSizeProps) {
  // It is -1 when nothing is open or the open picture has left the list; `pictures[-1]` is
  // undefined, and that counts as closed below.
  const index = pictures.findIndex(({ _id }) => _id === open)
  const picture = pictures[index]
  // Goes round at both ends. Of three pictures, one step on from index 2 gives 3 % 3 = 0, the
  // first. One step back from index 0 gives -1 % 3 = -1, which `at` reads as the last; square
  // brackets would find nothing there. A single picture leads to itself.
  const turn = (steps: number) => onTurn(pictures.at((index + steps) % pictures.length)?._id)
  // A hook, so it runs at every render, open or closed, and is told which of the two it is. The
  // modal closes through the function it returns.
  const closeOnTop = useStepBack(picture !== undefined, () => onTurn(undefined))
  return (
    <Modal.Root
      opened={picture !== undefined}
      onClose={closeOnTop}
      fullScreen
      onKeyDown={({ key }) => {
        if (key === 'ArrowLeft') turn(-1)
        if (key === 'ArrowRight') turn(1)
      }}
    >
      <Modal.Overlay />
      <Modal.Content className={styles.full}>
        {picture && (
          <Modal.Body className={styles.body}>
            <div className={styles.head}>
              <Modal.Title className={styles.name}>{picture.name}</Modal.Title>
              {pictures.length > 1 && (
                <span className={styles.place}>
                  {index + 1} / {pictures.length}
                </span>
              )}
              <ActionIcon
                component="a"
                {...downloadLink(picture)}
                size={36}
                aria-label={t('statistics.download')}
                title={t('statistics.download')}
              >
                <IconDownload size={20} />
              </ActionIcon>
              <Modal.CloseButton size={36} iconSize={20} aria-label={t('close')} />
            </div>
            <Large key={picture._id} picture={picture} />
            {pictures.length > 1 && (
              <>
                <ActionIcon
                  className={styles.before}
                  size={44}
                  aria-label={t('previousPicture')}
                  onClick={() => turn(-1)}
                >
                  <IconChevronLeft size="24px" />
                </ActionIcon>
                <ActionIcon className={styles.after} size={44} aria-label={t('nextPicture')} onClick={() => turn(1)}>
                  <IconChevronRight size="24px" />
                </ActionIcon>
              </>
            )}
          </Modal.Body>
        )}
      </Modal.Content>
    </Modal.Root>
  )
})

/** The small copy is there at once; it stands in until the large picture has arrived. */
function Large({ picture }: { picture: Picture }) {
  // Starts anew for each picture, because the viewer gives this component the `_id` as its key.
  // Without that key it would stay true after the first picture, and the next would have no small
  // copy behind it while it loads.
  const [hasArrived, setArrived] = useState(false)
  return (
    <img
      className={styles.large}
      src={fileLink(picture)}
      alt={picture.name}
      style={hasArrived ? undefined : { backgroundImage: `url("${fileLink(picture, 'preview')}")` }}
      onLoad={() => setArrived(true)}
    />
  )
}
