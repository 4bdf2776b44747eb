/*
 * Shows one card of the dashboard as a page of its own: its count in the title, its sum beside it,
 * and below them what was counted, as a table, a ring by category or a board. The month and the
 * view are read from the address, while choices made on the page go out through `filter.change`.
 * The question names the kind of records and the period, and the rights of the person decide which
 * views are offered. The count from the card's figures also becomes the total of the table, so
 * both rest on one answer.
 */
import { ActionIcon } from '@mantine/core'
import { IconArrowLeft } from '@tabler/icons-react'
import { Sums } from 'client/finance/Sums'
import { Widgets } from 'client/platform/collections'
import { useWidth } from 'client/platform/device'
import { numberText } from 'client/platform/numbers'
import { can, canSee, currentRights } from 'client/platform/rights'
import { language, t } from 'client/platform/texts'
import { type FigureView, ViewChoice } from 'client/record/figures/ViewChoice'
import { currencyName } from 'client/record/names'
import { pipelineChoices } from 'client/record/pipelines'
import { Page } from 'client/ui/Page'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { isHidden } from 'model/accounts/rights'
import { type CardQuestion, fixedCards, isFixedCard } from 'model/dashboards/cards'
import { clockAt, momentOf, type Period, showDate } from 'model/platform/dates'
import { figures } from 'model/record/figures'
import { isMoney, recordKinds, type StagedKind } from 'model/record/recordKinds'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { CardBoard, useCardBoard } from './CardBoard'
import { CategoryChart } from './CategoryChart'
import { faceOf } from './cards'
import styles from './Dashboard.module.css'
import { recordsBehind } from './records'
import { useCardFigures } from './useCardFigures'
import { type DashboardFilter, linkToCard } from './useDashboardFilter'

interface CardPageProps {
  id: string
  /**
   * Has to be the question of the same `id`, since the views, the period and the records are all
   * taken from it.
   */
  question: CardQuestion
  filter: DashboardFilter
  tools: ReactNode
}

/** What a card has counted, in place of all cards. */
export const CardPage = observer(function CardPage({ id, question, filter, tools }: CardPageProps) {
  const { address, query } = filter
  const { answer, error } = useCardFigures(id, query)
  const isPhone = useWidth() === 'narrow'
  // A card that is not fixed, or is fixed without an `over` entry, has no months, so a `month` in
  // the address is then ignored.
  const hasMonths = isFixedCard(id) && 'over' in fixedCards[id]
  // Months count from zero: "0" to "11" pass, while "12", "03" or a missing one give undefined and
  // the whole period stays. The result is text, so the first month, "0", still counts as true in
  // the checks below.
  const month = hasMonths ? /^(\d|1[01])$/.exec(address.get('month') ?? '')?.[0] : undefined
  const ofMonth = month && answer?.groups[0]
  // With month "2" this is `counts[2]` of the first group instead of the count of the whole
  // answer. Before an answer has come it is undefined, and the title shows no total.
  const count = ofMonth ? ofMonth.counts[Number(month)] : answer?.count
  const amount = ofMonth ? ofMonth.amounts[Number(month)] : answer?.amount
  // The records are narrowed to the same month as the figure, or the table would list more than
  // was counted. A card with months must therefore have a period.
  const period = month ? monthIn(question.period!, Number(month)) : question.period
  const { title, detail } = faceOf(id)!
  const name = [
    detail ? `${title} (${detail})` : title,
    ...(month ? [showDate(period!.start, 'MMMM', language.ofDates)] : []),
  ].join(', ')
  // An amount that is 0 or missing gives false, which React draws as nothing. The currency is read
  // only once there is an amount.
  const sums = !!amount && <Sums sums={{ [answer!.query.currency!]: amount }} />
  const views = viewsOf(id, question)
  // A view in the address that is not offered to this person falls back to the table.
  const view = views.find(view => view === address.get('view')) ?? 'table'
  const { of } = question
  // Set only while the board is shown, and so also the sign that there is one. The hook below is
  // called either way, because React needs the same hooks on every render.
  const kind = view === 'kanbanView' && (of === 'deals' || of === 'projects') ? figures[of].kind : undefined
  const shown = useCardBoard(id, kind, filter)
  const pipelines = kind ? pipelinesIn(id, kind) : []
  return (
    <Page
      form={view === 'kanbanView' ? 'board' : 'table'}
      title={
        <>
          {!isPhone && (
            <ActionIcon
              component={Link}
              to={linkToCard(undefined, address)}
              className={styles.back}
              title={t('dashboard.toCards')}
              aria-label={t('dashboard.toCards')}
            >
              <IconArrowLeft size={18} />
            </ActionIcon>
          )}
          {name}
        </>
      }
      tab={name}
      total={count === undefined || error ? '' : numberText(count)}
      actions={
        <>
          {!isPhone && sums}
          {views.length > 1 && (
            <ViewChoice offered={views} value={view} onChange={view => filter.change({ view, pipe: undefined })} />
          )}
          {pipelines.length > 1 && (
            <SelectField
              id="pipeChange"
              aria-label={t('lead.qif')}
              choices={pipelines}
              value={shown.pipeline?._id ?? ''}
              onChange={pipe => filter.change({ pipe })}
            />
          )}
        </>
      }
      tools={tools}
    >
      {isPhone && sums}
      {view === 'table' && recordsBehind[of]({ question: { ...question, period }, total: count })}
      {view === 'graph' && (of === 'incomes' || of === 'expenses') && (
        <CategoryChart of={of} title={title} filter={filter} />
      )}
      {kind && <CardBoard {...shown} kind={kind} currencyName={currencyName(filter.currency)} />}
    </Page>
  )
})

/** Money is told apart by category; what goes through stages is seen there, as far as the person may. */
function viewsOf(id: string, { of }: CardQuestion): FigureView[] {
  const { kind } = figures[of]
  const { module } = recordKinds[kind]
  // The ring splits money by category, so it would give away a field that is hidden from the
  // person.
  if (isMoney(kind)) return isHidden(currentRights(), module, 'category') ? ['table'] : ['table', 'graph']
  const hasStages = id === 'fromWebform' || !isFixedCard(id)
  // The right to the board is not enough: one hidden field among the three leaves the table alone.
  const seesStages = can(module, 'board') && ['pipe', 'line', 'status'].every(field => canSee(module, field))
  return hasStages && seesStages ? ['table', 'kanbanView'] : ['table']
}

/** Those where a card may have counted something. */
function pipelinesIn(id: string, kind: StagedKind) {
  // Undefined when no widget has this id, and then no pipeline is left out below.
  const named = Widgets.get(id)?.conditions.map(({ pipe }) => pipe)
  return pipelineChoices(kind).filter(({ value }) => !named || named.includes(value))
}

/**
 * Takes only the year from the start of the period: one that starts on 1 January, with month 1,
 * gives the whole of February of that year. The end of the period plays no part.
 */
function monthIn({ start }: Period, month: number): Period {
  const day = clockAt(start).month(month)
  return { start: momentOf(day.startOf('month')), end: momentOf(day.endOf('month')) }
}
