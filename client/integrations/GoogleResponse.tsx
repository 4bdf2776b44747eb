/*
 * Ends the round trip to Google in the window that came back: useReturn hands over the permission,
 * connect turns it into a Result, and the page draws that as a notice. Until connect has answered
 * a return, the page shows that it is loading. A refusal and a CallError both reach the page as a
 * Result with a text of their own.
 */
import { Button } from '@mantine/core'
import { IconAlertCircle, IconCircleCheck } from '@tabler/icons-react'
import { call } from 'client/platform/connection'
import { route } from 'client/platform/route'
import { reasonOf } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { type Permission, useReturn } from 'client/platform/useReturn'
import { Loading } from 'client/ui/Loading'
import { Notice } from 'client/ui/Notice'
import { CallError } from 'live/CallError'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { Link } from 'react-router'

interface Result {
  isDone: boolean
  text: string
}

/** Where an outside service leads back to, in a window of its own: it tells how that ended. */
export const GoogleResponse = observer(function GoogleResponse() {
  const [result, setResult] = useState<Result>()
  const isBack = useReturn(async permission => setResult(await connect(permission)))
  if (isBack && !result) return <Loading />
  const { isDone, text } = result ?? failed()
  const picture = isDone ? (
    <IconCircleCheck size={40} color="var(--color-success)" aria-hidden />
  ) : (
    <IconAlertCircle size={40} color="var(--color-danger)" aria-hidden />
  )
  // A window without an opener cannot count on close(), so it gets a link to the list instead.
  const way = window.opener ? (
    <Button onClick={() => window.close()}>{t('close')}</Button>
  ) : (
    <Button component={Link} to="/integrations">
      {t('integrations')}
    </Button>
  )
  return <Notice className={isDone ? 'success' : 'danger'} picture={picture} title={text} way={way} />
})

const failed = (): Result => ({ isDone: false, text: t('errorAuthentication') })

async function connect(permission: Permission | undefined): Promise<Result> {
  if (!permission) {
    // The window that has asked says the same.
    window.close()
    // Still needed after close(): a browser may refuse to close a window that no script has
    // opened, and then this text is read.
    return { isDone: false, text: t('authorisation.denied') }
  }
  const type = route.query.get('type')
  if (type !== 'contacts') return failed()
  try {
    await call('google.saveTokens', type, permission.code, permission.state)
    return { isDone: true, text: t('successfulAuthentication') }
  } catch (error) {
    if (!(error instanceof CallError)) throw error
    return { isDone: false, text: reasonOf(error) }
  }
}
