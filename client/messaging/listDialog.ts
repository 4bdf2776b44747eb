import { isHidden } from 'client/platform/rights'
import type { ListSearch } from 'client/record/list/listSearch'
import { observable, runInAction } from 'mobx'
import { recordKinds } from 'model/record/recordKinds'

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

/** Whether the person may see any number or address of those in a list. A deal or a project has its customers'. */
export function seesReach({ kind }: ListSearch, field: 'phones' | 'emails'): boolean {
  const customers = kind === 'contact' || kind === 'company' ? [kind] : (['contact', 'company'] as const)
  return customers.some(customer => !isHidden(recordKinds[customer].module, field))
}
