import type { TableColumn } from 'model/accounts/users'

/** A column of a list as everybody gets it at first. */
export interface ColumnRow extends TableColumn {
  field: string
  /** Text key of the header, which is also the label in the column chooser. */
  title: string
  /** Without it the list could not be worked with, so nobody hides it. */
  isFixed?: boolean
}

export const selection: ColumnRow = { field: 'action', title: 'choose', width: 82, disable_drag: true }

export const newestFirst = { sortBy: 'createdAt', sortDirection: -1 } as const

/** There from the start, but shown only to those who want to see it. */
export const hidden = { hide: true }
