/*
 * Gives search forms their shared parts: tests of rights, options for choices, and ready groups of
 * controls. The tests take a module first and the person's rights later, when a form decides which
 * controls are there. The controls for linked deals form a chain and must keep their order,
 * because a changed form is rebuilt from first to last and each later one looks at the value kept
 * just before it.
 */
import { type Action, can, canSee, isTicked, type ModuleName, type Rights } from 'model/accounts/rights'
import { deletedPerson } from 'model/record/criterion'
import { choice, type Entry, type FilterValues, ownFields, record } from './controls'

/**
 * may('deals') tests the action 'show'; the rights are passed in when the control's needs is
 * called.
 */
export const may =
  (module: ModuleName, action: Action = 'show') =>
  (rights: Rights) =>
    can(rights, module, action)
const sees = (module: ModuleName, field: string) => (rights: Rights) => canSee(rights, module, field)
export const ticked = (module: ModuleName, field: string) => (rights: Rights) => isTicked(rights, module, field)

/** Is this what the other control holds? */
const has = (name: string, value: string) => (values: FilterValues) => values[name] === value

// Choices that several forms offer

const deleted: Entry = [deletedPerson, 'deleted_user']
/**
 * The first value of a prompt is what an untouched choice holds, so here 'none' goes into the
 * search, while group starts with ''.
 */
export const person = { from: 'people', prompt: ['none', 'contact.cavabdeh_sec'], entries: [deleted] } as const
export const author = { from: 'people', prompt: ['none', 'chooseCreator'] } as const
export const group = { from: 'groups', prompt: ['', 'company.kimgorebiler'] } as const
export const category = { prompt: ['', 'contact.kateqoria_sec'], entries: [['less', 'kategoriyasi_olmayan']] } as const
export const source = { from: 'source', prompt: ['none', 'contact.menbeyi_sec'] } as const
export const sourceOrNone = { ...source, entries: [['less', 'menbesi_olmayan']] } as const
export const reason = { from: 'failReason', prompt: ['none', 'profile.sebeb_sec'] } as const

/**
 * The values are strings, not booleans: 'false' brings out the reason for failure in linkedDeals.
 * If checkLead then changes from 'true' to 'false', the status is dropped, and the reason with it.
 */
const statuses: Entry[] = [
  ['null', 'lead.status_aciq'],
  ['true', 'lead.status_ugurlu'],
  ['false', 'lead.status_ugursuz'],
]
export const status = { prompt: ['none', 'lead.status_sec'], entries: statuses } as const

/** Whether a contact or company has deals, in which state, and why they failed. */
export const linkedDeals = (hasDeals: string, dealStatus: string, dealReason: string) => [
  choice('checkLead', hasDeals, 'search.uygun_sozlesme', {
    prompt: ['', 'search.uygun_sozlesme'],
    entries: [
      ['true', 'search.movcuddur'],
      ['false', 'search.movcudd_deil'],
    ],
    needs: may('deals'),
  }),
  choice('linkedDealStatus', dealStatus, 'leadStatus', {
    ...status,
    needs: sees('deals', 'status'),
    when: has('checkLead', 'true'),
  }),
  choice('failReason', dealReason, 'lead.ugursuzluq_sebebi', {
    ...reason,
    needs: sees('deals', 'fail_reason'),
    when: has('linkedDealStatus', 'false'),
    absent: { failReason: '' },
  }),
]

/** Whom calls and messages were with. */
export const customerControls = [
  record('contact', 'contact_name', 'menu.contact', { of: 'contact', needs: may('contacts') }),
  record('company', 'company_name', 'menu.company', { of: 'company', needs: may('companies') }),
]

/** The company's own fields. */
export const own = ownFields('customFields', 'customFields', 'search.param', { isOpen: true })
