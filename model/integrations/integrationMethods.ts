/*
 * Joins the contracts of connections and web forms; were a key in both, the web form's would win.
 */
import { connectionMethods, connectionPublications } from './connectionMethods'
import { webFormMethods, webFormPublications } from './webFormMethods'

export const integrationMethods = {
  ...connectionMethods,
  ...webFormMethods,
}

export const integrationPublications = {
  ...connectionPublications,
  ...webFormPublications,
}
