import { answers, feeds } from 'backend/platform/answers'
import { Filters } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { filterMethods, filterPublications } from 'model/record/filterMethods'
import type { SavedFilter } from 'model/record/filters'
import { recordKinds } from 'model/record/recordKinds'
import { store } from './newRecords'

/** A filter belongs to a list: whoever may not open that has no use for it. */
function needsList(me: Me, type: SavedFilter['type']): Me {
  const { module } = Object.values(recordKinds).find(({ filterType }) => filterType === type)!
  return me.needs(module, 'show')
}

/** Filters are shared tools: whoever has one in his menu may also change it and throw it away. */
const needsFilter = (me: Me, id: string) => needsList(me, me.wants(Filters, id).type)

export const filterAnswers = answers(filterMethods, {
  'add.filter'(me, form): true {
    store(needsList(me, form.type), Filters, { ...form, responsibleUser: me.id })
    return true
  },
  'edit.filter': (me, id, form) => needsList(needsFilter(me, id), form.type).change(Filters, id, form),
  'delete.filter': (me, id) => needsFilter(me, id).remove(Filters, id),
})

export const filterFeeds = feeds(filterPublications, {
  'all.filters': (me, type) => ({ filters: needsList(me, type).find(Filters, { type }, { sort: { name: 1 } }) }),
})
