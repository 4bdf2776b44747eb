import type { ContactSync } from 'model/accounts/users'
import type { z } from 'zod'

export interface OutsideContact {
  /** What the service knows him by. */
  id: string
  name: string
  phones: string[]
  emails: string[]
}

/** A service that keeps somebody's contacts. Each has a file of its own beside this one. */
export interface ContactsService {
  contactsOf(account: z.infer<typeof ContactSync>): Promise<OutsideContact[]>
}
