import type { Icon } from '@tabler/icons-react'
import type { TextKey } from 'client/platform/texts'
import type { PickedRecord } from 'client/record/fields/RecordPicker'
import type { Document } from 'live/selector'
import type { MethodTaking } from 'model/api'
import type { EmailEntry, PhoneEntry, SocialEntry } from 'model/contacts/contacts'
import type { DealLine } from 'model/deals/dealMethods'
import type { MessageCounts } from 'model/messaging/messagingMethods'
import type { ProjectLine } from 'model/projects/projectMethods'
import type { CustomFieldDefinition, CustomFieldValues } from 'model/record/customFields'
import type { OwnerKind } from 'model/record/recordKinds'
import type { ComponentType, ReactNode } from 'react'

/** All that the card of one kind of record has of its own. */
export interface CardSpec<From extends Opened> {
  facts: CardFacts
  /** Reads the record and the lists that it takes names from, for as long as the card stands. */
  useRecord(id: string): From
  /** The name of the record, for who may edit it with a way to change it. */
  title(card: OpenCard<From>): ReactNode
  /** How it stands, and how that changes: at the end of the head. */
  status?(card: OpenCard<From>): ReactNode
  /** Stands over the whole width, above the panels. */
  head?(card: OpenCard<From>): ReactNode
  /** Draws "New deal", which begins with them. */
  customers?(card: OpenCard<From>): DealCustomers
  /** They stand beside the tabs. */
  panels(card: OpenCard<From>): ReactNode
  /** Forms that add something to the record, as far as the person may. */
  actions(card: OpenCard<From>): CardTab[]
  /** What has gathered around it, as far as the person may see it. */
  tabs(card: OpenCard<From>): CardTab[]
}

/** What every card has, whatever its kind. */
interface CardFacts {
  kind: OwnerKind
  methods: Record<'remove' | 'follow' | 'unfollow', MethodTaking<[id: string]>>
  texts: Record<'deleteTitle' | 'deleteQuestion' | 'deleted' | 'noFollowers', TextKey>
  /** Styles, tests and outside scripts know the elements by these. */
  ids: Record<'deleteDialog' | 'confirmDelete', string>
  /** Says in the question what stays of the record, and how to undo that. */
  Remains?: ComponentType<{ ids: string[] }>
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
  noteCount: number
  openTaskCount: number
}

export type OpenCard<From extends Opened = Opened> = From & {
  facts: CardFacts
  record: NonNullable<From['record']>
  name: string
  /** How much has been written to it, each way. */
  messageCounts: Partial<MessageCounts>
  /** The company's own fields. */
  definitions: CustomFieldDefinition[]
}

/** Somebody who buys: a contact or a company. */
export interface OpenedCustomer<Doc extends CardRecord = CardRecord> extends Opened<Doc> {
  deals: DealLine[]
  projects: ProjectLine[]
}

/** The customers that a new deal begins with, as its form finds them in the state of the route. */
export interface DealCustomers {
  contact?: PickedRecord
  company?: PickedRecord
  /** The tax number of the company. */
  voen?: string
}

export interface CardTab {
  paneId: string
  tabId?: string
  text: TextKey
  icon?: Icon
  count?: number
  /** It counts what nobody has looked at yet. */
  isNew?: boolean
  draw(): ReactNode
}
