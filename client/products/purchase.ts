/*
 * Holds what is typed of a purchase and turns it into the values that are sent. The picked
 * merchant is cut down to its id, and a date for which dayOf gives nothing becomes the present
 * moment.
 */
import { login } from 'client/platform/login'
import type { PickedRecord } from 'client/record/fields/RecordPicker'
import { dateText, dayOf } from 'client/ui/dateText'

/** What somebody says of a purchase, as he types it. */
export interface TypedPurchase {
  category: string
  date: string
  description: string
  merchant: PickedRecord | null
  report: string[]
  responsibleUser: string
}

export const newPurchase = (): TypedPurchase => ({
  category: '',
  date: dateText(new Date()),
  description: '',
  merchant: null,
  report: [],
  responsibleUser: login.userId ?? '',
})

export const purchaseOf = ({ date, merchant, ...typed }: TypedPurchase, image: string | undefined) => ({
  ...typed,
  image,
  merchant: merchant?.id,
  date: dayOf(date) ?? new Date(),
})
