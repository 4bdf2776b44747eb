/*
 * Shows the calls of one record page by page, with a button that marks the unread ones as read and
 * a dialog for a single call. The rows come from a subscription that depends on the record and on
 * the page number, and shownPage cuts them to what the page shows. The table, the unread ids and
 * the open dialog work from that same array, so they agree after each update. Both ways of marking
 * a call as read end in the same save.
 */
import { Button } from '@mantine/core'
import { IconEye } from '@tabler/icons-react'
import { useSubscription } from 'client/platform/connection'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { asItIsNow, useOpened } from 'client/record/entries/useOpened'
import { ListTable } from 'client/record/list/ListTable'
import { PageSteps } from 'client/record/list/PageSteps'
import { EmptyState } from 'client/ui/EmptyState'
import { observer } from 'mobx-react-lite'
import { shownPage } from 'model/platform/pages'
import type { OwnerKind } from 'model/record/recordKinds'
import { Call_History_Limit, type CallRow } from 'model/telephony/callHistory'
import { isUnreadCall } from 'model/telephony/telephony'
import { useState } from 'react'
import styles from './CallsTab.module.css'
import { callColumnsOnCard, callItem } from './callColumns'
import { NumberDialog } from './NumberDialog'

interface CallsTabProps {
  kind: OwnerKind
  id: string
}

/** The calls of a record's card. */
export const CallsTab = observer(function CallsTab({ kind, id }: CallsTabProps) {
  const [pageNum, setPage] = useState(1)
  // Made once and kept, as its setter is dropped: the table gets the same object at each render.
  const [place] = useState(() => ({ page: 1, scrollTop: 0 }))
  const calls = useSubscription('callHistoryByNumber', { kind, id, pageNum, limit: Call_History_Limit })
  const { busy, save } = useSave()
  const { ready, isChanging, error, keepStill } = calls
  const { rows: docs, hasNext } = shownPage(calls.docs, Call_History_Limit)
  // Just the unread calls of the page on screen; those on other pages stay unread when the button
  // is pressed.
  const unread = docs.filter(isUnreadCall).map(({ _id }) => _id)
  const columns = callColumnsOnCard(kind)
  const { opened, open } = useOpened<CallRow>()
  // The opened entry is matched with the present rows, so the dialog loses its button once the
  // call counts as read. Without an entry this is falsy and no dialog is drawn.
  const openRow = opened?.entry && asItIsNow(opened.entry, docs)
  // Takes a list for both callers: the button below the table sends the ids of the page, the
  // dialog a list of one.
  const read = (ids: string[]) => void save('read.missedCall', [ids])
  return (
    <div className={styles.calls}>
      <ListTable<CallRow>
        columns={columns}
        rows={{ docs, ready, isChanging, error, keepStill }}
        rowNames={call => ({ id: call._id, className: isUnreadCall(call) ? 'unread' : 'read' })}
        search={place}
        phoneItem={call => ({ ...callItem(call), open: () => open('show', call), isNew: isUnreadCall(call) })}
        empty={<EmptyState text={t('noEntries')} />}
      />
      <div className={styles.foot}>
        {(hasNext || pageNum > 1) && <PageSteps page={pageNum} hasNext={hasNext} onTurn={setPage} />}
        {unread.length > 0 && (
          <Button
            id="readMissedCall"
            variant="subtle"
            leftSection={<IconEye />}
            loading={busy}
            onClick={() => read(unread)}
          >
            {t('email.oxunmus')}
          </Button>
        )}
      </div>
      {opened && openRow && (
        <NumberDialog
          {...opened.dialog}
          row={openRow}
          columns={columns}
          onRead={isUnreadCall(openRow) ? () => read([openRow._id]) : undefined}
        />
      )}
    </div>
  )
})
