/*
 * Ties the methods and publications for API tokens and the Google contacts account to the
 * functions that carry them out.
 */
import { answers, feeds, slow } from 'backend/platform/answers'
import { channelMethods, channelPublications } from 'model/channels/channelMethods'
import { makeToken, removeToken, tokensOf } from './apiTokens'
import { askForContacts, connectContacts, disconnectContacts, shownAccount, synchronise } from './contactsAccount'

export const channelAnswers = answers(channelMethods, {
  generateApiToken: makeToken,
  removeApiToken: removeToken,

  'googleContact.getOathUrl': askForContacts,
  'google.saveTokens': slow((me, _type, code, state) => connectContacts(me, code, state)),
  'googleContact.importSync': slow(synchronise),
  'googleContact.removeTokens': disconnectContacts,
})

export const channelFeeds = feeds(channelPublications, {
  // Picks out the id and name, so that nothing else tokensOf returns reaches the reader.
  apiTokens: me => ({ apiTokens: tokensOf(me).map(({ _id, name }) => ({ _id, name })) }),
  userGoogleAPI: me => ({ googleAccount: shownAccount(me) }),
})
