import { currentUser } from 'client/platform/account'
import { lazy } from 'client/platform/lazy'
import { currentRights } from 'client/platform/rights'
import type { CardTab, OpenCard } from 'client/record/card/cardSpec'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { canSeeCallHistory } from 'model/accounts/userHelpers'

const CallsTab = lazy(() => import('./CallsTab'), 'CallsTab')

/** Calls with the numbers of a record, and how many of them somebody has missed. */
export const callsTab = ({ facts, record, messageCounts }: OpenCard): CardTab[] =>
  canSeeCallHistory(currentUser()!, currentRights())
    ? [
        {
          paneId: 'tab-18',
          text: 'callHistory',
          // "0" would say that there are no calls.
          count: messageCounts.missedCalls || undefined,
          isNew: true,
          draw: () => <CallsTab kind={facts.kind} id={record._id} waiting={<SkeletonRows />} />,
        },
      ]
    : []
