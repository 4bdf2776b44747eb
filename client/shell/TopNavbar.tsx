import { Button } from '@mantine/core'
import { observer } from 'mobx-react-lite'
import { logout } from '../activity/push'
import { useSubscription } from '../platform/connection'
import { t } from '../platform/texts'

export const TopNavbar = observer(function TopNavbar({ onToggleMenu }: { onToggleMenu(): void }) {
  useSubscription('thisUserCompany')
  useSubscription('thisComaniesResponsibleUsers')
  return (
    <header>
      <Button variant="subtle" onClick={onToggleMenu}>
        ☰
      </Button>
      <Button variant="subtle" onClick={() => void logout()}>
        {t('accounts.log_out')}
      </Button>
    </header>
  )
})
