import { CallbackSettings } from 'model/accounts/tenant'
import { method, publication } from 'model/platform/contract'
import { endpointsAt } from 'model/platform/endpoints'
import { Id, list, record } from 'model/platform/schema'
import { z } from 'zod'

/** How long a visitor waits who wants to be called at once, in seconds. */
export const callNowTimers = [30, 60, 90] as const

/** Until the company has chosen others. */
export const widgetColours = { main: '#1494de', font: '#ffffff' }

export const isPageAddress = (text: string) => /^https?:\/\/./.test(text)

/** What an administrator saves. The widget keeps its id, and whoever answers is as available as he says himself. */
export const CallbackForm = CallbackSettings.omit({ widgetId: true }).extend({
  pageUrls: CallbackSettings.shape.pageUrls.min(1),
  assigned: list(record({ userId: Id })).min(1),
  schedule: CallbackSettings.shape.schedule.refine(days => Object.keys(days).length > 0),
})

export const WidgetSettings = CallbackSettings.extend({ _id: Id })
export type WidgetSettings = z.infer<typeof WidgetSettings>

export const callbackSettingsMethods = {
  'save.callbackSettings': method([CallbackForm], z.literal(true)),
}

export const callbackSettingsPublications = {
  companyCallbackSettings: publication([], { callback_settings: WidgetSettings }),
}

/** What the company puts into its pages. */
export const installSnippet = (domain: string, widgetId: string) => `<script>
(function (document, window) {
  window.Tolvan_Pro_Callback_ID = ${JSON.stringify(widgetId)};
  window.Tolvan_Pro_Callback_Language = "az";
  var script = document.createElement("script");
  script.async = true;
  script.src = ${JSON.stringify(endpointsAt(domain).CallbackService.InstallJS)};
  if (document.head) document.head.appendChild(script);
})(document, window);
</script>`
