/*
 * Shows the stage of a deal or project as a select and moves the record when another one is
 * chosen. The value comes from `record` and not from a state of its own, so a failed move needs no
 * undoing. Rights and `canGoOn` decide whether the field appears and whether it can be used.
 */
import { canEdit, canSee } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { openStages, pipelineOfStage, stageOf } from 'client/record/pipelines'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { recordKinds } from 'model/record/recordKinds'
import type { StagedKind } from 'model/record/staged'
import { canGoOn, type StagedRecord, stagedFacts } from './facts'

interface StageFieldProps {
  kind: StagedKind
  record: StagedRecord
}

/** All stages of all pipelines; the present one says to which it belongs. It shows another only once the record is there. */
export const StageField = observer(function StageField({ kind, record }: StageFieldProps) {
  const { module } = recordKinds[kind]
  const { methods, texts } = stagedFacts[kind]
  const { busy, save } = useSave()
  const { _id, line = '' } = record
  // This must stay below `useSave`: React needs the same hooks at each draw, even when nothing is
  // shown.
  if (!canSee(module, 'line')) return null
  const choices = openStages(kind, line).map(stage =>
    stage.value === line ? { ...stage, label: `${stage.group}: ${stage.label}` } : stage,
  )
  return (
    <SelectField
      id="sector_select_lead"
      aria-label={t('lead.qif_merhele')}
      disabled={busy || !canGoOn(kind, record) || !canEdit(module, 'line')}
      value={line}
      choices={choices}
      nameOfMissing={stageOf(kind, line)?.name}
      onChange={next => {
        // The select yields only the stage, but the method takes its pipeline too. If none is
        // found, nothing is sent and the field keeps the present stage.
        const pipe = pipelineOfStage(kind, next)?._id
        // The stage that the record had when this was drawn goes along as the last argument.
        if (pipe) void save(methods.toStage, [{ pipe, line: next }, _id, line], { done: texts.moved })
      }}
    />
  )
})
