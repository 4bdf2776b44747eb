/*
 * Draws the sales goals of one person, whose id stands in the address. Two subscriptions feed the
 * page, one for the present users and one for that person's goals together with the former
 * sellers. Choosing somebody in the side list or in the select changes the address, and the goals
 * are subscribed to again with the new id. Adding, editing and deleting go through one shared
 * opened state, which decides whether the form or the deleting dialog stands over the page.
 */
import { ActionIcon, Button } from '@mantine/core'
import { IconPencil, IconPlus, IconTrash } from '@tabler/icons-react'
import { isRoot } from 'client/platform/account'
import { Users } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { centsText, numberText } from 'client/platform/numbers'
import { go, route } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { DeletingDialog } from 'client/record/entries/DeletingDialog'
import { useOpened } from 'client/record/entries/useOpened'
import { PersonSelect } from 'client/record/fields/selects'
import { currencyName, personName } from 'client/record/names'
import { everybody, PersonAvatar, PersonLink, Portrait } from 'client/record/people'
import { AppNotFound } from 'client/ui/AppNotFound'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import { Panel } from 'client/ui/Panel'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import type { SalesGoalRecord } from 'model/people/goals'
import { displaySimpleDate } from 'model/platform/dates'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { GoalForm } from './GoalForm'
import styles from './SalesGoals.module.css'

/**
 * The links, the select and the step after saving all build the address here: for the id "abc" it
 * is /salesgoal/abc.
 */
const goalsPath = (userId: string) => `/salesgoal/${userId}`

/** What one person should sell, month by month. Administrators set it. */
export const SalesGoals = observer(function SalesGoals() {
  // The address is the only place that holds who is chosen, so a reload or a shared link shows the
  // same person.
  const { id: userId = '' } = route.params
  const people = useSubscription('thisComaniesResponsibleUsers')
  const feed = useSubscription('all.salesGoal', userId)
  const { ready, isChanging } = feed
  const goals = feed.documents<SalesGoalRecord>('salesGoal')
  // These ids arrive with the goals' own subscription, so they can be relied on only once that one
  // is ready.
  const former = feed.documents('former_sellers').map(({ _id }) => _id)
  const { opened, add, open } = useOpened<SalesGoalRecord>()
  // Both subscriptions must be ready first, or a valid id would be called unknown while its user
  // is still on the way. Former sellers are looked up apart, as Users may not hold them. The
  // return stands after the hooks, which React needs to be called in the same order at every
  // render.
  if (people.ready && ready && !Users.get(userId) && !former.includes(userId)) return <AppNotFound />
  // The button is drawn in two places, filled in the page header and plain in the empty state. For
  // anybody but an administrator it gives a falsy value, which React draws as nothing.
  const addButton = (variant: 'filled' | 'default') =>
    isRoot() && (
      <Button variant={variant} leftSection={<IconPlus />} onClick={add}>
        {t('menu.new')}
      </Button>
    )
  // Both dialogs ask isRoot again, so an open one disappears when the person stops being an
  // administrator. The form serves each deed but "remove". Its key is the opening, so a new
  // opening starts with fresh fields instead of what was typed before. When a goal is saved for
  // somebody else, the page moves on to that person.
  return (
    <Page title={t('salesGoal')} actions={addButton('filled')}>
      <div className={styles.goals}>
        <People userId={userId} former={former} />
        <PersonSelect
          className={styles.select}
          label={t('profile.kadrlar')}
          value={userId}
          entries={former.map(id => ({ value: id, label: personName(id) }))}
          onChange={id => go(goalsPath(id))}
        />
        <div className={styles.list} aria-busy={isChanging}>
          {!ready && <SkeletonRows />}
          {ready && goals.length === 0 && <EmptyState text={t('not_exist_sales_goal')} action={addButton('default')} />}
          {goals.map(goal => (
            <GoalCard
              key={goal._id}
              goal={goal}
              tools={
                isRoot() && (
                  <>
                    <ActionIcon
                      data-id={goal._id}
                      className="userGoalEditButton"
                      aria-label={`${t('settings.edit')}: ${goal.name}`}
                      onClick={() => open('edit', goal)}
                    >
                      <IconPencil />
                    </ActionIcon>
                    <ActionIcon
                      data-id={goal._id}
                      className="userGoalDelButton"
                      aria-label={`${t('settings.delete')}: ${goal.name}`}
                      onClick={() => open('remove', goal)}
                    >
                      <IconTrash />
                    </ActionIcon>
                  </>
                )
              }
            />
          ))}
        </div>
      </div>
      {isRoot() && opened && opened.deed !== 'remove' && (
        <GoalForm
          key={opened.opening}
          goal={opened.entry}
          userId={userId}
          onSaved={id => id !== userId && go(goalsPath(id))}
          {...opened.dialog}
        />
      )}
      {isRoot() && opened?.deed === 'remove' && (
        <DeletingDialog
          key={opened.opening}
          {...opened.dialog}
          id="deleteModalGoal"
          confirmId="deleteButtonGoal"
          title={t('deleteGoal')}
          name={opened.entry.name}
          question={t('delete_title_content')}
          remove={save => save('delete.userGoal', [opened.entry._id], { done: 'settings.melumat_silindi' })}
        />
      )}
    </Page>
  )
})

/** Everybody whose goals can be opened. */
const People = observer(function People({ userId, former }: { userId: string; former: readonly string[] }) {
  // Former sellers come after the present people, so that their goals can still be reached.
  const present = everybody().map(({ _id }) => _id)
  // Only the link of the chosen person carries aria-current and the ref, so it alone is scrolled
  // to.
  return (
    <nav className={styles.people} aria-label={t('profile.kadrlar')}>
      <h2>{t('profile.kadrlar')}</h2>
      {[...present, ...former].map(id => (
        <Link key={id} to={goalsPath(id)} {...(id === userId && { 'aria-current': 'page', ref: showInList })}>
          <Portrait id={id} name={personName(id)} />
          {personName(id)}
        </Link>
      ))}
    </nav>
  )
})

/**
 * Being declared outside the component, it stays the same function from render to render, and
 * React calls it only when a link gains or loses the ref. Written inline, it would scroll the list
 * back at each render. React passes null when the ref is let go. With "nearest", a link that is
 * already in view does not move.
 */
const showInList = (link: HTMLElement | null) => link?.scrollIntoView({ block: 'nearest' })

/**
 * The tools come from the page, so the card itself needs to know nothing of rights or dialogs.
 */
const GoalCard = observer(function GoalCard({ goal, tools }: { goal: SalesGoalRecord; tools: ReactNode }) {
  const { name, goalType, assigned, amount, currency, count, startOf, endOf } = goal
  return (
    <Panel
      title={
        <>
          {name} <span className={styles.type}>({t(goalType)})</span>
        </>
      }
      actions={tools}
    >
      <div className={styles.goal}>
        <p className={styles.figure}>
          <b>{centsText(amount)}</b> {currencyName(currency)}
          <span>{t('amount')}</span>
        </p>
        <p className={styles.figure}>
          <b>{numberText(count)}</b>
          <span>{t('profile.lead')}</span>
        </p>
        <dl>
          <dt>{t('assigned')}</dt>
          <dd className={styles.person}>
            <PersonAvatar id={assigned} />
            <PersonLink id={assigned} />
          </dd>
          <dt>{t('salesGoalInterval')}</dt>
          <dd>
            {displaySimpleDate(startOf)} – {displaySimpleDate(endOf)}
          </dd>
        </dl>
      </div>
    </Panel>
  )
})
