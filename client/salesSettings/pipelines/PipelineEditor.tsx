/*
 * Lets a user sort, add, edit, archive and delete pipelines, and do the same with the stages of
 * the chosen one. The same code serves deals and projects: pipelineFacts[kind] supplies the names
 * of the server methods. The chosen pipeline is kept in the state of the router's location, and
 * the order of the rows comes from useOrder, which also gets the call that stores it. Dialogs for
 * a pipeline belong to the outer component and those for a stage to the inner one, so the inner
 * one asks upwards when the pipeline itself is to be edited or deleted.
 */
import { ActionIcon, Button } from '@mantine/core'
import { IconArchive, IconArchiveOff, IconPencil, IconPlus, IconTrash } from '@tabler/icons-react'
import { showAlert } from 'client/platform/alerts'
import { call } from 'client/platform/connection'
import { useSave } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import { DeletingDialog } from 'client/record/entries/DeletingDialog'
import { useOpened } from 'client/record/entries/useOpened'
import { pipelinesOf, usePipelines } from 'client/record/pipelines'
import { useOrder } from 'client/record/useOrder'
import { Ellipsis } from 'client/ui/Ellipsis'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import { Panel } from 'client/ui/Panel'
import { RowTools } from 'client/ui/RowTools'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { SortableList } from 'client/ui/SortableList'
import { useMeant } from 'client/ui/useMeant'
import { observer } from 'mobx-react-lite'
import type { PipelineRecord, PlanningPipelineRecord } from 'model/deals/pipelines'
import type { StagedKind } from 'model/record/recordKinds'
import { byIndex } from 'model/staged/staged'
import { useRef } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { pipelineFacts } from './facts'
import styles from './PipelineEditor.module.css'
import { PipelineForm, StageForm } from './PipelineForms'

/**
 * hope comes from PipelineRecord alone, so it is optional here and one type fits both kinds.
 */
type Pipeline = PlanningPipelineRecord & Partial<Pick<PipelineRecord, 'hope'>>
type Stage = Pipeline['lines'][number]

/** The pipelines of deals or of projects, with the stages of the one that is open. */
export const PipelineEditor = observer(function PipelineEditor({ kind }: { kind: StagedKind }) {
  const { ready } = usePipelines(kind)
  const facts = pipelineFacts[kind]
  // move is handed to the sortable list below, and the callback sends the ids in their new order
  // to the method for this kind.
  const { rows, move } = useOrder<Pipeline>(pipelinesOf(kind), ids => call(facts.order, ids))
  const { opened, add, open } = useOpened<Pipeline>()

  // It comes along from a board, and is still open after a reload.
  const location = useLocation()
  const navigate = useNavigate()
  // Replaces the current history entry, so going back leaves the page and doesn't step through
  // each pipeline looked at. The spread keeps what else the location's state holds, and the scroll
  // position stays where it is.
  const choose = (pipeline: string) =>
    void navigate(location, { replace: true, state: { ...location.state, pipeline }, preventScrollReset: true })
  // The one that was there first stays when others come to stand above it.
  const first = useRef<string>(undefined)
  // Set once, on the first render that has rows. While the list is still empty the value stays
  // undefined and is tried again.
  first.current ??= rows[0]?._id
  // Looks for the id from the location, else for the remembered first one, and falls back to the
  // top row when that id is gone. With A above B, A is chosen; dragging B to the top keeps A; once
  // A is deleted, B is chosen. Without rows it is undefined, which shows the empty state.
  const chosen = rows.find(({ _id }) => _id === (location.state?.pipeline ?? first.current)) ?? rows[0]

  const addButton = (variant: 'filled' | 'default') => (
    <Button variant={variant} className="modalAddPipe" leftSection={<IconPlus />} onClick={add}>
      {t('lead.qif_elave')}
    </Button>
  )
  // name goes along as plain text because content is an element. The attributes get undefined and
  // not false, so React leaves them out altogether.
  const pipelines = rows.map(pipeline => ({
    id: pipeline._id,
    name: pipeline.pipe,
    content: (
      <button
        type="button"
        className={styles.pipeline}
        aria-current={pipeline === chosen || undefined}
        data-archived={pipeline.archive || undefined}
        onClick={() => choose(pipeline._id)}
      >
        <Ellipsis>{pipeline.pipe}</Ellipsis>
        {pipeline.archive && <IconArchive role="img" aria-label={t('archived')} />}
      </button>
    ),
  }))

  // Stages is keyed by the pipeline's id, so its order and open dialog start afresh when another
  // one is chosen. The form serves both adding and editing: without an entry it adds, and onAdded
  // then chooses the new pipeline. Deleting has a dialog of its own.
  return (
    <Page title={t('lead.qif_merhele')} actions={addButton('filled')} className={styles.page}>
      <Panel isFlush>
        {!ready && <SkeletonRows />}
        {ready && !chosen && <EmptyState text={t('noEntries')} action={addButton('default')} />}
        {chosen && (
          <div className={styles.halves}>
            <SortableList isGripped className={styles.pipelines} items={pipelines} onMove={move} />
            <Stages key={chosen._id} kind={kind} pipeline={chosen} onOpen={deed => open(deed, chosen)} />
          </div>
        )}
      </Panel>
      {opened && opened.deed !== 'remove' && (
        <PipelineForm
          key={opened.opening}
          kind={kind}
          entry={opened.entry as PipelineRecord}
          {...opened.dialog}
          onAdded={choose}
        />
      )}
      {opened?.deed === 'remove' && (
        <DeletingDialog
          key={opened.opening}
          {...opened.dialog}
          id="myModalDeletePipe"
          confirmClass="delete_pipe_submit"
          name={opened.entry.pipe}
          title={t('settings.pipeline_sil_title')}
          question={t('settings.pipeline_sil')}
          remove={save => save(facts.remove, [opened.entry._id], { done: 'settings.qif_silindi' })}
        />
      )}
    </Page>
  )
})

interface StagesProps {
  kind: StagedKind
  pipeline: Pipeline
  /**
   * There is no 'add' here, as new pipelines are started from the page's header and not from
   * inside one.
   */
  onOpen(deed: 'edit' | 'remove'): void
}

const Stages = observer(function Stages({ kind, pipeline, onOpen }: StagesProps) {
  const { _id, pipe, archive, lines } = pipeline
  const facts = pipelineFacts[kind]
  // toSorted makes a new array; sort would reorder the lines inside the subscribed record itself.
  const stored = lines.toSorted(byIndex)
  // Stages are stored within their pipeline, so its id goes with the new order.
  const { rows, move } = useOrder<Stage>(stored, ids => call(facts.orderStages, _id, ids))
  const { opened, add, open } = useOpened<Stage>()
  const { save } = useSave()
  // Archiving and restoring share one button, whose meaning turns with this flag. A click saves
  // only if isMeant() agrees.
  const isMeant = useMeant(archive)
  /** Nobody should look for what stands there in vain. */
  const archived = (done: TextKey) => ({
    // Used for archiving only; restoring has a plain done text. With a count of 3 the alert gets a
    // second sentence about the records that left the board. With 0 hidden is false,
    // filter(Boolean) drops it and the done text stands alone.
    after(count: number) {
      const hidden = count > 0 && t('board.offBoard', { records: t(facts.counted, { count }) })
      showAlert('success', [t(done), hidden].filter(Boolean).join('. '))
    },
  })

  // The archive button sends the opposite of the stage's present flag, and its text and icon
  // follow that flag. Stage dialogs are matched to their row by _id.
  const stages = rows.map(stage => ({
    id: stage._id,
    name: stage.name,
    content: (
      <div className={styles.stage} data-archived={stage.archive || undefined}>
        <Ellipsis>{stage.name}</Ellipsis>
        {stage.archive && <span className={styles.tag}>{t('archived')}</span>}
        <RowTools isOpen={opened?.isOpen && opened.entry?._id === stage._id} className={styles.buttons}>
          <StageButton
            name="edit_line"
            text="users.edit"
            stage={stage}
            icon={IconPencil}
            onClick={() => open('edit', stage)}
          />
          <StageButton
            name="archiveLine"
            text={stage.archive ? 'out_archive' : 'in_archive'}
            stage={stage}
            icon={stage.archive ? IconArchiveOff : IconArchive}
            onClick={() =>
              save(
                facts.archiveStage,
                [_id, stage._id, !stage.archive],
                stage.archive ? { done: 'line_un_archived' } : archived('line_archived'),
              )
            }
          />
          <StageButton
            name="delete_line"
            text="users.delete"
            stage={stage}
            icon={IconTrash}
            onClick={() => open('remove', stage)}
          />
        </RowTools>
      </div>
    ),
  }))
  // Icon has a capital letter because JSX takes a lowercase name for an HTML element.
  const button = (className: string, text: TextKey, Icon: typeof IconPencil, onClick: () => void) => (
    <Button
      variant="subtle"
      color="gray"
      className={className}
      title={t(text)}
      leftSection={<Icon />}
      onClick={onClick}
    >
      {t(text)}
    </Button>
  )

  return (
    <section className={styles.stages} aria-label={pipe}>
      <header className={styles.head}>
        <h2>{pipe}</h2>
        {button('edit_pipe', 'lead.pipe_edit', IconPencil, () => onOpen('edit'))}
        {button(
          'archivePipe',
          archive ? 'out_archive' : 'in_archive',
          archive ? IconArchiveOff : IconArchive,
          () =>
            isMeant() &&
            save(facts.archive, [_id, !archive], archive ? { done: 'pipe_un_archived' } : archived('pipe_archived')),
        )}
        {button('delete_pipe', 'lead.pipe_delete', IconTrash, () => onOpen('remove'))}
      </header>
      <SortableList isGripped className={`sortableLines${_id}`} items={stages} onMove={move} />
      <Button variant="subtle" className={`addPipeIdSet ${styles.add}`} leftSection={<IconPlus />} onClick={add}>
        {t('lead.merhele_elave')}
      </Button>
      {opened && opened.deed !== 'remove' && (
        <StageForm key={opened.opening} kind={kind} pipeline={_id} entry={opened.entry} {...opened.dialog} />
      )}
      {opened?.deed === 'remove' && (
        <DeletingDialog
          key={opened.opening}
          {...opened.dialog}
          id="myModalDeleteStage"
          confirmClass="delete_line_submit"
          name={opened.entry.name}
          title={t('settings.line_sil_title')}
          question={t('settings.line_sil')}
          remove={save => save(facts.removeStage, [_id, opened.entry._id], { done: 'settings.merhele_silindi' })}
        />
      )}
    </section>
  )
})

interface StageButtonProps {
  name: string
  text: TextKey
  /**
   * Its name goes into the aria-label, as the buttons would otherwise sound the same in each row.
   */
  stage: Stage
  icon: typeof IconPencil
  onClick(): void
}

/**
 * A component of its own because useMeant is a hook: called inside the map over the stages, the
 * number of hooks would change with the number of stages.
 */
function StageButton({ name, text, stage, icon: Icon, onClick }: StageButtonProps) {
  // The text stands for what the button does now. For the archive button it switches between
  // 'in_archive' and 'out_archive'; for the other two it stays the same.
  const isMeant = useMeant(text)
  return (
    <ActionIcon
      className={name}
      title={t(text)}
      aria-label={`${t(text)}: ${stage.name}`}
      onClick={() => isMeant() && onClick()}
    >
      <Icon />
    </ActionIcon>
  )
}
