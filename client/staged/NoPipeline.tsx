import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { pipelineSettings } from 'client/record/pipelines'
import { observer } from 'mobx-react-lite'
import type { StagedKind } from 'model/record/recordKinds'
import { Link } from 'react-router'

/** Without a pipeline there is nothing to choose, and nothing can be added. The link leaves alone what is typed already. */
export const NoPipeline = observer(function NoPipeline({ kind }: { kind: StagedKind }) {
  return (
    <span>
      {t('board.noPipeline')}{' '}
      {can('settings', 'show') && (
        <Link to={pipelineSettings[kind]} target="_blank">
          {t('lead.qif_elave')}
        </Link>
      )}
    </span>
  )
})
