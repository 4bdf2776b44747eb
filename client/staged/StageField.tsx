/*
 * Lets somebody put a deal or project into another stage, of another pipeline too, by choosing
 * from one list. The value shown comes from the record and not from local state, so a choice
 * appears once the record has changed. The field is disabled while a move is being saved.
 */
import { useWidth } from 'client/platform/device'
import { canEdit, canSee } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { openStages, pipelineOfStage, stageOf, withPipelineOf } from 'client/record/pipelines'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { recordKinds, type StagedKind } from 'model/record/recordKinds'
import { canGoOn, type StagedRecord, stagedFacts } from './facts'

interface StageFieldProps {
  kind: StagedKind
  record: StagedRecord
}

/** All stages of all pipelines; the present one says to which it belongs. It shows another only once the record is there. */
export const StageField = observer(function StageField({ kind, record }: StageFieldProps) {
  const { module } = recordKinds[kind]
  const { methods, texts, ids } = stagedFacts[kind]
  const { busy, save } = useSave()
  const { _id, line = '' } = record
  const isPhone = useWidth() === 'narrow'
  if (!canSee(module, 'line')) return null
  // The present stage is given to both calls, so that the list can take it into account.
  const stages = withPipelineOf(line, openStages(kind, line), isPhone)
  return (
    <SelectField
      id={ids.stage}
      className="leadInfo"
      aria-label={t('lead.qif_merhele')}
      disabled={busy || !canGoOn(kind, record) || !canEdit(module, 'line')}
      value={line}
      choices={stages}
      title={stages.find(({ value }) => value === line)?.label}
      nameOfMissing={stageOf(kind, line)?.name}
      onChange={next => {
        // A choice holds only the id of the stage, so its pipeline is looked up here; if none is
        // found nothing is sent. The stage being left goes along as the last argument.
        const pipe = pipelineOfStage(kind, next)?._id
        if (pipe) void save(methods.toStage, [{ pipe, line: next }, _id, line], { done: texts.moved })
      }}
    />
  )
})
