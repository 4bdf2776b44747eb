/*
 * Turns the id of a dashboard card into a title and the component that draws it, for the fixed
 * cards and for those kept in Widgets. A caller gets both from faceOf and gives the component an
 * id, a query, a frame and a way to open records. Each card then finds its own figures with
 * useCardFigures. Single numbers go on through Figure to FigureCard, while charts go through
 * ChartCard, where Answered stands between the figures and the drawing. What depends on rights is
 * read while drawing.
 */
import { IconThumbDown, IconThumbUp } from '@tabler/icons-react'
import { Widgets } from 'client/platform/collections'
import { amountText, centsText, numberText } from 'client/platform/numbers'
import { currentRights } from 'client/platform/rights'
import { language, type TextKey, t } from 'client/platform/texts'
import { Answered, isBusy } from 'client/record/figures/Answered'
import { CardFrame, type CardFrameProps } from 'client/record/figures/CardFrame'
import { FigureCard } from 'client/record/figures/FigureCard'
import { FigureRing } from 'client/record/figures/FigureRing'
import { FigureShares } from 'client/record/figures/FigureShares'
import { type FigureAnswer, type FoundFigures, useFigures } from 'client/record/figures/useFigures'
import { currencyName } from 'client/record/names'
import { TimeChart } from 'client/ui/Chart'
import { observer } from 'mobx-react-lite'
import { type FixedCard, isFixedCard } from 'model/dashboards/cards'
import { hidesSum } from 'model/dashboards/widgets'
import { showDate } from 'model/platform/dates'
import { canAddUp } from 'model/record/figures'
import type { FigureQuery } from 'model/statistics/statistics'
import type { ComponentProps, ComponentType } from 'react'
import styles from './cards.module.css'
import { useCardFigures } from './useCardFigures'

/**
 * Title and detail are ready to show: the keys of a fixed card have gone through t by now, and a
 * widget's name is taken as it stands.
 */
interface Face {
  title: string
  detail?: string
  Card: ComponentType<CardProps>
}

/**
 * Every card gets the same props, whether it needs them or not: only the two month charts call
 * open, the others leave it alone.
 */
interface CardProps {
  id: string
  query: FigureQuery
  /** Leads to its records; those of one month where the card has months. */
  open(month?: number): void
  frame: CardFrameProps
}

/** How the cards look that everybody has. */
const faces: Record<FixedCard, { title: TextKey; detail?: TextKey; Card: Face['Card'] }> = {
  wonLeadsWidget: {
    title: 'contact.ugurla_bitmis',
    // The arrow only adds fixed props and reads no figures itself, so FixedFigure is the observer
    // and the arrow needs no wrapping.
    Card: card => (
      <FixedFigure
        {...card}
        caption="count/amount"
        hasCount
        isGood
        mark={<IconThumbUp size={18} className={styles.won} aria-hidden />}
      />
    ),
  },
  lostLeadsWidget: {
    title: 'contact.ugursuz_bitmis',
    Card: card => (
      <FixedFigure
        {...card}
        caption="count/amount"
        hasCount
        isGood={false}
        mark={<IconThumbDown size={18} className={styles.lost} aria-hidden />}
      />
    ),
  },
  incomeAmount: {
    title: 'dashboard.revenue',
    Card: card => <FixedFigure {...card} caption="total_income" isGood />,
  },
  expenseAmount: {
    title: 'report.expense',
    Card: card => <FixedFigure {...card} caption="total_expense" isGood={false} />,
  },
  salesTargetWidget: { title: 'sale_target', detail: 'for_monthly_statistics', Card: observer(Targets) },
  userSaleWidget: { title: 'menu.sale', detail: 'for_users_statistics', Card: observer(Parts) },
  fromWebform: { title: '_leads', detail: 'from_web_form', Card: observer(FromWebForms) },
  montlyWonLeadsWidget: { title: 'montlyLeadsStatistic', Card: observer(WonByMonth) },
}

/** How a card looks; nothing where it is gone. */
export function faceOf(id: string): Face | undefined {
  // Widgets are asked first, so a widget would win over a fixed card with the same id. An id that
  // is neither gives undefined, which the caller has to handle.
  const widget = Widgets.get(id)
  // Both components are made once for the module. Wrapping one in observer here would give React a
  // new type at each call, and the card would be mounted afresh each time.
  if (widget) return { title: widget.name, Card: widget.analyticType === 'leadSource' ? OwnParts : OwnFigure }
  if (!isFixedCard(id)) return undefined
  const { title, detail, Card } = faces[id]
  // A card without a detail keeps undefined, as t is called only for a key that is there.
  return { title: t(title), detail: detail && t(detail), Card }
}

interface FixedFigureProps extends CardProps, Pick<FigureProps, 'hasCount' | 'isGood' | 'mark'> {
  caption: TextKey
}

const FixedFigure = observer(function FixedFigure(props: FixedFigureProps) {
  const { id, query, frame, caption, hasCount, isGood, mark } = props
  // Until an answer has come its amount is undefined too, so the caption starts as the plain
  // count. An amount of 0 is defined and keeps the card's own caption.
  const found = useCardFigures(id, query)
  // Whoever may not see sums does not take their number for one.
  const text = t(found.answer?.amount === undefined ? 'statistics.count' : caption)
  // The order of props matters: a mark in the frame replaces the card's own, while caption,
  // hasCount and isGood come after the frame and win over it.
  return <Figure mark={mark} {...frame} found={found} caption={text} hasCount={hasCount} isGood={isGood} />
})

const OwnFigure = observer(function OwnFigure({ id, query, frame }: CardProps) {
  // The assertion rests on faceOf, which hands out this component only for an id that it found in
  // Widgets.
  const widget = Widgets.get(id)!
  const { leadStatus, subTitle = '' } = widget
  const found = useCardFigures(id, query)
  // Takes the sum out of a copy, so the answer that came from useCardFigures is left as it was.
  const answer = found.answer && hidesSum(widget) ? { ...found.answer, amount: undefined } : found.answer
  // The status is text, so it is compared with the word 'false'. A widget with any other status,
  // or with none, counts as good.
  return <Figure {...frame} found={{ ...found, answer }} caption={subTitle} hasCount isGood={leadStatus !== 'false'} />
})

interface FigureProps extends Omit<ComponentProps<typeof FigureCard>, 'figure' | 'currency'> {
  found: FoundFigures
}

const Figure = observer(function Figure({ found: { answer, isChanging, error }, ...card }: FigureProps) {
  // The currency comes from the query that the answer carries, not from the one asked now, so the
  // number and its unit belong together.
  const currency = currencyName(answer?.query.currency)
  return <FigureCard {...card} figure={answer} isChanging={isChanging} error={error} currency={currency} />
})

interface ChartCardProps extends ComponentProps<typeof Answered> {
  frame: CardFrameProps
  found: FoundFigures
}

/** A chart, or why there is none. */
const ChartCard = observer(function ChartCard({ frame, found, isNeeded, children }: ChartCardProps) {
  return (
    <CardFrame {...frame} isLarge isBusy={isBusy(found)}>
      <Answered found={found} isNeeded={isNeeded}>
        {children}
      </Answered>
    </CardFrame>
  )
})

/**
 * The labels, the total and the currency come from answer alone; each series brings only its
 * values, which must run over the same steps as the axis of answer.
 */
interface MonthsProps {
  answer: FigureAnswer
  series: { name: string; colour: string; of: FigureAnswer }[]
  title: string
  isBars?: boolean
  onPick(month: number): void
}

/** What each month of the year came to; the number of deals where sums are hidden. */
const Months = observer(function Months({ answer, series, title, isBars, onPick }: MonthsProps) {
  const { axis, amount, count, query } = answer
  // One decision for the total, the values and the way they are written, so that a number of deals
  // is never shown as money.
  const hasSums = !!canAddUp(currentRights(), 'deals')
  // Stands in for a series whose first group, or the list wanted from it, is missing. It has a
  // zero for each step: an axis of twelve months gives twelve zeros, as many values as labels.
  const none = axis.steps.map(() => 0)
  const total = hasSums ? `${amountText(amount)} ${currencyName(query.currency)}` : numberText(count)
  return (
    <div className={styles.plot}>
      <TimeChart
        label={`${title}: ${total}`}
        labels={axis.steps.map(step => showDate(step, 'MMM', language.ofDates))}
        series={series.map(({ name, colour, of }) => ({
          name,
          colour,
          values: (hasSums ? of.groups[0]?.amounts : of.groups[0]?.counts) ?? none,
        }))}
        amountText={hasSums ? amountText : numberText}
        isBars={isBars}
        onPick={onPick}
      />
    </div>
  )
})

const [first, second] = ['var(--color-series-1)', 'var(--color-series-2)']

/**
 * A function declaration, since faces wraps it in observer while the module loads, before a const
 * down here would have its value. Picking a month calls open without it, so this card leads to all
 * its records, unlike Targets, which passes the month on.
 */
function WonByMonth({ id, query, open, frame }: CardProps) {
  return (
    <ChartCard frame={frame} found={useCardFigures(id, query)}>
      {answer => (
        <Months
          answer={answer}
          title={frame.title}
          series={[{ name: t('wonlead'), colour: first, of: answer }]}
          onPick={() => open()}
        />
      )}
    </ChartCard>
  )
}

function Targets({ id, query, open, frame }: CardProps) {
  const found = useCardFigures(id, query)
  // Only the answer of the goals is used. The frame and Answered follow the card's own figures, so
  // the achieved part is drawn without waiting for the goals, whose series joins once they are
  // there.
  const { answer: goals } = useFigures('all.salesGoalForDashboard', query)
  // The legend and the chart share these names and colours, so they cannot drift apart. The first
  // entry must stay the achieved one, as the series are put together by index.
  const series = [
    { name: t('dashboard.achieved'), colour: first },
    { name: t('dashboard.target'), colour: second },
  ] as const
  // Goals alone are enough: with 0 deals and 3 goals this is true, and the targets still get their
  // chart and legend.
  const hasAny = !!(found.answer?.count || goals?.count)
  const legend = (
    <ul className={styles.legend}>
      {series.map(({ name, colour }) => (
        <li key={name}>
          <i style={{ background: colour }} />
          {name}
        </li>
      ))}
    </ul>
  )
  // A mark that the frame brings goes before the legend. With neither deals nor goals the mark is
  // false, which React draws as nothing.
  return (
    <ChartCard frame={{ ...frame, mark: frame.mark ?? (hasAny && legend) }} found={found} isNeeded={hasAny}>
      {answer => (
        <Months
          answer={answer}
          title={frame.title}
          series={[{ ...series[0], of: answer }, ...(goals ? [{ ...series[1], of: goals }] : [])]}
          isBars
          onPick={open}
        />
      )}
    </ChartCard>
  )
}

const OwnParts = observer(Parts)

/** Deals told apart by people or by sources. */
function Parts({ id, query, frame }: CardProps) {
  return (
    <ChartCard frame={frame} found={useCardFigures(id, query)}>
      {answer => <FigureRing answer={answer} label={frame.title} unit={t('menu.leads')} />}
    </ChartCard>
  )
}

/**
 * The order here is the order of the shares behind the total. Ids are compared with those of the
 * groups as text, hence 'true' and 'false' in quotes.
 */
const statuses = [
  { id: '', text: 'statistics.open', colour: 'var(--color-share-open)' },
  { id: 'true', text: 'statistics.successful', colour: 'var(--color-share-won)' },
  { id: 'false', text: 'statistics.failed', colour: 'var(--color-share-lost)' },
] as const

function FromWebForms({ id, query, frame }: CardProps) {
  return (
    <ChartCard frame={frame} found={useCardFigures(id, query)} isNeeded>
      {({ groups, count, amount, query }) => {
        const hasSums = canAddUp(currentRights(), 'deals')
        // Gives undefined to whoever may not add up deals, so no sum is written at all. For the
        // others a missing amount counts as 0.
        const sum = (amount = 0) => (hasSums ? `${centsText(amount)} ${currencyName(query.currency)}` : undefined)
        const all = { id: 'all', name: t('total_leads'), colour: 'var(--color-share-all)', count, about: sum(amount) }
        // Goes through the statuses rather than the groups, so all three are listed even if a
        // group is missing. If only 'true' came, with 4 deals, the counts are 0, 4 and 0.
        const parts = statuses.map(({ id, text, colour }) => {
          const { count = 0, amount } = groups.find(group => group.id === id) ?? {}
          return { id, colour, count, name: t(text), about: sum(amount) }
        })
        // The total is measured against itself and so is the whole; with 10 deals of which 4 were
        // won, the shares are 10 of 10 and 4 of 10.
        return <FigureShares shares={[all, ...parts]} of={count} />
      }}
    </ChartCard>
  )
}
