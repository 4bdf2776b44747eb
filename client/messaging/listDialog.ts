import type { ListSearch } from 'client/record/list/listSearch'
import { observable, runInAction } from 'mobx'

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
