import { companyPages } from '../companies/pages'
import { contactPages } from '../contacts/pages'
import { dashboardPages } from '../dashboards/pages'
import type { Pages } from '../platform/pages'
import { recordPages } from '../record/pages'

/** Every page that stands, by the name that routes give it. */
export const templates: Pages = { ...dashboardPages, ...contactPages, ...companyPages, ...recordPages }
