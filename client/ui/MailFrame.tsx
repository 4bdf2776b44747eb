import { lazy } from 'client/platform/lazy'
import styles from './MailFrame.module.css'
import { SkeletonRows } from './SkeletonRows'

interface MailFrameProps {
  /** As it came. */
  html: string
  /** What the mail is about. */
  title: string
}

const Frame = lazy<MailFrameProps>(async () => {
  const { mailPage } = await import('./mailPage')
  return {
    default: ({ html, title }) => (
      // Without any right but to open links: neither scripts, nor forms, nor what belongs to our own pages.
      <iframe
        className={styles.frame}
        title={title}
        sandbox="allow-popups allow-popups-to-escape-sandbox"
        srcDoc={mailPage(html)}
      />
    ),
  }
})

/** Shows a mail that somebody outside has written. */
export const MailFrame = (props: MailFrameProps) => <Frame {...props} waiting={<SkeletonRows />} />
