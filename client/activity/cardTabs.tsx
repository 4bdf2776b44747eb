import { can } from 'client/platform/rights'
import type { CardTab } from 'client/record/card/cardSpec'
import { ActivityFeed } from './feed/ActivityFeed'

/** What happened to a record; none for who may not read the journal. */
export const historyTab = ({ record }: { record: { _id: string } }): CardTab[] =>
  can('journal', 'show')
    ? [{ paneId: 'tab-12', text: 'profile.jurnal', draw: () => <ActivityFeed record={record._id} /> }]
    : []
