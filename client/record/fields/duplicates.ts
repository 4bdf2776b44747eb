import { call, useSubscription } from 'client/platform/connection'
import { CallError } from 'live/CallError'
import type { SimilarCompanyRow } from 'model/companies/companyMethods'
import type { SimilarContactRow } from 'model/contacts/contactMethods'
import { addressesLike } from 'model/platform/emailAddress'
import type { CustomerKind } from 'model/record/recordKinds'
import { useEffect, useState } from 'react'

export type Reach = 'phone' | 'email'

/** A record that may be the one being typed. */
export type SimilarRecord = SimilarContactRow | SimilarCompanyRow

const asked = {
  contact: {
    names: 'existContactName',
    records: 'subscribeExistContactName',
    phone: 'checkContactNumber',
    email: 'checkContactEmail',
  },
  company: {
    names: 'existCompanyName',
    records: 'subscribeExistCompanyName',
    phone: 'checkCompanyNumber',
    email: 'checkCompanyEmail',
  },
} as const

/** Records with a name like the typed one, from the third letter on; not the one that is being renamed. */
export function useNameHint(kind: CustomerKind, typed: string, exceptId?: string): SimilarRecord[] {
  const { docs } = useSubscription(typed.length > 2 && asked[kind].names, typed)
  return docs.filter(({ _id }) => _id !== exceptId)
}

interface Owners {
  ids: string[]
  /** Somebody has it whom the person does not see. */
  isOfHidden?: boolean
}
const nobody: Owners = { ids: [] }

/** Records with a number or an address that begins like the typed one, from the seventh character on. */
export function useValueHint(kind: CustomerKind, reach: Reach, typed: string) {
  const [{ ids, isOfHidden }, setOwners] = useState(nobody)
  const isLongEnough = (reach === 'phone' ? typed.trim() : typed).length > 6
  useEffect(() => {
    if (!isLongEnough) return setOwners(nobody)
    let isLatest = true
    findOwners(kind, reach, typed).then(owners => isLatest && setOwners(owners))
    return () => {
      isLatest = false
    }
  }, [kind, reach, typed, isLongEnough])

  const found: SimilarRecord[] = useSubscription(ids.length > 0 && asked[kind].records, ids).docs
  // Until the next answer is there. A company's number is wanted as it is typed, though others spell it otherwise.
  const isFree = kind === 'contact' && reach === 'phone'
  const isAddress = addressesLike(typed)
  const isMeant = ({ phones = [], emails = [] }: SimilarRecord) =>
    reach === 'phone'
      ? phones.some(({ number }) => number.startsWith(typed))
      : emails.some(({ value }) => isAddress(value))
  return { items: isFree || found.some(isMeant) ? found : [], isOfHidden }
}

/** A hint that cannot be had is no hint: nothing else depends on it. */
async function findOwners(kind: CustomerKind, reach: Reach, typed: string): Promise<Owners> {
  try {
    const owners = await call(asked[kind][reach], typed)
    const ids = owners.map(owner => (typeof owner === 'string' ? owner : owner._id))
    return { ids, isOfHidden: ids.length === 0 && (await call('isOfHiddenCustomer', typed)) }
  } catch (error) {
    if (error instanceof CallError) return nobody
    throw error
  }
}
