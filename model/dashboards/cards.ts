import { isHidden, type Rights } from 'model/accounts/rights'
import type { UserSettings } from 'model/accounts/users'
import { clockAt, momentOf, type Period } from 'model/platform/dates'
import { type FigureName, figures, type QuestionOf } from 'model/record/figures'
import { recordKinds } from 'model/record/recordKinds'
import { type FigureQuery, questionOf } from 'model/statistics/statistics'
import type { WidgetRecord } from './widgets'

/** What a card counts. */
type Counted<Of extends FigureName = FigureName> = QuestionOf<Of> & {
  /** It takes the place of the period that is chosen over the cards. */
  over?: 'thisYear' | 'allTime'
}

/** The cards that everybody has, in the order in which they stand at first; `feed` brings the figures of each. */
export const fixedCards = {
  wonLeadsWidget: { feed: 'won.leads.widget', of: 'deals', tab: 'successful' },
  incomeAmount: { feed: 'income.amount.for.dashboard.widget', of: 'incomes', tab: 'all' },
  lostLeadsWidget: { feed: 'lost.leads.widget', of: 'deals', tab: 'failed' },
  expenseAmount: { feed: 'expense.amount.for.dashboard.widget', of: 'expenses', tab: 'all' },
  salesTargetWidget: { feed: 'sales.target.leads.widget', of: 'deals', tab: 'successful', over: 'thisYear' },
  userSaleWidget: { feed: 'userSales.target.leads.widget', of: 'deals', tab: 'successful', group: 'by_users' },
  fromWebform: {
    feed: 'webform.leads.widget',
    of: 'deals',
    tab: 'latest',
    group: 'by_status',
    search: { webform: 'any' },
  },
  montlyWonLeadsWidget: { feed: 'montly.won.leads.widget', of: 'deals', tab: 'successful', over: 'thisYear' },
} as const satisfies Record<string, Counted & { feed: string }>

export type FixedCard = keyof typeof fixedCards
/** What those count that administrators make. */
type OwnFigure = 'deals' | 'projects'
type CardFigure = (typeof fixedCards)[FixedCard]['of'] | OwnFigure
export type CardQuestion = QuestionOf<CardFigure>

export const isFixedCard = (id: string): id is FixedCard => Object.hasOwn(fixedCards, id)

/**
 * The cards of a person, in his order. Nobody can take a fixed one away, so those that his order does not name are newer
 * than it.
 */
export const cardsOf = ({ dashboardSettings: own }: Pick<UserSettings, 'dashboardSettings'>): string[] => [
  ...new Set([...own.map(({ _id }) => _id), ...Object.keys(fixedCards)]),
]

/** The texts of a status, as widgets keep it, and what is counted then. */
const tabOf = { '': 'all', null: 'open', true: 'successful', false: 'failed' } as const

function countedBy({ analyticType, leadStatus, conditions, allInterval }: WidgetRecord): Counted<OwnFigure> {
  const of = analyticType === 'project' ? 'projects' : 'deals'
  const over = allInterval ? 'allTime' : undefined
  // A deal of the period counts for each stage that it has come to, wherever it stands now.
  if (analyticType === 'leadOffer') {
    const stages = { 'lineDates.line_id': conditions.map(({ line }) => line!) }
    return { of, tab: 'all', search: { ...stages, ...(leadStatus && { status: leadStatus }) }, over }
  }
  const group = analyticType === 'leadSource' ? 'by_source' : undefined
  return { of, tab: tabOf[leadStatus], search: { conditions }, group, over }
}

const countedOf = (card: FixedCard | WidgetRecord): Counted<CardFigure> =>
  typeof card === 'string' ? fixedCards[card] : countedBy(card)

export const hasOwnPeriod = (card: FixedCard | WidgetRecord): boolean => countedOf(card).over !== undefined

/**
 * The question that a card answers; the list behind it asks the same. Whoever may not see currencies has none in it, and so
 * no sums.
 */
export function questionOfCard(
  rights: Rights,
  card: FixedCard | WidgetRecord,
  { dateInterval, user, currency }: FigureQuery,
  now: number,
): CardQuestion {
  const { of, tab, group, search, over } = countedOf(card)
  const knowsCurrency = !isHidden(rights, recordKinds[figures[of].kind].module, 'currency')
  const asked = {
    dateInterval: over === 'thisYear' ? yearAt(now) : dateInterval,
    user,
    currency: knowsCurrency ? currency : undefined,
    status: tab,
    groupOption: group,
  }
  const question = questionOf(of, asked, search)
  return over === 'allTime' ? { ...question, period: undefined } : question
}

export function yearAt(now: number): Period {
  const day = clockAt(now)
  return { start: momentOf(day.startOf('year')), end: momentOf(day.endOf('year')) }
}
