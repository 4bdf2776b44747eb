import { Button } from '@mantine/core'
import { observer } from 'mobx-react-lite'
import { Component, type ReactNode, useEffect, useRef } from 'react'
import { showAlert } from './alerts'
import styles from './PartBoundary.module.css'
import { t } from './texts'

/** What a dialog gets from whoever opens it. */
interface Opened {
  opened?: boolean
  onClose?(): void
}

interface Retried {
  onRetry(): void
}

/** Keeps what stands around a part that could not be fetched or broke, and what is typed there. */
export class PartBoundary extends Component<Opened & { children: ReactNode }, { hasFailed: boolean }> {
  state = { hasFailed: false }
  static getDerivedStateFromError = () => ({ hasFailed: true })
  render() {
    const { opened = true, onClose, children } = this.props
    const retry = () => this.setState({ hasFailed: false })
    if (!this.state.hasFailed) return children
    return onClose ? <DialogFailed opened={opened} onClose={onClose} onRetry={retry} /> : <PartFailed onRetry={retry} />
  }
}

const PartFailed = observer(({ onRetry }: Retried) => (
  <div role="alert" className={styles.failed}>
    <p>{t('partFailed')}</p>
    <Button variant="default" onClick={onRetry}>
      {t('tryAgain')}
    </Button>
  </div>
))

/** Whoever waits for it is told, and tries again by opening it again. */
function DialogFailed({ opened, onClose, onRetry }: Required<Opened> & Retried) {
  const isWaitedFor = useRef(opened)
  useEffect(() => {
    if (opened && !isWaitedFor.current) return onRetry()
    isWaitedFor.current = false
    if (!opened) return
    showAlert('danger', t('partFailed'))
    onClose()
  }, [opened])
  return null
}
