/*
 * Imports the search page on demand, by the name of its export.
 */
import { page } from 'client/platform/pages'

export const searchPages = { search: page(() => import('./SearchPage'), 'SearchPage') }
