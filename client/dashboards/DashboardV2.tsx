import { observer } from 'mobx-react-lite'
import { fullName } from 'model/userHelpers'
import { Link } from 'react-router'
import { currentUser } from '../platform/account'
import { Page } from '../ui/Page'
import { Panel } from '../ui/Panel'

/** Where the login leads. */
export const DashboardV2 = observer(function DashboardV2() {
  const user = currentUser()
  return (
    <Page title={user && fullName(user)}>
      <Panel>
        <Link to="/contacts">Contacts</Link>
      </Panel>
    </Page>
  )
})
