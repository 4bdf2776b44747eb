import type { TextKey } from 'client/platform/texts'
import type { PickedRecord } from 'client/record/RecordPicker'
import type { Document } from 'live/selector'
import type { DealLine, ProjectLine } from 'model/cardMethods'
import type { EmailEntry, PhoneEntry, SocialEntry } from 'model/contacts'
import type { CustomFieldDefinition, CustomFieldValues } from 'model/customFields'
import type { ReactNode } from 'react'

/** What the panels of a card have to know of its kind. */
export interface CardFacts {
  kind: 'contact' | 'company'
  methods: {
    rename: 'editContactName' | 'editCompanyName'
    remove: 'removeContact' | 'removeCompany'
    follow: 'followThisContact' | 'followThisCompany'
    unfollow: 'unFollowThisContact' | 'unFollowThisCompany'
    reach: 'editContactPhones' | 'editCompanyContact'
    info: 'editContactProfileOther' | 'editCompanyProfileOther'
    countDeals: 'getContactLeadCount' | 'getCompanyLeadCount'
  }
  publications: {
    definitions: 'contactSettings' | 'companySettings'
    categories: 'thisContactUserCategory' | 'thisCompaniesUserCategory'
    deals: 'connectedLeadsContact' | 'connectedLeadsCompany'
  }
  texts: Record<'emptyName' | 'deleteTitle' | 'deleteQuestion' | 'deleted' | 'noFollowers', TextKey>
  /** Styles, tests and outside scripts know the elements by these. */
  ids: Record<'deleteDialog' | 'confirmDelete' | 'saveReach' | 'group', string>
}

/** A record as its card needs it. Fields that the person may not see are missing. */
export interface CardRecord extends Document {
  phones?: PhoneEntry[]
  emails?: EmailEntry[]
  social?: SocialEntry[]
  web_site?: string
  groupId?: string
  tagIds?: string[]
  followers?: string[]
  customFields?: CustomFieldValues
}

/** What the publication of one record brings. */
export interface Opened<Doc extends CardRecord = CardRecord> {
  ready: boolean
  /** Missing when there is none, or none that this person may see. */
  record: Doc | undefined
  deals: DealLine[]
  projects: ProjectLine[]
  noteCount: number
}

export type OpenCard<From extends Opened = Opened> = From & {
  facts: CardFacts
  record: NonNullable<From['record']>
  name: string
  /** The company's own fields. */
  definitions: CustomFieldDefinition[]
}

/** The customers that a new deal begins with, as its form finds them in the state of the route. */
export interface DealCustomers {
  contact?: PickedRecord
  company?: PickedRecord
}

export interface CardTab {
  /** The id of its pane. */
  pane: string
  text: TextKey
  count?: number
  draw(): ReactNode
}

/** The card of one kind of record. */
export interface CardSpec<From extends Opened> {
  facts: CardFacts
  /** Reads the record, for as long as the card stands. */
  useRecord(id: string): From
  /** For the deal that its "New deal" begins. */
  customers(card: OpenCard<From>): DealCustomers
  /** Beside the tabs, from above. */
  panels(card: OpenCard<From>): ReactNode
  /** Those that the person may open. */
  tabs(card: OpenCard<From>): CardTab[]
}
