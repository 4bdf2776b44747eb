/*
 * Stores how a company's telephone exchange is reached, and shows it to root without the secrets.
 * Each form is turned into the one shape of `SipSettings`, and `store` does the rest for all
 * three: it fills in kept secrets, checks, ends calls that can no longer be followed, writes, and
 * starts the exchange anew. Deleting takes the same last steps with no settings left.
 */
import { answers, atMostOne, feeds } from 'backend/platform/answers'
import { Tenants, Users } from 'backend/platform/kinds'
import { CompanyMe, type Me } from 'backend/platform/me'
import { newToken } from 'backend/platform/secrets'
import { CallError } from 'live/CallError'
import { withKeptSecrets, withoutSecrets } from 'model/accounts/formSecrets'
import {
  type ExtensionRow,
  exchangeSettingsMethods,
  exchangeSettingsPublications,
} from 'model/telephony/exchangeSettings'
import type { SipSettings } from 'model/telephony/sipSettings'
import { isSimulated, startExchange } from './exchanges'
import { endCalls } from './runningCalls'

/** What a form has sent as the settings, with the stored secrets that still hold for them. */
function store(me: Me, sent: SipSettings, required: Record<string, (settings: SipSettings) => unknown>): true {
  // An empty secret field is filled from the stored settings where the secret still holds, so this
  // must come before the check for required ones.
  const { sipSettings } = withKeptSecrets(me.needsRoot().tenant, { sipSettings: sent })
  // The key in `required` is the field's name in the form, not in the settings, so that the error
  // points to what was typed. It is thrown before anything is changed.
  for (const [name, secret] of Object.entries(required)) if (!secret(sipSettings)) throw new CallError(name, 'required')
  // An extension may be stored without a person; only a person who is named has to be found.
  for (const { userId } of sipSettings.identities) if (userId) me.wants(Users, userId)
  // Compared before the change below, while `me.tenant` still holds the old settings. A call on
  // 101 goes on if the provider is the same and 101 is still listed; under another provider it
  // ends even if 101 is listed there too.
  const isSame = me.tenant.sipSettings?.provider === sipSettings.provider
  const isLeft = (extension: string) => isSame && sipSettings.identities.some(({ username }) => username === extension)
  // Nobody will tell of them any more.
  endCalls(new CompanyMe(me.backend, me.tenantId), extension => !isLeft(extension))
  me.change(Tenants, me.tenantId, { sipSettings })
  // It reads the settings from the tenant, so it has to follow the change.
  startExchange(me)
  return true
}

/**
 * The form's extension and password become `username` and `secret`, the names by which `store`
 * finds calls to keep and the softphone's passwords are checked. An empty person becomes
 * `undefined`.
 */
const identitiesOf = (rows: ExtensionRow[]): SipSettings['identities'] =>
  rows.map(({ extension, password, userId, ...row }) => ({
    ...row,
    username: extension,
    secret: password,
    userId: userId || undefined,
  }))

export const exchangeSettingsAnswers = answers(exchangeSettingsMethods, {
  // How Azerizone is asked for them is not known: these are examples, and its form says so.
  'get.sip.Extensions': me => {
    // Called for its check alone; the list itself is fixed.
    me.needsRoot()
    return ['101', '102', '103', '104', '105'].map(number => ({ number }))
  },

  'configure.azerizone.settings': (me, { privateKey, publicKey, mapping }) =>
    store(
      me,
      {
        provider: 'sip1',
        apiusername: publicKey,
        apisecret: privateKey,
        identities: identitiesOf(mapping),
        apiWebhookToken: me.tenant.sipSettings?.apiWebhookToken || newToken(),
      },
      { privateKey: ({ apisecret }) => apisecret },
    ),

  'configure.sip.settings': (me, { webRtcServer, host, port, apiSecret, mapping }) =>
    store(
      me,
      {
        provider: 'sip2',
        server: webRtcServer,
        apisecret: apiSecret,
        sipRegistrar: { host, port },
        identities: identitiesOf(mapping),
      },
      { password: ({ identities }) => identities.every(({ secret }) => secret) },
    ),

  'configure.yeastar.settings': (
    me,
    { yeastarHost, mapping, ftpDetails, databaseDetails, additionalParams, ...manager },
  ) =>
    store(
      me,
      {
        provider: 'sip3',
        server: yeastarHost,
        identities: identitiesOf(mapping),
        additionalParams,
        sipRegistrar: {
          host: yeastarHost,
          port: manager.asteriskPort,
          apiusername: manager.asteriskUsername,
          apisecret: manager.asteriskPassword,
        },
        ftpDetails,
        ftpExists: !!ftpDetails,
        databaseDetails,
      },
      { asteriskPassword: ({ sipRegistrar }) => sipRegistrar?.apisecret },
    ),

  'delete.sip.settings': (me): true => {
    // Every call ends, whatever its extension, while the settings are still there. `startExchange`
    // then finds none and clears the queues and the connection's state.
    endCalls(new CompanyMe(me.needsRoot().backend, me.tenantId), () => true)
    me.change(Tenants, me.tenantId, { sipSettings: undefined })
    startExchange(me)
    return true
  },
})

export const exchangeSettingsFeeds = feeds(exchangeSettingsPublications, {
  thisUserCompanySipSettings: me => {
    // The feed is for root only, as saving is. A company without settings gets an empty list.
    const { sipSettings } = me.needsRoot().tenant
    if (!sipSettings) return { sipSettings: [] }
    // The token is put back after the spread, because `withoutSecrets` may have blanked it.
    return {
      sipSettings: atMostOne({
        ...withoutSecrets({ sipSettings }).sipSettings,
        // Root copies the addresses that hold it.
        apiWebhookToken: sipSettings.apiWebhookToken,
        _id: me.tenantId,
        isSimulated: isSimulated(sipSettings),
      }),
    }
  },
})
