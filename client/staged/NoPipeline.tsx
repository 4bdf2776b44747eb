import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { NoneYet } from 'client/record/fields/NoneYet'
import { pipelineSettings } from 'client/record/pipelines'
import { observer } from 'mobx-react-lite'
import type { StagedKind } from 'model/record/recordKinds'

interface NoPipelineProps {
  kind: StagedKind
  /** Where more is to be said than that there is none. */
  text?: string
}

/** Without a pipeline there is nothing to choose, and nothing can be added. */
export const NoPipeline = observer(function NoPipeline({ kind, text = t('board.noPipeline') }: NoPipelineProps) {
  return (
    <NoneYet
      text={text}
      first={can('settings', 'show') && { to: pipelineSettings[kind], label: t('settings.pipe_add_title') }}
    />
  )
})
