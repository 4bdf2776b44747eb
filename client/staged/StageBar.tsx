/*
 * Draws the stages of a deal or project as a row of buttons and moves the record to the one that
 * is clicked. The stages come from stagesAround, which is told the present stage and those in
 * lineDates; rights and the state of the record then decide whether a click counts. A click goes
 * through choose to the toNextStage method.
 */
import { now } from 'client/platform/clock'
import { canEdit, canSee } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { stagesAround } from 'client/record/pipelines'
import { Ellipsis } from 'client/ui/Ellipsis'
import { useLastChoice } from 'client/ui/useLastChoice'
import { observer } from 'mobx-react-lite'
import { recordKinds, type StagedKind } from 'model/record/recordKinds'
import { daysInStage } from 'model/staged/staged'
import { canGoOn, isOpen, type StagedRecord, stagedFacts } from './facts'
import styles from './StageBar.module.css'

interface StageBarProps {
  kind: StagedKind
  record: StagedRecord
}

/** The way through the pipeline, with the days spent in each stage. One click moves the record on. */
export const StageBar = observer(function StageBar({ kind, record }: StageBarProps) {
  const { module } = recordKinds[kind]
  const { methods, texts, ids } = stagedFacts[kind]
  const { save } = useSave()
  const { busy, choose } = useLastChoice(record.line, stage =>
    save(methods.toNextStage, [record._id, stage!], { done: texts.moved }),
  )
  // Comes after the hooks, since React needs the same hooks in the same order on each rendering.
  if (!canSee(module, 'line')) return null
  const passed = record.lineDates?.map(({ line_id }) => line_id)
  const stages = stagesAround(kind, record.line, passed)
  // If the present stage is not in the list this is -1, and then no stage is marked as passed or
  // current. With 2, the first three are marked as passed, the present one among them.
  const current = stages.findIndex(({ _id }) => _id === record.line)
  const mayMove = canGoOn(kind, record) && canEdit(module, 'line')
  // Empty while the record is open; afterwards the status tells won from failed.
  const look = isOpen(record) ? '' : record.status ? 'win' : 'fail'
  const why = isOpen(record)
    ? mayMove || kind === 'deal'
      ? undefined
      : t('project_must_be_started')
    : t('stageIsLocked')

  return (
    <ol className={`leadStages open ${look} ${styles.bar}`} data-look={look} aria-busy={busy}>
      {stages.map(({ _id, name, archive }, index) => {
        // Undefined leaves the place empty, whereas 0 days is still written out.
        const days = daysInStage(record.lineDates, _id, now())
        // An archived stage is shown but cannot be entered. The button is only marked with
        // aria-disabled, which does not stop clicks, so onClick has to ask for mayGo itself.
        const mayGo = mayMove && !archive
        return (
          <li key={_id} data-passed={index <= current || undefined}>
            <button
              type="button"
              data-id={_id}
              className={mayGo ? ids.toStage : 'disabled_pointer'}
              aria-current={index === current ? 'step' : undefined}
              aria-disabled={!mayGo}
              title={why ?? (archive ? t('archived') : undefined)}
              onClick={() => mayGo && choose(_id)}
            >
              <Ellipsis className={styles.name}>{name}</Ellipsis>
              <span className={styles.days}>{days !== undefined && t('day', { count: days })}</span>
            </button>
          </li>
        )
      })}
    </ol>
  )
})
