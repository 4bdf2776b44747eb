import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'

export const SupportLine = observer(() => <a href={`tel:${t('accounts.tel')}`}>{t('accounts.elaqe_nomresi')}</a>)
