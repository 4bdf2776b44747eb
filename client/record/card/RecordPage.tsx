/*
 * Draws the page of one record from a `CardSpec`, which supplies the record, title, panels and
 * tabs of its kind. `OpenRecord` waits for the record and the lists its card needs, passes the
 * record through `useKept`, and bundles everything into one `card` that the functions of the spec
 * receive. Deletion comes from `useRemoval`, whose `isLeaving` also decides what is shown once the
 * record disappears.
 */
import { useSubscription } from 'client/platform/connection'
import { useEntryChoice } from 'client/platform/entryState'
import { t } from 'client/platform/texts'
import { useCustomFields } from 'client/record/customFields'
import { AppNotFound } from 'client/ui/AppNotFound'
import { Halves, HalvesLoading } from 'client/ui/Halves'
import { Hint } from 'client/ui/Hint'
import { isAnythingTyped, LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { Segments } from 'client/ui/Segments'
import { observer } from 'mobx-react-lite'
import { nameOf, recordKinds } from 'model/record/recordKinds'
import { useRef } from 'react'
import { useParams } from 'react-router'
import { ActivityTabs } from './ActivityTabs'
import { CardActions } from './CardHeader'
import type { CardSpec, OpenCard, Opened } from './cardSpec'
import { isEditorTyped } from './openEditors'
import styles from './RecordPage.module.css'
import { useRemoval } from './useRemoval'

/** All about one record in one place: what it is on the left, what happened on the right. */
export function RecordPage<From extends Opened>({ spec }: { spec: CardSpec<From> }) {
  // The id serves as the key below, so another id mounts a new `OpenRecord` with fresh state, even
  // when the route stays the same.
  const { id = '' } = useParams()
  // Forms that are open belong to one record: the next one begins without them.
  return <OpenRecord key={id} spec={spec} id={id} />
}

/** A colleague may delete a record while somebody writes to its customer: the card stays as it was, with what was typed. */
function useKept<From extends Opened>(current: From) {
  // Remembers the last state across renders without causing one. Say a record was open and then
  // goes missing: with something typed, the old state stays and `isGone` becomes true; with
  // nothing typed, the missing record takes its place.
  const card = useRef({ opened: current, isGone: false })
  const { opened, isGone } = card.current
  // Once `isGone` is set it is enough by itself, so clearing the typed text does not make the card
  // vanish. If the record comes back, the first condition fails and the current state is used
  // again.
  const isKept = !current.record && !!opened.record && (isGone || isAnythingTyped())
  card.current = isKept ? { opened, isGone: true } : { opened: current, isGone: false }
  return card.current
}

const OpenRecord = observer(function OpenRecord<From extends Opened>({
  spec,
  id,
}: {
  spec: CardSpec<From>
  id: string
}) {
  const { facts } = spec
  const customFields = useCustomFields(facts.kind)
  const groups = useSubscription('user_group_settings')
  const tags = useSubscription('tags')
  const messages = useSubscription('messageCounts', facts.kind, id)
  const current = spec.useRecord(id)
  const { isLeaving, remove } = useRemoval({
    method: facts.methods.remove,
    args: [id],
    done: facts.texts.deleted,
    listPath: recordKinds[facts.kind].listPath,
  })
  const { opened, isGone } = useKept(current)
  // Where there is room for one column only.
  const [column, showColumn] = useEntryChoice<'about' | 'activity'>('column', 'about')

  // Readiness is read from `current`, not from the kept state. The hooks all stand above the early
  // returns, since React needs them in the same order on each render.
  const isReady = [customFields, groups, tags, messages, current].every(({ ready }) => ready)
  // During a removal the record may disappear before the list page opens; the loading view then
  // stands in for "not found".
  if (!isReady || (!current.record && isLeaving)) return <HalvesLoading />
  const { record } = opened
  if (!record) return <AppNotFound />

  const name = nameOf(facts.kind, record)
  // `record` is set again after the spread because here it is known to exist. Until there are
  // message counts, an empty object takes their place.
  const card = {
    ...opened,
    facts,
    record,
    name,
    messageCounts: messages.docs[0] ?? {},
    definitions: customFields.definitions,
  } as OpenCard<From>
  // The guard keeps quiet while the person's own deletion runs. Otherwise it counts the page as
  // typed if the record is gone, or if an open editor says so.
  return (
    <Page
      form="columns"
      title={spec.title(card)}
      tab={name}
      tools={
        <>
          <CardActions card={card} customers={spec.customers?.(card)} onDelete={remove} />
          {spec.status?.(card)}
        </>
      }
    >
      <LeaveGuard isTyped={() => !isLeaving && (isGone || isEditorTyped())} />
      <Segments
        label={t('bolmeni_sec')}
        className={styles.columns}
        value={column}
        onChange={showColumn}
        options={[
          { value: 'about', label: t('contact.about') },
          { value: 'activity', label: t('contact.activity') },
        ]}
      />
      <div className={styles.whole}>
        {isGone && (
          <div className={styles.gone} role="status">
            <Hint isWarning>{t('typedForGone')}</Hint>
          </div>
        )}
        {spec.head?.(card)}
        <Halves about={spec.panels(card)} className={`${styles[column]} ${spec.head ? styles.staged : ''}`}>
          <ActivityTabs tabs={spec.actions(card)} />
          <ActivityTabs tabs={spec.tabs(card)} selectId="tabs_phone" />
        </Halves>
      </div>
    </Page>
  )
})
