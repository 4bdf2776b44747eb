import { connection } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import styles from './ConnectionLine.module.css'
import { CountingText } from './CountingText'

/** Nobody needs to know of a break of so many milliseconds. */
const shortBreak = 3000

interface ConnectionLineProps {
  /** It stands under the page, in place of over it: there are the ways on. */
  isUnderPage?: boolean
}

/** Says that the back-end cannot be reached, once it looks serious. */
export const ConnectionLine = observer(function ConnectionLine({ isUnderPage = false }: ConnectionLineProps) {
  const { isLost, status } = connection
  const [isSerious, setSerious] = useState(false)
  useEffect(() => {
    if (!isLost) return setSerious(false)
    const timer = setTimeout(setSerious, shortBreak, true)
    return () => clearTimeout(timer)
  }, [isLost])
  if (!isSerious || status === 'offline') return null
  const line = (
    <div className={`${styles.line} ${isUnderPage ? '' : styles.over}`} role="status">
      {status === 'connecting' ? t('textConnecting') : <Countdown />}
      <button type="button" onClick={connection.reconnect}>
        {t('linkText')}
      </button>
    </div>
  )
  // On a screen on the wall, only what it is filled with can be seen.
  const { fullscreenElement } = document
  return fullscreenElement ? createPortal(line, fullscreenElement) : line
})

const Countdown = observer(function Countdown() {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 1000)
    return () => clearInterval(timer)
  }, [])
  const seconds = Math.max(0, Math.round(((connection.retryTime ?? now) - now) / 1000))
  if (seconds === 0) return t('textConnecting')
  return <CountingText text={t('textDisconnect').replace('%delay%', `${seconds}`)} number={seconds} />
})
