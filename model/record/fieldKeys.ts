/** A record field that can be exported, and for some records imported. */
export interface FieldKey {
  /** The record's key: the column to export, or what a column of an imported file becomes. */
  field: string
  /** The text key of its label. */
  name: string
  importable?: boolean
  /** A list: several columns of the file may go into it. */
  multi?: boolean
  isDate?: boolean
  /** The text key of what else to know of it, such as what becomes of names that nobody has entered yet. */
  message?: string
}

export const exported = (field: string, name: string): FieldKey => ({ field, name })
export const imported = (field: string, name: string, message?: string): FieldKey => ({
  ...exported(field, name),
  importable: true,
  message,
})
export const importedList = (field: string, name: string, message?: string): FieldKey => ({
  ...imported(field, name, message),
  multi: true,
})
export const importedDate = (field: string, name: string): FieldKey => ({ ...imported(field, name), isDate: true })
