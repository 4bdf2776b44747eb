import { Button } from '@mantine/core'
import { lazy } from 'client/platform/lazy'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { useMemo, useState } from 'react'
import styles from './EmailFrame.module.css'
import { SkeletonRows } from './SkeletonRows'

interface EmailFrameProps {
  /** The mail as it came. */
  html: string
  /** What the mail is about. */
  title: string
  /** A colleague has written it: nobody outside learns anything from its pictures. */
  isOurs?: boolean
}

const Frame = lazy(async () => {
  const [{ framedEmail }, font] = await Promise.all([
    import('./framedEmail'),
    // Without it a mail can be read all the same.
    import('./emailFont').then(({ fontStyles }) => fontStyles()).catch(() => ''),
  ])
  return {
    Frame: observer(({ html, title, isOurs = false }: EmailFrameProps) => {
      const [withPictures, setPictures] = useState(isOurs)
      const { page, hidesPictures } = useMemo(() => framedEmail(html, withPictures, font), [html, withPictures])
      return (
        <>
          {hidesPictures && (
            <p className={styles.pictures}>
              {t('emails.outsidePictures')}
              <Button variant="default" size="compact-sm" onClick={() => setPictures(true)}>
                {t('emails.showPictures')}
              </Button>
            </p>
          )}
          {/* Without any right but to open links: neither scripts, nor forms, nor what belongs to our own pages. */}
          <iframe
            className={styles.frame}
            title={title}
            sandbox="allow-popups allow-popups-to-escape-sandbox"
            srcDoc={page}
          />
        </>
      )
    }),
  }
}, 'Frame')

/** Shows a mail that somebody outside has written. */
export const EmailFrame = (props: EmailFrameProps) => <Frame {...props} waiting={<SkeletonRows />} />
