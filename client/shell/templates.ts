import { companyPages } from 'client/companies/pages'
import { contactPages } from 'client/contacts/pages'
import type { Pages } from 'client/platform/pages'
import { recordPages } from 'client/record/pages'
import { templateAt } from './gates'

/** Every page that stands, by the name that routes give it. */
export const templates: Pages = { ...contactPages, ...companyPages, ...recordPages }

/** Whether there is a page behind an address of the route table yet. */
export const stands = (path: string) => templateAt(path) in templates

/** Fetches a page that is about to be opened. */
export const loadPage = (path: string) => templates[templateAt(path)]?.load()
