/*
 * Sends the token from the address to the server once the page is mounted and shows a loading
 * window meanwhile. Success leaves for the start page; a refusal turns the loading window into a
 * state screen. The call and the loading of the texts run side by side, and the refusal is drawn
 * only when both are through.
 */
import { showAlert } from 'client/platform/alerts'
import { call } from 'client/platform/connection'
import { go } from 'client/platform/route'
import { reasonOf } from 'client/platform/save'
import { lastLanguage, t } from 'client/platform/texts'
import { WindowLoading } from 'client/ui/Loading'
import type { CallError } from 'live/CallError'
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { useParams } from 'react-router'
import { StateScreen } from './accountStates'
import { useFirstLanguage } from './firstLanguage'
import { removeStartLoader } from './startLoader'

/** Where the link of the confirmation mail leads: a used or wrong one says so, any other goes on to the start page. */
export const VerifyEmail = observer(function VerifyEmail() {
  const { token = '' } = useParams()
  const [isRefused, setRefused] = useState(false)
  const isReadable = useFirstLanguage(lastLanguage() ?? 'az')
  // Depends on the token alone, so the redraw when the texts arrive does not send it again.
  useEffect(() => {
    call('verifyEmail', token).then(
      () => {
        go('/', { replace: true })
        showAlert('success', () => t('accounts.verification_email'))
      },
      (error: CallError) => {
        removeStartLoader()
        setRefused(true)
        showAlert('danger', () => (error.error === 403 ? t('accounts.resetPassword') : reasonOf(error)))
      },
    )
  }, [token])

  if (!isRefused || !isReadable) return <WindowLoading />
  return <StateScreen title="accounts.resetPassword" />
})
