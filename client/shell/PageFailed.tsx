import { Button } from '@mantine/core'
import { IconRefresh } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { Notice } from 'client/ui/Notice'
import { observer } from 'mobx-react-lite'
import { Component, type ReactNode, useEffect } from 'react'
import { removeStartLoader } from './startLoader'

/** Stands in place of a page that could not be fetched, perhaps after an update, or that broke. */
export const PageFailed = observer(function PageFailed() {
  useEffect(removeStartLoader, [])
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
