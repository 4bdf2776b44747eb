import type { Backend } from './backend'

/** What lets us into somebody's account at an outside service. */
export interface Authorisation {
  account: string
  accessToken: string
  refreshToken: string
  expiryDate?: Date
}

/** An outside service where people allow us to use their account. Each has a file of its own beside this one. */
export interface Authoriser {
  /** Its page, which leads back to `returnTo` with the state, and with a code or an error. */
  pageFor(request: AuthoriserRequest, backend: Backend): string
  authorisationFor(code: string, returnTo: string, backend: Backend): Promise<Authorisation>
}

export interface AuthoriserRequest {
  state: string
  returnTo: string
  /** The account that is meant, where it is known. */
  account?: string
}
