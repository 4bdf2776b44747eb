import { observer } from 'mobx-react-lite'
import { NavLink } from 'react-router'
import { t } from '../platform/texts'

export const Navigation = observer(function Navigation({ isNarrow }: { isNarrow: boolean }) {
  return (
    <nav hidden={isNarrow}>
      <NavLink to="/dashboardV2">{t('menu.dashboard')}</NavLink>
    </nav>
  )
})
