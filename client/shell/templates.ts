/*
 * Merges the page tables of all areas into one and fetches a page's code ahead of its opening. A
 * path leads through `routeAt` to its row, through `templateOf` to a name, and by that name to the
 * entry whose `load` is called. Where two tables share a name, the one spread later wins. The
 * compiler insists on the pages in `RecordPage`; names written by hand in the routes are not
 * checked.
 */
import { activityPages } from 'client/activity/pages'
import { companyPages } from 'client/companies/pages'
import { contactPages } from 'client/contacts/pages'
import { dashboardPages } from 'client/dashboards/pages'
import { dealPages } from 'client/deals/pages'
import { financePages } from 'client/finance/pages'
import { integrationPages } from 'client/integrations/pages'
import { emailPages } from 'client/messaging/email/pages'
import { smsPages } from 'client/messaging/sms/pages'
import { whatsappPages } from 'client/messaging/whatsapp/pages'
import { organisationPages } from 'client/organisation/pages'
import { peoplePages } from 'client/people/pages'
import type { Pages } from 'client/platform/pages'
import { productPages } from 'client/products/pages'
import { projectPages } from 'client/projects/pages'
import { salesSettingsPages } from 'client/salesSettings/pages'
import { searchPages } from 'client/search/pages'
import { statisticsPages } from 'client/statistics/pages'
import { taskPages } from 'client/tasks/pages'
import { telephonyPages } from 'client/telephony/pages'
import { type RecordPage, routeAt, templateOf } from './routes'

/** Every page that stands, by the name that routes give it. */
export const templates: Pages = {
  ...activityPages,
  ...integrationPages,
  ...companyPages,
  ...contactPages,
  ...dashboardPages,
  ...dealPages,
  ...financePages,
  ...emailPages,
  ...smsPages,
  ...whatsappPages,
  ...organisationPages,
  ...peoplePages,
  ...productPages,
  ...projectPages,
  ...salesSettingsPages,
  ...searchPages,
  ...statisticsPages,
  ...taskPages,
  ...telephonyPages,
} satisfies Record<RecordPage, unknown>

/** Fetches a page that is about to be opened. */
export function loadPage(path: string) {
  // `/stores` loads `stores`, not its gate `authStore`. An unknown path, or a name without a
  // template, gives undefined and fetches nothing.
  const row = routeAt.get(path)
  return row && templates[templateOf(row)]?.load()
}
