/*
 * Wraps the dynamic import of the search page's module.
 */
import { page } from 'client/platform/pages'

export const recordPages = { search: page(() => import('./search/SearchPage'), 'SearchPage') }
