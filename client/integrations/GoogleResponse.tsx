import { call } from 'client/platform/connection'
import { route } from 'client/platform/route'
import { reasonOf } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { Loading } from 'client/ui/Loading'
import { Notice } from 'client/ui/Notice'
import { CallError } from 'live/CallError'
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'

/** Where an outside service leads back to, in a window of its own: it tells how that ended. */
export const GoogleResponse = observer(function GoogleResponse() {
  const [result, setResult] = useState<{ isDone: boolean; text: string }>()
  useEffect(() => {
    void connect().then(setResult)
  }, [])
  if (!result) return <Loading />
  return <Notice className={result.isDone ? 'success' : 'danger'} title={result.text} way={<span />} />
})

async function connect() {
  const [type, code, state, error] = ['type', 'code', 'state', 'error'].map(name => route.query.get(name))
  if (error) return { isDone: false, text: t('authorisation.denied') }
  if (type !== 'contacts' || !code || !state) return { isDone: false, text: t('errorAuthentication') }
  try {
    await call('google.saveTokens', type, code, state)
    return { isDone: true, text: t('successfulAuthentication') }
  } catch (error) {
    if (!(error instanceof CallError)) throw error
    return { isDone: false, text: reasonOf(error) }
  }
}
