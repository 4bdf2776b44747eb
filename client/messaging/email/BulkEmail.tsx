/*
 * Offers a button for writing an email to the ticked entries of a list, and the dialog that it
 * opens. The two are separate components joined by one module-level state, which remembers the
 * search that the dialog was opened over.
 */
import { Button } from '@mantine/core'
import { IconMail } from '@tabler/icons-react'
import { listDialog, seesReach } from 'client/messaging/listDialog'
import { lazy } from 'client/platform/lazy'
import { t } from 'client/platform/texts'
import type { OpenList } from 'client/record/list/listSpec'
import { useEver } from 'client/ui/useLast'
import { observer } from 'mobx-react-lite'

const EmailDialog = lazy(() => import('./EmailDialog'), 'EmailDialog')

const writing = listDialog()

/** Writes to everybody who is ticked. */
export const BulkEmail = observer(function BulkEmail({ list }: { list: OpenList }) {
  if (!seesReach(list.search, 'emails')) return null
  return (
    <Button variant="subtle" color="gray" leftSection={<IconMail />} onClick={() => writing.openOver(list.search)}>
      {t('composeMail')}
    </Button>
  )
})

/** It keeps what was written until that has left. */
export const BulkEmailDialog = observer(function BulkEmailDialog({ list }: { list: OpenList }) {
  const isOpen = writing.isOpenOver(list.search)
  // Stays true after the first opening, so closing hides the dialog without unmounting it, and its
  // code is not requested before then.
  const wasOpened = useEver(isOpen)
  return wasOpened && <EmailDialog list={list} opened={isOpen} onClose={writing.close} />
})
