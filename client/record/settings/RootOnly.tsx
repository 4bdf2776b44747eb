import { t } from 'client/platform/texts'
import { Notice } from 'client/ui/Notice'
import { observer } from 'mobx-react-lite'

/** Settings alone do not suffice: whoever gives rights could give them to himself. */
export const RootOnly = observer(function RootOnly() {
  return <Notice title={t('icaze_yoxdur')} />
})
