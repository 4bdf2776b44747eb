/*
 * Picks the icon and the colour of a journal line from the kind of record and what happened to it.
 * The colour depends on the action alone. For the icon, actionIcons is asked first, then the entry
 * for the type in typeIcons, which is either one icon for whatever happened or a table by action.
 * `colours` must name each JournalAction, so the compiler points out a new one, while the icon
 * tables are partial and have fallbacks.
 */
import {
  type Icon,
  IconArrowBackUp,
  IconArrowDownLeft,
  IconArrowRight,
  IconBriefcase,
  IconBuilding,
  IconBuildingBank,
  IconCash,
  IconCashBanknote,
  IconEye,
  IconFileInvoice,
  IconFileText,
  IconFolder,
  IconListCheck,
  IconMail,
  IconMessage,
  IconMessage2,
  IconPackage,
  IconPencil,
  IconPlus,
  IconThumbDown,
  IconThumbUp,
  IconTrash,
  IconUser,
  IconUserPlus,
  IconUsers,
} from '@tabler/icons-react'
import type { JournalType } from 'model/activity/journal'
import type { JournalAction } from 'model/platform/codes'
import type { FeedColour } from './FeedLine'

// The icon tells the kind of record, its colour what happened to it.

const colours: Record<JournalAction, FeedColour> = {
  add: 'bg-success',
  change: 'bg-warning',
  edit: 'bg-warning',
  del: 'bg-danger',
  bulk_del: 'bg-danger',
  import: 'bg-info',
  export: 'bg-info',
  subscribe: 'bg-info',
  unsubscribe: 'bg-default',
  change_pipeline: 'bg-warning',
  change_stage: 'bg-warning',
  lead_comp: 'bg-primary',
  lead_fail: 'bg-danger',
  lead_status_back: 'bg-default',
  project_comp: 'bg-primary',
  project_fail: 'bg-danger',
  project_status_back: 'bg-default',
  done_task: 'bg-primary',
  undone_task: 'bg-default',
  deadline: 'bg-warning',
  missed_call: 'bg-warning',
  new_payment: 'bg-success',
  edit_offer: 'bg-warning',
  send: 'bg-success',
  bulk_send: 'bg-success',
}

/** Where what happened says more than the kind of record. */
const actionIcons: Partial<Record<JournalAction, Icon>> = {
  subscribe: IconEye,
  unsubscribe: IconEye,
  change_pipeline: IconArrowRight,
  change_stage: IconArrowRight,
  lead_comp: IconThumbUp,
  lead_fail: IconThumbDown,
  lead_status_back: IconArrowBackUp,
  project_comp: IconThumbUp,
  project_fail: IconThumbDown,
  project_status_back: IconArrowBackUp,
  new_payment: IconCash,
}

/** The company's own lists share these. */
const listIcons: Partial<Record<JournalAction, Icon>> = { add: IconPlus, edit: IconPencil, del: IconTrash }

/** All other kinds of record have the usual one. */
const typeIcons: Partial<Record<JournalType, Icon | Partial<Record<JournalAction, Icon>>>> = {
  main_company: IconBuildingBank,
  user: { add: IconUserPlus, edit: IconUser, del: IconUser },
  contact: { add: IconUser, edit: IconUser, del: IconUser, bulk_del: IconUsers, import: IconUsers, export: IconUsers },
  product: IconPackage,
  company: IconBuilding,
  lead: IconBriefcase,
  project: IconFolder,
  task: IconListCheck,
  note: IconMessage2,
  user_group: listIcons,
  user_category: listIcons,
  contact_source: listIcons,
  fail_reason: listIcons,
  email: IconMail,
  sms: IconMessage,
  line: listIcons,
  pipe: listIcons,
  expense: IconCashBanknote,
  income: IconArrowDownLeft,
  report: IconFileInvoice,
}

/**
 * Either may be missing. FeedLine then draws its badge without an icon, or in its default colour.
 */
export interface EntryLook {
  icon?: Icon
  colour?: FeedColour
}

/**
 * For example, a lead with `lead_comp` gets the thumb up of actionIcons on `bg-primary`, not the
 * briefcase. A contact with `bulk_del` is not in actionIcons, so its own table gives IconUsers on
 * `bg-danger`.
 */
export function entryLook(type: JournalType, action: JournalAction): EntryLook {
  // A type that is not in the table gets the usual icon here, so `ofType` is never undefined
  // below.
  const ofType = typeIcons[type] ?? IconFileText
  // A table is told from a single icon by its `add` key, so each table in typeIcons must have one;
  // without it the table itself would be returned as if it were a component. An action that a
  // table lacks gives no icon: a user with `import` has an empty `bg-info` badge.
  return { icon: actionIcons[action] ?? ('add' in ofType ? ofType[action] : (ofType as Icon)), colour: colours[action] }
}
