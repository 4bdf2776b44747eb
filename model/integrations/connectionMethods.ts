import { ContactSync } from 'model/accounts/users'
import { done, method, publication } from 'model/platform/contract'
import { ChosenId, GroupId, Id, longest, record, text } from 'model/platform/schema'
import { z } from 'zod'

/** What an outside program signs in with, as far as it is told again: its name. */
const ApiToken = record({ _id: Id, name: z.string() })

/** The outside account whose contacts somebody copies; there is none until he allows it. */
export const ContactsAccount = ContactSync.pick({ account: true, defaultFields: true, syncResults: true }).extend({
  _id: Id,
})
export type ContactsAccount = z.infer<typeof ContactsAccount>

const Token = text({ max: longest.token })

export const connectionMethods = {
  /** Answers the token, which nobody gets to see again. */
  generateApiToken: method([z.string().max(50).regex(/\S/)], z.string()),
  removeApiToken: method([Id], done),

  'googleContact.getOathUrl': method([], z.string()),
  /** What comes back from the page of an outside service: its purpose, code and state, as they stand in the address. */
  'google.saveTokens': method([z.literal('contacts'), Token, Token], done),
  /** New contacts get this person and this group; answers whether anything was copied. */
  'googleContact.importSync': method([ChosenId, GroupId], z.boolean()),
  'googleContact.removeTokens': method([], done),
}

export const connectionPublications = {
  apiTokens: publication([], { apiTokens: ApiToken }),
  userGoogleAPI: publication([], { googleAccount: ContactsAccount }),
}
