/*
 * Defines the records of branches, legal entities and suppliers, put together from shared contact
 * and bank blocks. The organisation methods take these schemas whole for adding and through
 * changesOf for editing, while the list rows pick fields from them, so a field renamed here has to
 * be followed there.
 */
import { CreatedAt, GroupId, Ids, longest, OptionalId, OwnId, optionalText, record, text } from 'model/platform/schema'
import { z } from 'zod'

/**
 * Branches and suppliers both hold this block, and neither marks the block itself as optional.
 */
export const ContactPerson = record({
  name: optionalText(),
  phone: optionalText(),
  email: optionalText(),
  note: optionalText({ max: longest.note }),
})

/**
 * Legal entities and suppliers share it, so a change here alters both records.
 */
const BankRequisite = record({
  name: optionalText(),
  voen: optionalText(),
  /** The settlement account. */
  settleAccount: optionalText(),
  /** The correspondent account. */
  rAccount: optionalText(),
  bankcode: optionalText(),
  swift: optionalText(),
})

/**
 * Its stores and its legal entity stand as ids under settings; BranchRow keeps only the active
 * flag of those settings and carries both as names beside it.
 */
export const BranchRecord = record({
  _id: OwnId,
  name: text(),
  code: optionalText(),
  phone: optionalText(),
  note: optionalText({ max: longest.note }),
  email: optionalText(),
  address: optionalText(),
  responsibleUser: OptionalId,
  groupId: GroupId,
  author: OptionalId,
  contactPerson: ContactPerson,
  settings: record({ legalEntity: OptionalId, stores: Ids.optional(), active: z.boolean().optional() }),
  createdAt: CreatedAt,
})
export type BranchRecord = z.infer<typeof BranchRecord>

/** A firm that the company trades as. */
export const LegalEntityRecord = record({
  _id: OwnId,
  companyName: text(),
  taxType: OptionalId,
  legalType: OptionalId,
  director: optionalText(),
  responsibleUser: OptionalId,
  groupId: GroupId,
  author: OptionalId,
  bankRequisite: BankRequisite,
  branch: Ids.optional(),
  createdAt: CreatedAt,
})
export type LegalEntityRecord = z.infer<typeof LegalEntityRecord>

/** Who the company buys from. */
export const SupplierRecord = record({
  _id: OwnId,
  name: text(),
  code: optionalText(),
  phone: optionalText(),
  email: optionalText(),
  address: optionalText(),
  responsibleUser: OptionalId,
  groupId: GroupId,
  author: OptionalId,
  contactPerson: ContactPerson,
  legalRequisite: record({
    name: optionalText(),
    address: optionalText(),
    noteAddress: optionalText(),
    type: OptionalId,
  }),
  bankRequisite: BankRequisite,
  createdAt: CreatedAt,
})
export type SupplierRecord = z.infer<typeof SupplierRecord>
