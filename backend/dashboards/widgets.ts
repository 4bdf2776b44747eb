import { answers } from 'backend/platform/answers'
import { worksHere } from 'backend/platform/caretakers'
import { Users } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { pipelineTables } from 'backend/platform/recordTables'
import { store } from 'backend/record/newRecords'
import { CallError } from 'live/CallError'
import { fullName } from 'model/accounts/userHelpers'
import { cardsOf, isFixedCard } from 'model/dashboards/cards'
import { dashboardMethods } from 'model/dashboards/dashboardMethods'
import type { WidgetRecord } from 'model/dashboards/widgets'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { inOrder } from 'model/record/inOrder'
import { Widgets } from './kinds'

/** One of his own, or a refusal that does not tell whether a colleague has it. */
export function ownWidget(me: Me, id: string): WidgetRecord {
  const widget = me.get(Widgets, id)
  if (widget?.userId !== me.id) throw new CallError(TolvanErrorReasons.noObjectFound)
  return widget
}

export const ownWidgets = (me: Me): WidgetRecord[] =>
  me.lookUp(Widgets, 'userId', me.id).map(({ userId: _, ...widget }) => widget)

/** Somebody may have deleted what is chosen in the form. */
function checkPlaces(me: Me, { analyticType, conditions }: WidgetRecord) {
  for (const { pipe, line } of conditions) {
    const pipeline = me.get(pipelineTables[analyticType === 'project' ? 'project' : 'deal'], pipe)
    if (!pipeline || (line && !pipeline.lines.some(({ _id }) => _id === line)))
      throw new CallError(TolvanErrorReasons.noObjectFound, 'conditions')
  }
}

/** The cards of somebody in their order, changed. */
function arrange(me: Me, userId: string, change: (ids: string[]) => string[]): true {
  const { settings } = me.wants(Users, userId)
  const dashboardSettings = change(cardsOf(settings)).map((_id, index) => ({ _id, rank: index + 1 }))
  return me.change(Users, userId, { settings: { ...settings, dashboardSettings } })
}

function removeWidget(me: Me, { _id, userId }: { _id: string; userId: string }): true {
  arrange(me, userId, ids => ids.filter(id => id !== _id))
  return me.remove(Widgets, _id)
}

/**
 * A pipeline or a stage that cards count is not deleted: their figures of days gone by would change, or be gone. Cards of
 * somebody who has left go with it, since he cannot change them.
 */
export function keepCounted(me: Me, part: 'pipe' | 'line', id: string) {
  const counting = me.lookUp(Widgets, `conditions.${part}`, id)
  const names = counting
    .filter(({ userId }) => worksHere(me, userId))
    .map(({ name, userId }) => `${name} (${fullName(me.wants(Users, userId))})`)
  if (names.length > 0) throw new CallError(TolvanErrorReasons.changesPast('settings.isCounted', names))
  for (const widget of counting) removeWidget(me, widget)
}

/** The moved card stands behind the one that it was put behind. All others stay where another browser has put them. */
function moved(ids: readonly string[], sent: readonly string[], id: string): string[] {
  const others = ids.filter(each => each !== id)
  const before = sent.slice(0, sent.indexOf(id)).findLast(each => others.includes(each))
  return others.toSpliced(before === undefined ? 0 : others.indexOf(before) + 1, 0, id)
}

export const dashboardAnswers = answers(dashboardMethods, {
  'add.widget'(me, widget) {
    checkPlaces(me.needsRoot(), widget)
    store(me, Widgets, { ...widget, userId: me.id })
    return arrange(me, me.id, ids => [...new Set([...ids, widget._id])])
  },
  'edit.widget'(me, id, widget) {
    ownWidget(me.needsRoot(), id)
    checkPlaces(me, widget)
    return me.change(Widgets, id, widget)
  },
  'delete.widget': (me, id) => removeWidget(me, { _id: ownWidget(me.needsRoot(), id)._id, userId: me.id }),
  'update.user.dashboardSettings'(me, items, movedId) {
    const sent = items.map(({ _id }) => _id)
    const isThere = (id: string) => isFixedCard(id) || me.get(Widgets, id)?.userId === me.id
    return arrange(me.needsRoot(), me.id, stored => {
      const ids = stored.filter(isThere)
      if (movedId && ids.includes(movedId)) return moved(ids, sent, movedId)
      return inOrder(
        ids.map(_id => ({ _id })),
        sent,
      ).map(({ _id }) => _id)
    })
  },
})
