import { currentUser } from 'client/platform/account'
import { SipSettings } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { currentRights } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { AppNotFound } from 'client/ui/AppNotFound'
import { observer } from 'mobx-react-lite'
import { canSeeCallHistory } from 'model/accounts/userHelpers'
import { shownNumber } from 'model/platform/phones'
import { Call_History_Limit, type CallRow, type CallSearch } from 'model/telephony/callHistory'
import { isUnreadCall } from 'model/telephony/telephony'
import { CallLine, callColumns } from './callColumns'
import { callSearch, callSearchMinimal } from './callSearch'
import { NumberListPage, useLedSearch } from './NumberListPage'
import { customersOf } from './numberCells'
import { TodaysCalls } from './TodaysCalls'

export const CallHistory = observer(function CallHistory() {
  return canSeeCallHistory(currentUser()!, currentRights()) ? <Calls /> : <AppNotFound />
})

/** The company's calls, or one's own, the newest first. */
const Calls = observer(function Calls() {
  const hasFewFacts = SipSettings.findOne()?.provider === 'sip1'
  const { search, linked } = useLedSearch(hasFewFacts ? callSearchMinimal : callSearch, 'callId')
  const searchQuery = (search.criteria ?? {}) as CallSearch
  const calls = useSubscription('callHistory', {
    ...{ searchQuery, pageNum: search.page, limit: Call_History_Limit, callId: linked },
  })
  const { save } = useSave()
  return (
    <NumberListPage<CallRow>
      title={t('callHistory')}
      search={search}
      rows={calls}
      columns={attach => callColumns({ attach })}
      isNew={isUnreadCall}
      idOf={({ _id }) => _id}
      phoneItem={call => {
        const [first, second] = [...customersOf('contact', call), ...customersOf('company', call)]
        const number = shownNumber(call.number)
        return {
          title: first?.name ?? number,
          about: <CallLine call={call} other={first && (second?.name ?? number)} />,
          date: call.createdAt,
        }
      }}
      actions={<TodaysCalls />}
      onRead={ids => void save('read.missedCall', [ids])}
      onReadAll={() => void save('read.allMissedCall', [searchQuery])}
    />
  )
})
