/*
 * Maps route names to pages, each given as a dynamic import and the name of the export to take
 * from it.
 */
import { type Pages, page } from 'client/platform/pages'

/**
 * One value for both App.Ecom routes, so the two share a single page.
 */
const ecommerce = page(() => import('./Ecommerce'), 'Ecommerce')

export const integrationPages = {
  'App.Ecom': ecommerce,
  'App.Ecom.Settings': ecommerce,
  apiSettings: page(() => import('./ApiSettings'), 'ApiSettings'),
  googleResponse: page(() => import('./GoogleResponse'), 'GoogleResponse'),
  webforms: page(() => import('./webForms/WebForms'), 'WebForms'),
  webFormAdd: page(() => import('./webForms/WebFormEditor'), 'WebFormAdd'),
  webFormEdit: page(() => import('./webForms/WebFormEditor'), 'WebFormEdit'),
  integrations: page(() => import('./Integrations'), 'Integrations'),
} satisfies Pages
