import { done, method, publication } from 'model/platform/contract'
import { endpointsAt } from 'model/platform/endpoints'
import { dictionary, Id, list, longest, record, text, translations } from 'model/platform/schema'
import { z } from 'zod'

export const widgetPositions = [
  'call_bottom_left',
  'call_bottom_center',
  'call_bottom_right',
  'call_left_top',
  'call_left_center',
  'call_right_top',
  'call_right_center',
] as const

/** When visitors of the company's site can be called. */
export const workHours = [9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20].map(hour => `${hour}:00`.padStart(5, '0'))

const Colour = text({ pattern: /^#[\da-f]{6}$/i }).optional()

/** It stands in the pages of others: whatever they would draw or open is checked. */
export const CallbackSettings = record({
  widgetId: Id,
  pageUrls: list(text({ max: longest.link, pattern: /^https?:\/\/./ })),
  /** Who answers the requests; `online` while he takes them. */
  assigned: list(record({ userId: Id, online: z.boolean().optional() })),
  widgetHeader: translations({ max: 90 }).optional(),
  mainColor: Colour,
  fontColor: Colour,
  widgetPosition: z.enum(widgetPositions).optional(),
  /** Day 1 (Monday) to 7: its whole hours, "09:00" to "20:00". A free day has no key. */
  schedule: dictionary(list(z.enum(workHours))),
  active: z.boolean().optional(),
  /** Minutes before the wanted time. */
  remindTime: z.number().optional(),
  /** Seconds. */
  callNowTimer: z.number().optional(),
})
export type CallbackSettings = z.infer<typeof CallbackSettings>
export type Schedule = CallbackSettings['schedule']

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
  'save.callbackSettings': method([CallbackForm], done),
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
