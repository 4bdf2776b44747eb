import { companyPages } from 'client/companies/pages'
import { contactPages } from 'client/contacts/pages'
import type { Pages } from 'client/platform/pages'
import { recordPages } from 'client/record/pages'
import { pageOf, routeAt } from './routes'

/** Every page that stands, by the name that routes give it. */
export const templates: Pages = { ...contactPages, ...companyPages, ...recordPages }

/** None where the page has not been built yet. */
const templateAt = (path: string) => {
  const row = routeAt.get(path)
  return row && templates[pageOf(row)]
}

/** Whether there is a page behind an address of the route table yet. */
export const stands = (path: string) => templateAt(path) !== undefined

/** Fetches a page that is about to be opened. */
export const loadPage = (path: string) => templateAt(path)?.load()
