import { answers, feeds } from 'backend/platform/answers'
import { Filters } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { filterMethods, filterPublications } from 'model/record/filterMethods'
import type { SavedFilter } from 'model/record/filters'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import { store } from './newRecords'
import { isAskable } from './search'

const kindOf = (type: SavedFilter['type']) =>
  (Object.keys(recordKinds) as RecordKind[]).find(kind => recordKinds[kind].filterType === type)!

/** A filter belongs to a list: whoever may not open that has no use for it. */
const needsList = (me: Me, type: SavedFilter['type']): Me => me.needs(recordKinds[kindOf(type)].module, 'show')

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
  'all.filters': (me, type) => ({
    filters: needsList(me, type)
      .find(Filters, { type }, { sort: { name: 1 } })
      .map(filter => {
        const conditions = [...filter.allConditions, ...filter.anyConditions]
        return { ...filter, isOutdated: !conditions.every(condition => isAskable(me, kindOf(type), condition)) }
      }),
  }),
})
