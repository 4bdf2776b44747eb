/*
 * Shows one pipeline of deals or projects as a board with a lane for each stage, and stores what
 * is dragged there. Pipeline, person, criteria and currency select a subscription, whose stages
 * give the totals and whose cards go to KanbanBoard. Drops come back as move, for another place or
 * stage, or as end, which opens a dialog for the outcome. Calls to the server run through told,
 * which turns refusals into alerts. Filters live in search, shared with the search panel, while
 * the chosen pipeline is held by usePipeline and copied there.
 */
import { Button } from '@mantine/core'
import { IconSettings } from '@tabler/icons-react'
import { currentUser } from 'client/platform/account'
import { showAlert } from 'client/platform/alerts'
import { Currencies } from 'client/platform/collections'
import { call, useStillRows, useSubscription } from 'client/platform/connection'
import { amountText, numberText } from 'client/platform/numbers'
import { can, canEdit, canSee } from 'client/platform/rights'
import { reasonOf } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import { PersonSelect } from 'client/record/fields/selects'
import { AppliedFilter } from 'client/record/filters/AppliedFilter'
import type { OtherViewProps } from 'client/record/list/listSpec'
import { currencyName, ownCurrency } from 'client/record/names'
import { openPipelines, pipelineSettings, usePipelines } from 'client/record/pipelines'
import { SearchTool } from 'client/record/search/SearchTool'
import { FailDialog } from 'client/staged/FailDialog'
import { canGoOn } from 'client/staged/facts'
import { NoPipeline } from 'client/staged/NoPipeline'
import { WonDialog } from 'client/staged/WonDialog'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import { SelectField } from 'client/ui/SelectField'
import { CallError } from 'live/CallError'
import { runInAction } from 'mobx'
import { observer } from 'mobx-react-lite'
import type { MethodTaking } from 'model/api'
import { sumOf } from 'model/platform/prices'
import { nameOf, recordKinds, type StagedKind } from 'model/record/recordKinds'
import type { BoardStage } from 'model/staged/boards'
import type { BoardCard } from 'model/staged/rows'
import { type ComponentType, useCallback, useEffect, useState } from 'react'
import { Link } from 'react-router'
import styles from './BoardPage.module.css'
import { boardColumns } from './boardColumns'
import { type BoardZone, KanbanBoard } from './KanbanBoard'
import { StagedCard } from './StagedCard'

/** All that the board of one kind of record has of its own. */
export interface BoardSpec<Card extends BoardCard> {
  kind: StagedKind
  title: TextKey
  /** "7 deals" */
  counted: TextKey
  /**
   * Name of the subscription that delivers both the cards and the stage documents of this kind.
   */
  feed: 'kanbanLead' | 'kanbanProject'
  methods: {
    /**
     * The last argument is the order of the cards that the drop has produced, so place and stage
     * are stored in one call.
     */
    move: MethodTaking<[id: string, stage: string, order: string[]], true>
    order: MethodTaking<[pipeline: string, stages: string[]], true>
    choosePipeline: MethodTaking<[pipeline: string], true>
  }
  /** What cards say besides what all have. */
  Details?: ComponentType<{ card: Card }>
  /** Shows what each stage is still owed. */
  hasDebts?: boolean
}

interface BoardPageProps<Card extends BoardCard> extends OtherViewProps {
  spec: BoardSpec<Card>
  /** Comes before a card is put into another stage, and says whether that is still to be stored. */
  beforeMove?(card: Card, to: string, order: string[]): Promise<boolean>
}

/** Deals or projects of one pipeline, stage by stage. */
export const BoardPage = observer(function BoardPage<Card extends BoardCard>(props: BoardPageProps<Card>) {
  const { spec, search, newRecord, viewSwitch, beforeMove } = props
  const { kind, title, feed, methods, Details } = spec
  const { ready: knowsPipelines } = usePipelines(kind)
  const pipelines = openPipelines(kind)
  const [pipeline, choosePipeline] = usePipeline(spec)
  const { boardPerson: person, boardCriteria: criteria } = search
  // Nothing chosen, be it undefined or an empty string, falls back to the person's own currency.
  const currency = search.boardCurrency || ownCurrency()
  // Until there is both a pipeline and a currency, false is passed in place of the feed, and the
  // empty id beside it is never asked for.
  const isAsked = !!pipeline && !!currency
  // The remaining arguments are what the board is narrowed by, so a change of person, criteria or
  // currency asks for other data.
  const board = useSubscription(isAsked && feed, pipeline?._id ?? '', person, criteria, currency)
  const stages = board.documents<BoardStage>('board_stages')
  const money = currencyName(currency)

  // The search panel leaves out what is chosen here, and what it finds it finds here.
  useEffect(() => {
    runInAction(() => {
      search.boardPipeline = pipeline?._id
    })
    // Runs before the next pipeline is written and when the board goes away, so the search panel
    // does not keep leaving out a pipeline that is no longer on the screen.
    return () =>
      runInAction(() => {
        search.boardPipeline = undefined
      })
  }, [pipeline?._id])

  // What somebody has put down himself lies there at once.
  const [moves, setMoves] = useState(0)
  useStillRows(board.keepStill, moves === 0 && 'all')
  async function move(card: Card, to: string, order: string[]) {
    setMoves(moves => moves + 1)
    // Reordering within a stage skips beforeMove, as does a board that has none. Otherwise its
    // answer decides, and the move counts as under way while it is awaited.
    const isOn = to === card.line || !beforeMove || (await beforeMove(card, to, order))
    // After a refusal told has shown its alert and returns normally, so the count below still goes
    // down.
    if (isOn) await told(() => call(methods.move, card._id, to, order))
    setMoves(moves => moves - 1)
  }

  // How it ends is asked in a dialog, which keeps its card while it closes.
  const [ending, setEnding] = useState<{ card: Card; outcome?: 'won' | 'lost' }>()
  const { module, filterType } = recordKinds[kind]
  const settingsClass = `btn_${filterType}_settings`
  const zones = (['won', 'lost'] as const).map(
    (outcome): BoardZone => ({
      id: `${outcome}-${filterType}`,
      dataId: `${outcome}${filterType}`,
      outcome,
      name: t(outcome === 'lost' ? 'lead.ugursuz_bitir' : kind === 'deal' ? 'lead.ugurlu_bitir' : 'lead.ugurla'),
    }),
  )
  // A card dropped on an end zone is not stored here; it only opens the dialog. A project that
  // must be started first gets the alert instead.
  function end(card: Card, { outcome }: BoardZone) {
    if (canGoOn(kind, card)) setEnding({ card, outcome })
    else showAlert('danger', t('project_must_be_started'))
  }
  // Makes the props for either dialog. Both are mounted all the time and get the same card, and
  // the outcome decides which one is open.
  const dialog = (outcome: 'won' | 'lost') => ({
    kind,
    record: ending?.card,
    opened: ending?.outcome === outcome,
    // An answer that comes late closes its own dialog, not that of another card.
    onClose: () => setEnding(now => (now === ending ? now && { card: now.card } : now)),
  })

  // Archived stages get no lane. Without a pipeline the list is empty.
  const lines = pipeline?.lines.filter(({ archive }) => !archive) ?? []
  const columns = boardColumns(spec, lines, stages, money)
  // Stages of the pipeline shown before may still be among the documents, so totals are taken only
  // over those that have a lane here.
  const shown = stages.filter(({ _id }) => lines.some(line => line._id === _id))
  // Added up from the figures of the stages and not by counting cards, so it does not depend on
  // how many cards have been delivered.
  const count = shown.reduce((sum, stage) => sum + stage.count, 0)
  const budget = sumOf(shown.map(({ budget = 0 }) => budget))
  // Each stage says how many of its records are in which other currency. With 2 in one stage and 3
  // in another, that currency gets 5 and is labelled with its name and (5), so one can see where
  // to look.
  const currencies = Currencies.find({}, { sort: { name: 1 } }).map(({ _id, name }) => ({
    _id,
    name,
    /** Those that this board leaves out. */
    others: shown.reduce((sum, { elsewhere }) => sum + (elsewhere?.[_id] ?? 0), 0),
  }))
  const others = currencies.reduce((sum, { others }) => sum + others, 0)
  // The cards of the pipeline before are still there.
  const isArriving = stages.length > 0 && shown.length === 0
  // Decides whether an empty or failed board offers the reset button. The person is chosen outside
  // the search panel and therefore counted separately.
  const isNarrowed = search.isNarrowed || person !== 'none'
  const draw = useCallback(
    (card: Card) => (
      <StagedCard kind={kind} card={card} currencyName={money}>
        {Details && <Details card={card} />}
      </StagedCard>
    ),
    [money],
  )

  const reset = (
    <Button
      variant="default"
      onClick={() => {
        search.reset()
        // The person has to be put back as well, or the board would still count as narrowed after
        // a reset. The currency is not set here.
        search.showOnBoard({ person: 'none' })
      }}
    >
      {t('table.reset')}
    </Button>
  )

  // The order of the cases matters: an error goes before all else, then a board without lanes once
  // the pipelines are known, then loading, and the board itself last. Its key is the pipeline, so
  // another one mounts a fresh board. Moving, ending and ordering lanes are each passed as
  // undefined where the right is missing.
  return (
    <Page
      form="board"
      className={styles.page}
      title={t(title)}
      total={
        board.ready
          ? [numberText(count), canSee(module, 'budget') && `${amountText(budget)} ${money}`]
              .filter(Boolean)
              .join(' · ')
          : ''
      }
      actions={
        <>
          <AppliedFilter search={search} />
          {newRecord}
        </>
      }
      tools={
        <>
          <SelectField
            id="pipeChange"
            aria-label={t('addon.qif')}
            title={[t('addon.qif'), pipeline?.pipe].filter(Boolean).join(': ')}
            choices={pipelines.map(({ _id, pipe }) => ({ value: _id, label: pipe }))}
            value={pipeline?._id ?? ''}
            onChange={id => {
              // The remembered places belong to the lanes of the pipeline being left, so they are
              // emptied before the next one is chosen.
              search.boardPlaces.clear()
              choosePipeline(id)
            }}
          />
          {canSee(module, 'responsibleUser') && (
            <PersonSelect
              id="responsibleUser"
              label={undefined}
              aria-label={t('contact.cavabdeh')}
              prompt={{ value: 'none', label: t('board.everybody') }}
              value={person}
              onChange={person => search.showOnBoard({ person })}
            />
          )}
          <SelectField
            id="currency"
            className={styles.currency}
            aria-label={t('product.currency')}
            choices={currencies.map(({ _id, name, others }) => ({
              value: _id,
              label: others > 0 ? `${name} (${numberText(others)})` : name,
            }))}
            value={currency}
            onChange={currency => search.showOnBoard({ currency })}
          />
          {others > 0 && (
            <span className={styles.others} title={t('board.otherCurrencies', { number: numberText(others) })}>
              +{numberText(others)}
            </span>
          )}
          {can('search', 'show') && <SearchTool search={search} className={settingsClass} />}
          {can('settings', 'show') && (
            <Button
              component={Link}
              to={pipelineSettings[kind]}
              state={{ pipeline: pipeline?._id }}
              className={settingsClass}
              variant="subtle"
              color="gray"
              title={t('lead.settings')}
              leftSection={<IconSettings />}
            >
              {t('lead.settings')}
            </Button>
          )}
          {viewSwitch}
        </>
      }
    >
      {board.error ? (
        <EmptyState text={reasonOf(board.error)} action={isNarrowed && reset} />
      ) : knowsPipelines && columns.length === 0 ? (
        <EmptyState text={pipeline ? t('board.noStages') : <NoPipeline kind={kind} />} />
      ) : !board.ready || isArriving ? (
        <BoardLoading />
      ) : (
        <KanbanBoard
          key={pipeline?._id}
          label={pipeline?.pipe ?? ''}
          columns={columns}
          cards={board.docs as Card[]}
          draw={draw}
          nameOf={card => nameOf(kind, card)}
          places={search.boardPlaces}
          isChanging={board.isChanging}
          zones={zones}
          onMove={canEdit(module, 'line') ? move : undefined}
          onZone={canEdit(module, 'status') ? end : undefined}
          onOrder={can('settings', 'show') ? order => told(() => call(methods.order, pipeline!._id, order)) : undefined}
        />
      )}
      {board.ready && !board.error && isNarrowed && count === 0 && (
        <div className={styles.nothing}>
          <EmptyState text={t('table.emptyTable')} action={reset} />
        </div>
      )}
      <WonDialog {...dialog('won')} />
      <FailDialog {...dialog('lost')} />
    </Page>
  )
})

/**
 * Sets how many placeholders are drawn, five lanes of three cards; the strings serve as React
 * keys.
 */
const waiting = { lanes: ['1', '2', '3', '4', '5'], cards: ['1', '2', '3'] }

/** Lanes and cards that are on their way. */
const BoardLoading = () => (
  <div className={styles.waiting} role="status" aria-busy>
    {waiting.lanes.map(lane => (
      <div key={lane}>
        {waiting.cards.map(card => (
          <div key={card} />
        ))}
      </div>
    ))}
  </div>
)

/** Says why something was not stored. */
async function told(store: () => Promise<unknown>) {
  try {
    // The call is started inside the try, which is why a function is taken and not a promise: an
    // error thrown at once is caught as well.
    await store()
  } catch (error) {
    // Only a refused call is something to tell the person; other errors are passed on so that they
    // do not vanish in an alert.
    if (!(error instanceof CallError)) throw error
    showAlert('danger', reasonOf(error))
  }
}

/** The pipeline that the person saw last, else the first one. */
function usePipeline({ kind, methods }: Pick<BoardSpec<BoardCard>, 'kind' | 'methods'>) {
  // Read once, when the board is mounted, so a later change of the stored setting does not switch
  // a board that is open. There has to be a signed-in user by then.
  const [chosen, setChosen] = useState(currentUser()!.settings[recordKinds[kind].settings]?.selectedPipeId)
  const pipelines = openPipelines(kind)
  const choose = (id: string) => {
    // The board switches at once and the choice is stored behind it. If storing fails, an alert
    // appears and the chosen pipeline stays on the screen.
    setChosen(id)
    void told(() => call(methods.choosePipeline, id))
  }
  // A stored id that is no longer among the open pipelines falls back to the first one. With no
  // open pipelines at all this is undefined, which the page has to allow for.
  return [pipelines.find(({ _id }) => _id === chosen) ?? pipelines[0], choose] as const
}
