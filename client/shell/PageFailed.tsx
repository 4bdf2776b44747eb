import { Button } from '@mantine/core'
import { IconRefresh } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { lookForNewVersion } from 'client/platform/version'
import { Notice } from 'client/ui/Notice'
import { observer } from 'mobx-react-lite'
import { Component, type ReactNode, useEffect } from 'react'
import { renew } from './renewal'
import { removeStartLoader } from './startLoader'

/** Stands in place of a page that could not be fetched, perhaps after an update, or that broke. */
export const PageFailed = observer(function PageFailed() {
  useEffect(() => {
    removeStartLoader()
    // Its code may have gone with an earlier version.
    void lookForNewVersion().then(renew)
  }, [])
  return (
    <Notice
      title={t('pageFailed')}
      about={t('pageFailedAbout')}
      way={
        <Button leftSection={<IconRefresh />} onClick={() => location.reload()}>
          {t('reload')}
        </Button>
      }
    />
  )
})

/** Keeps what stands around the page. Another address is tried afresh. */
export class PageBoundary extends Component<{ children: ReactNode }, { failedAt?: string }> {
  state: { failedAt?: string } = {}
  static getDerivedStateFromError = () => ({ failedAt: location.pathname })
  render() {
    return this.state.failedAt === location.pathname ? <PageFailed /> : this.props.children
  }
}
