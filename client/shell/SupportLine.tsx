import { observer } from 'mobx-react-lite'
import { t } from '../platform/texts'

export const SupportLine = observer(() => <a href={`tel:${t('accounts.tel')}`}>{t('accounts.elaqe_nomresi')}</a>)
