import { CallError } from 'live/CallError'
import { useEffect } from 'react'
import { currentUser } from '../platform/account'
import { showAlert } from '../platform/alerts'
import { call } from '../platform/connection'
import { go } from '../platform/route'
import { t } from '../platform/texts'
import { removeStartLoader } from './startLoader'

/** Where the link of the confirmation mail leads: nothing to see, only the outcome. */
export function VerifyEmail() {
  useEffect(() => {
    const token = window.location.pathname.split('/').at(-1) ?? ''
    removeStartLoader()
    call('verifyEmail', token).then(
      () => {
        go('/', { replace: true })
        showAlert('success', t('accounts.verification_email', { lng: currentUser()?.profile.language ?? 'en' }))
      },
      (error: unknown) =>
        showAlert('danger', (error instanceof CallError && error.reason) || t('accounts.sehfBasverdi')),
    )
  }, [])
  return null
}
