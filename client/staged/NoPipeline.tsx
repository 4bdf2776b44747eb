import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { NoneYet } from 'client/record/fields/NoneYet'
import { pipelineSettings } from 'client/record/pipelines'
import { observer } from 'mobx-react-lite'
import type { StagedKind } from 'model/record/recordKinds'

/** Without a pipeline there is nothing to choose, and nothing can be added. */
export const NoPipeline = observer(function NoPipeline({ kind }: { kind: StagedKind }) {
  return (
    <NoneYet
      text={t('board.noPipeline')}
      add={t('lead.qif_elave')}
      to={pipelineSettings[kind]}
      mayAdd={can('settings', 'show')}
    />
  )
})
