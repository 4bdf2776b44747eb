import { answers, feeds } from 'backend/platform/answers'
import type { Me } from 'backend/platform/me'
import { CallError } from 'live/CallError'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { filterMethods, filterPublications } from 'model/record/filterMethods'
import type { SavedFilter } from 'model/record/filters'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import { isAskable, isHiddenFrom } from './filterConditions'
import { Filters } from './kinds'
import { store } from './newRecords'

const kindOf = (type: SavedFilter['type']) =>
  (Object.keys(recordKinds) as RecordKind[]).find(kind => recordKinds[kind].filterType === type)!

/** A filter belongs to a list: whoever may not open that has no use for it. */
const needsList = (me: Me, type: SavedFilter['type']): Me => me.needs(recordKinds[kindOf(type)].module, 'show')

const conditionsOf = ({ allConditions, anyConditions }: SavedFilter) => [...allConditions, ...anyConditions]

/** Without the fields that are hidden from him, somebody would take a filter for outdated, and mend it for everybody. */
const mayUse = (me: Me, filter: SavedFilter) =>
  !conditionsOf(filter).some(condition => isHiddenFrom(me, kindOf(filter.type), condition))

/** Filters are shared tools: whoever has one in his menu may also change it and throw it away. */
function needsFilter(me: Me, id: string): Me {
  const filter = me.wants(Filters, id)
  if (!mayUse(me, filter)) throw new CallError(TolvanErrorReasons.noObjectFound)
  return needsList(me, filter.type)
}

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
      .filter(filter => mayUse(me, filter))
      .map(filter => ({
        ...filter,
        isOutdated: !conditionsOf(filter).every(condition => isAskable(me, kindOf(type), condition)),
      })),
  }),
})
