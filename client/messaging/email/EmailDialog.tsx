/*
 * Lets someone write one mail to the records ticked in a list. The ticked ids go into a
 * subscription that brings their addresses; each address is paired with the id of its record, and
 * these pairs reach the form as its known receivers. The cross and the close button both throw the
 * draft away and give a fresh form, while a sent mail clears the ticks and closes the dialog.
 */
import { Button } from '@mantine/core'
import { whyNobody } from 'client/messaging/listDialog'
import { NobodyReached } from 'client/messaging/Receivers'
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import type { OpenList } from 'client/record/list/listSpec'
import { useTicked } from 'client/record/list/selection'
import { Dialog } from 'client/ui/Dialog'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { forgetDraft } from 'client/ui/useDraft'
import { observer } from 'mobx-react-lite'
import type { OwnerKind } from 'model/record/recordKinds'
import { useState } from 'react'
import { EmailForm } from './EmailForm'

interface EmailDialogProps {
  list: OpenList
  opened: boolean
  onClose(): void
}

/** Writes to the ticked records of a list: each address gets a mail of its own. */
export const EmailDialog = observer(function EmailDialog({ list, opened, onClose }: EmailDialogProps) {
  const { search } = list
  const kind = search.kind as OwnerKind
  const ids = useTicked(list, opened)
  const { ready, isChanging, docs } = useSubscription('reach', kind, ids)
  // Until theirs are there, those of the last ones would stand there.
  const known = (isChanging ? [] : docs).flatMap(({ _id, emails }) => emails.map(email => ({ _id, email })))
  // One draft for each kind of record: two lists of the same kind share it.
  const draft = `emails ${kind}`
  const [round, setRound] = useState(0)
  /** Closed in any other way, it keeps what was written. */
  function startOver() {
    forgetDraft(draft)
    // The round is the key of the form, so going from 0 to 1 remounts it and drops its state. The
    // stored draft is forgotten first.
    setRound(round + 1)
  }
  // Two ticked records without an address say that nobody is reached; no ticks, or an answer still
  // under way, say nothing.
  const isNobody = ready && !isChanging && ids.length > 0 && known.length === 0
  return (
    <Dialog
      id="sendEmailModal"
      size={720}
      title={t('composeMail')}
      opened={opened}
      onClose={onClose}
      cross={{ id: 'emailModalClose', onClick: startOver }}
      keepsContent
    >
      {isNobody && <NobodyReached>{whyNobody(kind, 'emails')}</NobodyReached>}
      <EmailForm
        key={round}
        kind={kind}
        known={known}
        records={ids}
        isBulk
        draft={draft}
        guard={isTyped => <LeaveGuard isTyped={isTyped} />}
        onSent={() => {
          search.untick()
          onClose()
        }}
        beside={
          <Button
            id="emailModalImtina"
            variant="default"
            onClick={() => {
              startOver()
              onClose()
            }}
          >
            {t('settings.close')}
          </Button>
        }
      />
    </Dialog>
  )
})
