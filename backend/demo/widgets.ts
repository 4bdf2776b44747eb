/*
 * Sets up four dashboard widgets of the demo owner and the order of the cards on the dashboard.
 * Each widget filters by pipeline and, in some cases, by stage, so the ids in its conditions must
 * exist among the pipelines.
 */
import { fixedCards } from 'model/dashboards/cards'
import { WidgetRecord } from 'model/dashboards/widgets'
import type { z } from 'zod'
import { saved } from './chance'

/**
 * The leadStatus values are strings, 'null' and 'false', not the values themselves.
 */
const widgets: z.input<typeof WidgetRecord>[] = [
  {
    _id: 'offeredWidget',
    analyticType: 'leadOffer',
    name: 'Təklif göndərilənlər',
    subTitle: 'Satış',
    conditions: [{ pipe: 'sales', line: 'offerSent' }],
  },
  {
    _id: 'wholesaleWidget',
    analyticType: 'lead',
    name: 'Topdan, açıq',
    subTitle: 'Bütün dövrlər',
    leadStatus: 'null',
    allInterval: true,
    conditions: [{ pipe: 'wholesale' }],
  },
  {
    _id: 'fittingWidget',
    analyticType: 'project',
    name: 'Quraşdırma',
    subTitle: 'Layihələr',
    conditions: [{ pipe: 'fitting' }],
  },
  {
    _id: 'lostWidget',
    analyticType: 'lead',
    name: 'Müqavilədə itirilənlər',
    subTitle: 'Satış və topdan',
    leadStatus: 'false',
    conditions: [
      { pipe: 'sales', line: 'contract' },
      { pipe: 'wholesale', line: 'delivery' },
    ],
  },
]

/** The cards that the owner has put on his dashboard, below those that everybody has. */
export const ownWidgets = widgets.map(widget => ({ ...saved(WidgetRecord, widget), userId: 'demoUserdemo' }))
/**
 * Ranks start at 1 and run on across both groups. If there were six fixed cards, the first own
 * widget would get rank 7, and a new fixed card moves the own ones down.
 */
export const ownDashboard = [...Object.keys(fixedCards), ...ownWidgets.map(({ _id }) => _id)].map((_id, index) => ({
  _id,
  rank: index + 1,
}))
