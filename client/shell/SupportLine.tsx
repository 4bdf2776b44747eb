import { useAnswer } from 'client/platform/answer'
import { call } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import styles from './SupportLine.module.css'

/** Whom to call who cannot sign in, if anybody takes such calls. */
export const SupportLine = observer(function SupportLine() {
  const [phone, setPhone] = useState('')
  useAnswer(() => call('supportPhone'), setPhone, [])
  return (
    <p className={styles.line}>
      {phone && <a href={`tel:${phone.replace(/[^+\d]/g, '')}`}>{t('accounts.elaqe_nomresi', phone)}</a>}
    </p>
  )
})
