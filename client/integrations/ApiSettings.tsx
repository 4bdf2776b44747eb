/*
 * Shows the entries page for apiTokens if isRoot holds, and otherwise the same view as for a page
 * that does not exist.
 */
import { isRoot } from 'client/platform/account'
import { EntriesPage } from 'client/record/entries/EntriesPage'
import { AppNotFound } from 'client/ui/AppNotFound'
import { observer } from 'mobx-react-lite'
import { apiTokens } from './apiTokens'

export const ApiSettings = observer(function ApiSettings() {
  return isRoot() ? <EntriesPage list={apiTokens} /> : <AppNotFound />
})
