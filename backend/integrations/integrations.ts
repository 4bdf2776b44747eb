/*
 * Ties the names that clients call or subscribe to with the functions that answer them, for
 * tokens, the contacts account and web forms. Calls are looked up in the first table and lists to
 * publish in the second, each beside its description from the model.
 */
import { answers, atMostOne, feeds, slow } from 'backend/platform/answers'
import { integrationMethods, integrationPublications } from 'model/integrations/integrationMethods'
import { makeToken, removeToken, tokensOf } from './apiTokens'
import { askForContacts, connectContacts, disconnectContacts, shownAccount, synchronise } from './contactsAccount'
import { WebForms } from './kinds'
import { addForm, countAnew, editForm, formRows, removeForm, switchForm } from './webForms'

export const integrationAnswers = answers(integrationMethods, {
  generateApiToken: makeToken,
  removeApiToken: removeToken,

  'googleContact.getOathUrl': askForContacts,
  'google.saveTokens': slow((me, _type, code, state) => connectContacts(me, code, state)),
  'googleContact.importSync': slow(synchronise),
  'googleContact.removeTokens': disconnectContacts,

  'add.webForm': addForm,
  'edit.webForm': editForm,
  'changeStatus.webForm': switchForm,
  resetWebFormStatistica: countAnew,
  'delete.webForm': removeForm,
})

export const integrationFeeds = feeds(integrationPublications, {
  // Picks the two fields by name, so that nothing else kept about a token goes out.
  apiTokens: me => ({ apiTokens: tokensOf(me).map(({ _id, name }) => ({ _id, name })) }),
  userGoogleAPI: me => ({ googleAccount: shownAccount(me) }),
  webForms: me => ({ webforms: formRows(me) }),
  // The right to see the settings is asked for before the form is looked up.
  thisForm: (me, id) => ({ this_form: atMostOne(me.needs('settings', 'show').get(WebForms, id)) }),
})
