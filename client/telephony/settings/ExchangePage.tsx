/*
 * Decides which exchange settings a root user gets: the form of the stored exchange, the form of
 * the one named in the address, or buttons to choose from. What is stored wins over the address,
 * so another exchange can be set up only after the present one is deleted. The buttons save
 * nothing; they only put a provider into the address.
 */
import { Button } from '@mantine/core'
import { isRoot } from 'client/platform/account'
import { useSubscription } from 'client/platform/connection'
import { route } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { RootOnly } from 'client/record/settings/RootOnly'
import { Page } from 'client/ui/Page'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import type { SipProvider } from 'model/telephony/telephony'
import type { ComponentType } from 'react'
import { Link } from 'react-router'
import { AzerizoneForm } from './AzerizoneForm'
import type { ProviderFormProps } from './ExchangeForm'
import styles from './ExchangePage.module.css'
import { FreeswitchForm } from './FreeswitchForm'
import { YeastarForm } from './YeastarForm'

/**
 * A provider added to the type does not compile until it has a form here.
 */
const forms: Record<SipProvider, ComponentType<ProviderFormProps>> = {
  sip1: AzerizoneForm,
  sip2: FreeswitchForm,
  sip3: YeastarForm,
}

/**
 * The order of the buttons, and also the only keys accepted from the address.
 */
const offered = [
  ['sip2', 'FreeSwitch'],
  ['sip3', 'Yeastar'],
  ['sip1', 'Azerizone'],
] as const

/** Through which exchange the company calls. It has one at a time. */
export const ExchangePage = observer(function ExchangePage() {
  // A component of its own, so that the subscription starts for root users only.
  return isRoot() ? <Exchange /> : <RootOnly />
})

const Exchange = observer(function Exchange() {
  const { ready, docs } = useSubscription('thisUserCompanySipSettings')
  const [stored] = docs
  // The address can hold any text: 'sip2' is found, while 'sip9' or no provider at all gives
  // undefined and so the buttons.
  const wanted = offered.find(([key]) => key === route.query.get('provider'))?.[0]
  const provider = stored?.provider ?? wanted
  // Before the settings are ready, the address could open an empty form although an exchange is
  // stored.
  if (ready && provider) {
    // The key goes from 'sip1 false' to 'sip1 true' on the first save and back on deletion, so the
    // form is then mounted afresh and takes new start values.
    const Form = forms[provider]
    // What somebody types is not undone by whatever else changes in the company.
    return <Form key={`${provider} ${!!stored}`} stored={stored} />
  }
  return (
    <Page title={t(ready ? 'chooseProviderForActivatingCallService' : 'callService')}>
      {ready ? (
        <div className={styles.providers}>
          {offered.map(([key, name]) => (
            <Button key={key} component={Link} to={`/callSettings?provider=${key}`} variant="default" size="md">
              {name}
            </Button>
          ))}
        </div>
      ) : (
        <SkeletonRows count={6} />
      )}
    </Page>
  )
})
