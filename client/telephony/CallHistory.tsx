/*
 * Shows the call history page by page to those who may see it, and a not-found page to others.
 * CallHistory settles access and the set of search controls; Calls turns the search into a
 * subscription and hands the rows to NumberListPage, together with the ways to mark calls as read.
 * Problems of the telephone connection appear as a notice on the same page.
 */
import { currentUser, isRoot } from 'client/platform/account'
import { SipSettings } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { currentRights } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import type { Control } from 'client/record/search/controls'
import { AppNotFound } from 'client/ui/AppNotFound'
import { observer } from 'mobx-react-lite'
import { canSeeCallHistory } from 'model/accounts/userHelpers'
import { Call_History_Limit, type CallRow, type CallSearch } from 'model/telephony/callHistory'
import { exchangeErrorKey, isUnreadCall } from 'model/telephony/telephony'
import { callColumns, callItem } from './callColumns'
import { callSearch, callSearchMinimal } from './callSearch'
import { ExchangeError } from './ExchangeError'
import { NumberListPage, useLedSearch } from './NumberListPage'
import { TodaysCalls } from './TodaysCalls'

export const CallHistory = observer(function CallHistory() {
  if (!canSeeCallHistory(currentUser()!, currentRights())) return <AppNotFound />
  // The settings may come after the page.
  const hasFewFacts = SipSettings.findOne()?.provider === 'sip1'
  // The key changes with the set of controls, so settings that arrive late mount Calls anew. Its
  // search then starts with the controls it will keep, instead of having them exchanged under a
  // state built for the others.
  return <Calls key={`${hasFewFacts}`} controls={hasFewFacts ? callSearchMinimal : callSearch} />
})

/** The company's calls, or one's own, the newest first. */
const Calls = observer(function Calls({ controls }: { controls: readonly Control[] }) {
  const { search, linked } = useLedSearch(controls, 'callId')
  // The same criteria go to the subscription and to read.allMissedCall. The latter is sent without
  // a page number: it speaks of the whole search, not of the visible page.
  const searchQuery = (search.criteria ?? {}) as CallSearch
  const calls = useSubscription('callHistory', {
    searchQuery,
    pageNum: search.page,
    limit: Call_History_Limit,
    callId: linked,
  })
  // Until the document arrives, connection is undefined; the optional access below allows for
  // that.
  const [connection] = useSubscription('companyAmiConnection').docs
  const problem = exchangeErrorKey(connection?.connectionResult)
  const { save } = useSave()
  return (
    <NumberListPage<CallRow>
      title={t('callHistory')}
      search={search}
      rows={calls}
      columns={callColumns}
      isNew={isUnreadCall}
      idOf={({ _id }) => _id}
      phoneItem={callItem}
      actions={<TodaysCalls />}
      notice={problem && <ExchangeError text={problem} />}
      missing={
        !SipSettings.findOne() && {
          text: t('telephony.notConnected'),
          page: isRoot() && '/integrations',
        }
      }
      onRead={ids => void save('read.missedCall', [ids])}
      onReadAll={() => void save('read.allMissedCall', [searchQuery])}
    />
  )
})
