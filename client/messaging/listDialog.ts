import { isHidden } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import type { ListSearch } from 'client/record/list/listSearch'
import { observable, runInAction } from 'mobx'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'

/** A dialog over a list. The button that opens it goes with the ticked rows, while the dialog stays. */
export function listDialog() {
  const shown = observable.box<ListSearch>(undefined, { deep: false })
  const set = (search?: ListSearch) => runInAction(() => shown.set(search))
  return {
    isOpenOver: (search: ListSearch) => shown.get() === search,
    openOver: (search: ListSearch) => set(search),
    close: () => set(),
  }
}

type Reach = 'phones' | 'emails'

/** Whose numbers or addresses the person may not see. A deal or a project has those of its customers. */
function hiddenFrom(kind: RecordKind | undefined, field: Reach) {
  const customers = kind === 'contact' || kind === 'company' ? [kind] : (['contact', 'company'] as const)
  const hidden = customers.filter(customer => isHidden(recordKinds[customer].module, field))
  return { any: hidden.length > 0, all: hidden.length === customers.length }
}

/** Whether the person may see any number or address of those in a list. */
export const seesReach = ({ kind }: ListSearch, field: Reach) => !hiddenFrom(kind, field).all

/** Why none of these records can be written to: they have no number or address, or the person may not see it. */
export function whyNobody(kind: RecordKind, field: Reach): string {
  const { any } = hiddenFrom(kind, field)
  if (field === 'phones') return t(any ? 'sms.noneSeen' : 'sms.noReceivers')
  return t(any ? 'emails.noneSeen' : 'emails.noReceivers')
}
