/*
 * Draws a running call as a pill with the icon and colours of its state, the caller's name and a
 * clock that is fed with the time of the answer.
 */
import { UnstyledButton } from '@mantine/core'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import type { OwnCall } from 'model/telephony/phoneMethods'
import type { ReactNode } from 'react'
import styles from './CallPill.module.css'
import { callerName, stateLooks } from './callLook'
import { useClock } from './useClock'

interface CallPillProps {
  call: OwnCall
  onOpen(): void
  hangUp: ReactNode
}

/** The running call in the top bar, also with the panel closed. */
export const CallPill = observer(function CallPill({ call, onOpen, hangUp }: CallPillProps) {
  const time = useClock(call.answeredAt)
  const { icon: Icon, look } = stateLooks[call.state]
  // What is passed as hangUp stands beside the button and not inside it, so a click there does not
  // also call onOpen.
  return (
    <div className={`${styles.pill} ${styles[look]}`}>
      <UnstyledButton className={styles.about} title={t(call.state)} onClick={onOpen}>
        <Icon aria-hidden />
        <span className={styles.name}>{callerName(call)}</span>
        {time}
      </UnstyledButton>
      {hangUp}
    </div>
  )
})
