/*
 * Shows either all cards or a single one, depending on whether the address names a card. The outer
 * component holds the filter, the full screen and the toolbar, and hands them to whichever page is
 * drawn. A card is shown only if a question can be made from its id and the filter; without one it
 * is left out of the grid, and its own page is left again once the widgets are known. Arranging is
 * a state of the grid: cards then stop leading away and show their tools instead, and a move is
 * saved as a whole new order.
 */
import { ActionIcon, Button, Menu } from '@mantine/core'
import { IconCheck, IconDots, IconLayoutDashboard, IconPencil, IconPlus, IconTrash } from '@tabler/icons-react'
import { currentUser } from 'client/platform/account'
import { showAlert } from 'client/platform/alerts'
import { Widgets } from 'client/platform/collections'
import { call, useSubscription } from 'client/platform/connection'
import { useMedia } from 'client/platform/device'
import { go } from 'client/platform/route'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { useOpened } from 'client/record/entries/useOpened'
import { FilterBar } from 'client/record/figures/FilterBar'
import { useChosenText } from 'client/record/figures/filter'
import { useOrder } from 'client/record/useOrder'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import { SortableList } from 'client/ui/SortableList'
import { useFullScreen } from 'client/ui/useFullScreen'
import { observer } from 'mobx-react-lite'
import { cardsOf } from 'model/dashboards/cards'
import type { WidgetRecord } from 'model/dashboards/widgets'
import { type ReactNode, useEffect, useState } from 'react'
import { CardPage } from './CardPage'
import { faceOf } from './cards'
import styles from './Dashboard.module.css'
import { followsPeriod, questionOf } from './questions'
import { type DashboardFilter, linkToCard, openedCard, useDashboardFilter } from './useDashboardFilter'
import { WidgetDialog } from './WidgetDialog'

/** The first page of the day: how sales are going, and the records behind each figure. */
export const Dashboard = observer(function Dashboard() {
  // Until the widgets have arrived, a card without a question may just not be loaded yet, so
  // nothing is concluded from it before that.
  const { ready: knowsWidgets } = useSubscription('getWidgets')
  const filter = useDashboardFilter()
  const { place, button, isFull } = useFullScreen()
  // A narrower window has no room for more than the filter.
  const isWide = useMedia('(min-width: 1021px)')
  // Undefined means that the address names no card and all of them are shown.
  const id = openedCard(filter.address)
  const question = id === undefined ? undefined : questionOf(id, filter)
  // Needs all three: widgets loaded, a card in the address, and no question for it. Without the
  // first, opening a link to a widget would report it as gone while it is still loading.
  const isGone = knowsWidgets && id !== undefined && !question
  // Depends on `isGone` alone, so the alert comes once when a card turns out to be gone and not
  // again with every change of the filter.
  useEffect(() => {
    if (!isGone) return
    showAlert('danger', t('recordIsGone'))
    // Replaces the entry in the history; otherwise the Back button would lead to the missing card
    // and straight into the alert again.
    void go(linkToCard(undefined, filter.address), { replace: true })
  }, [isGone])

  // The period is offered with all cards, or with a card that follows it; for other cards a choice
  // would change nothing. The person is offered only to those who may choose one.
  const filterBar = (
    <FilterBar
      filter={filter}
      shows={[
        ...(id === undefined || followsPeriod(id) ? (['period'] as const) : []),
        ...(filter.mayChoosePerson ? (['user'] as const) : []),
        'currency',
      ]}
      ids={{ period: 'search-daterange-dashboardV2', user: 'responsibleUser', currency: 'currency' }}
      needsCurrency
    />
  )
  // On the wall nobody chooses anything.
  const tools = (more?: ReactNode) =>
    !isFull && (
      <>
        {filterBar}
        {isWide && more}
        {button}
      </>
    )
  // The key starts a fresh page for another card, so no state is carried over from the last. With
  // an id but no question nothing is drawn, either while widgets load or just before the page is
  // left.
  return (
    <div {...place} className={`${styles.whole} ${place.className}`}>
      {id !== undefined && question ? (
        <CardPage key={id} id={id} question={question} filter={filter} tools={tools()} />
      ) : (
        id === undefined && (
          <Cards filter={filter} isFull={isFull} tools={tools} canArrange={isWide && filter.mayChoosePerson} />
        )
      )}
    </div>
  )
})

interface CardsProps {
  filter: DashboardFilter
  isFull: boolean
  /**
   * Builds the toolbar with `more` at its end. In full screen it returns nothing, and in a narrow
   * window `more` is dropped.
   */
  tools(more?: ReactNode): ReactNode
  canArrange: boolean
}

/** All cards. Administrators put them in order and make their own. */
const Cards = observer(function Cards({ filter, isFull, tools, canArrange }: CardsProps) {
  const [isEdited, setEdited] = useState(false)
  // Derived, not stored: narrowing the window suspends arranging, and widening it again brings it
  // back.
  const isArranging = isEdited && canArrange
  const { opened, add, open } = useOpened<WidgetRecord>()
  const { save } = useSave()
  // `useOrder` works on records with an `_id`, so the bare ids are wrapped.
  const stored = cardsOf(currentUser()!.settings).map(_id => ({ _id }))
  // Sends the complete order with ranks from 1, hidden cards included: ids a, b, c become ranks 1,
  // 2, 3. The moved one goes along separately.
  const { rows, move } = useOrder(stored, (ids, moved) =>
    call(
      'update.user.dashboardSettings',
      ids.map((_id, index) => ({ _id, rank: index + 1 })),
      moved,
    ),
  )
  // Cards without a question are only left out of view. They stay in `rows`, which is what gets
  // saved, and so keep their places.
  const cards = rows.filter(({ _id }) => questionOf(_id, filter))

  const isAsked = !!opened?.isOpen
  // Escape ends arranging, but not while a dialog is open, where the same key would otherwise
  // close the dialog and end arranging together. The listener is removed as soon as either state
  // changes.
  useEffect(() => {
    if (!isArranging || isAsked) return
    const end = ({ key, target }: KeyboardEvent) => {
      // There, Escape closes what floats over the page.
      const isOver = (target as Element).closest('[role="dialog"], [role="menu"]')
      if (key === 'Escape' && !isOver) setEdited(false)
    }
    document.addEventListener('keydown', end)
    return () => document.removeEventListener('keydown', end)
  }, [isArranging, isAsked])

  // False for those who may not arrange, and then the toolbar shows no menu.
  const menu = canArrange && (
    <Menu position="bottom-end">
      <Menu.Target>
        <ActionIcon variant="default" size={32} className="buttonFullscreen" aria-label={t('action_group')}>
          <IconDots />
        </ActionIcon>
      </Menu.Target>
      <Menu.Dropdown>
        <Menu.Item leftSection={<IconPlus />} onClick={add}>
          {t('add_new_widget')}
        </Menu.Item>
        {!isArranging && (
          <Menu.Item leftSection={<IconLayoutDashboard />} onClick={() => setEdited(true)}>
            {t('edit_dashoard_view')}
          </Menu.Item>
        )}
      </Menu.Dropdown>
    </Menu>
  )
  return (
    <Page
      keepsPlace
      title={t('menu.dashboard')}
      total={useChosenText(isFull, filter)}
      actions={
        isArranging && (
          <>
            <Button className="editDashboardView" leftSection={<IconCheck />} onClick={() => setEdited(false)}>
              {t('dashboard.done')}
            </Button>
            <Button variant="default" leftSection={<IconPlus />} onClick={add}>
              {t('add_new_widget')}
            </Button>
          </>
        )
      }
      tools={tools(menu)}
    >
      {cards.length === 0 && <EmptyState text={t('dashboard.noCards')} />}
      <SortableList
        isGrid
        isLocked={!isArranging}
        className={`sortableDashboard ${styles.cards}`}
        itemClass="sortableElement"
        items={cards.map(({ _id }) => ({
          id: _id,
          name: faceOf(_id)!.title,
          content: <Card id={_id} filter={filter} isAsleep={isArranging} onOpen={open} />,
        }))}
        onMove={(id, index) => {
          // Cards that are not shown keep their places too.
          const target = rows.indexOf(cards[index]!)
          // The index counts visible cards and has to be turned into one among all. With rows a,
          // x, b, c and x hidden, a drop at index 1 means b, whose place in `rows` is 2. `indexOf`
          // finds it because filtering keeps the same objects.
          void move(id, target)
        }}
      />
      {opened && opened.deed !== 'remove' && (
        <WidgetDialog key={opened.opening} widget={opened.entry} {...opened.dialog} />
      )}
      {opened?.deed === 'remove' && (
        <ConfirmDialog
          {...opened.dialog}
          id="deleteWidgetModal"
          confirmId="deleteButtonWidget"
          title={t('deleteWidget')}
          name={opened.entry.name}
          onConfirm={() => save('delete.widget', [opened.entry._id], { done: 'settings.melumat_silindi' })}
        >
          {t('delete_title_content')}
        </ConfirmDialog>
      )}
    </Page>
  )
})

interface CardProps {
  id: string
  filter: DashboardFilter
  /** While cards are arranged, none leads away. */
  isAsleep: boolean
  onOpen(deed: 'edit' | 'remove', widget: WidgetRecord): void
}

const Card = observer(function Card({ id, filter, isAsleep, onOpen }: CardProps) {
  // This `Card` hides the component around it, so the markup below draws the card's face and not
  // itself.
  const { Card, title, detail } = faceOf(id)!
  const { address, query } = filter
  // Undefined for a card that is not a widget; such a card gets no tools while cards are arranged.
  const widget = Widgets.get(id)
  // The widget may be taken for granted on click, because the tools are drawn only where there is
  // one.
  const tool = (deed: 'edit' | 'remove', text: 'edit_widget' | 'delete', Icon: typeof IconPencil) => (
    <ActionIcon
      className={deed === 'edit' ? 'setEditWidgetId' : 'setDeleteWidgetId'}
      data-id={id}
      title={t(text)}
      aria-label={`${t(text)}: ${title}`}
      onClick={() => onOpen(deed, widget!)}
    >
      <Icon />
    </ActionIcon>
  )
  return (
    <Card
      id={id}
      query={query}
      open={month => {
        // A click on month 2 adds "2" to the link, which the card's page reads back as the month;
        // a click elsewhere adds none. The comparison is with undefined, as 0 is a month too.
        if (!isAsleep) void go(linkToCard(id, address, month === undefined ? {} : { month: `${month}` }))
      }}
      frame={{
        title,
        detail,
        isAsleep,
        to: linkToCard(id, address),
        className: 'dashboardListActive',
        'data-id': id,
        ...(isAsleep && {
          mark: widget && (
            <span className={styles.tools}>
              {tool('edit', 'edit_widget', IconPencil)}
              {tool('remove', 'delete', IconTrash)}
            </span>
          ),
        }),
      }}
    />
  )
})
