/*
 * Lets root save and read the company's call-back settings. What the form sends replaces what is
 * stored, except for the widget's id and who is online, which are carried over from the stored
 * settings.
 */
import { answers, feeds } from 'backend/platform/answers'
import { Tenants } from 'backend/platform/kinds'
import { checkLinks } from 'backend/platform/links'
import { newId } from 'model/platform/ids'
import { callbackSettingsMethods, callbackSettingsPublications } from 'model/telephony/callbackSettings'

export const callbackSettingsAnswers = answers(callbackSettingsMethods, {
  'save.callbackSettings'(me, { assigned, ...settings }) {
    const { tenant } = me.needsRoot()
    const stored = tenant.callbackSettings
    // Whoever is newly assigned starts offline, and whoever stays keeps his state, whatever the
    // form sent.
    const isOnline = (id: string) => stored?.assigned.some(({ userId, online }) => userId === id && online) ?? false
    // `widgetId` comes after the spread, so a stored id survives each save; a new one is made only
    // when there is none.
    const callbackSettings = {
      ...settings,
      widgetId: stored?.widgetId ?? newId(),
      assigned: assigned.map(({ userId }) => ({ userId, online: isOnline(userId) })),
    }
    checkLinks(me, Tenants, { callbackSettings }, tenant)
    return me.change(Tenants, tenant._id, { callbackSettings })
  },
})

export const callbackSettingsFeeds = feeds(callbackSettingsPublications, {
  companyCallbackSettings(me) {
    const { _id, callbackSettings } = me.needsRoot().tenant
    return { callback_settings: callbackSettings ? [{ ...callbackSettings, _id }] : [] }
  },
})
