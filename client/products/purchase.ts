import { login } from 'client/platform/login'
import type { PickedRecord } from 'client/record/fields/RecordPicker'
import { dateText } from 'client/ui/dateText'
import { readDate } from 'model/platform/dates'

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

/** A date that no calendar has gives one that no record takes. */
export const purchaseOf = ({ date, merchant, ...typed }: TypedPurchase, image: string | undefined) => ({
  ...typed,
  image,
  merchant: merchant?.id,
  date: date.trim() ? (readDate(date.trim()) ?? new Date(Number.NaN)) : new Date(),
})
