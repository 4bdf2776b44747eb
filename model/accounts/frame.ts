import { FileRecord } from 'model/files/fileRecords'
import { UserWazzupSettings } from 'model/messaging/whatsappSettings'
import { publication } from 'model/platform/contract'
import { CurrencyRecord, LanguageRecord } from 'model/platform/reference'
import { Id, record } from 'model/platform/schema'
import { UserSipSettings } from 'model/telephony/sipSettings'
import { z } from 'zod'
import { TenantRow } from './tenant'
import { ColleagueRow } from './users'

/** A number beside a menu entry or tab. Its `_id` is the person's. */
export const CountRecord = record({ _id: Id, count: z.number() })
export type CountRecord = z.infer<typeof CountRecord>

/** What the frame around every page keeps at hand. */
export const framePublications = {
  languages: publication([], { languages: LanguageRecord }),
  currencies: publication([], { currencies: CurrencyRecord }),
  /** The company that the person works for, without its secrets. */
  thisUserCompany: publication([], { companies: TenantRow }),
  thisComaniesResponsibleUsers: publication([], { users: ColleagueRow }),
  /** The person's own picture. */
  profileImageNavigation: publication([], { profile_images: FileRecord }),
  userSipSettings: publication([], { userSipSettings: UserSipSettings }),
  /** Nothing for people without a channel of their own. */
  companyWazzupSettings: publication([z.boolean().optional()], { userWzSettings: UserWazzupSettings }),
  totalReceivedEmailsCount: publication([], { totalReceivedEmailsCount: CountRecord }),
  totalMissedCallbacks: publication([], { totalMissedCallbacks: CountRecord }),
}
