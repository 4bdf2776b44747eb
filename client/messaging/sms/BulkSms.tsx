import { Button } from '@mantine/core'
import { IconMessage } from '@tabler/icons-react'
import { listDialog, seesReach } from 'client/messaging/listDialog'
import { lazy } from 'client/platform/lazy'
import { t } from 'client/platform/texts'
import type { OpenList } from 'client/record/list/listSpec'
import { ToolButton } from 'client/record/list/ToolButton'
import { useEver } from 'client/ui/useLast'
import { observer } from 'mobx-react-lite'

const SmsDialog = lazy(() => import('./SmsDialog'), 'SmsDialog')

const writing = listDialog()

/** Writes to everybody who is ticked. The dialog belongs to the button below, which stays when the ticks go. */
export const BulkSms = observer(function BulkSms({ list }: { list: OpenList }) {
  if (!seesReach(list.search, 'phones')) return null
  return (
    <Button variant="subtle" color="gray" leftSection={<IconMessage />} onClick={() => writing.openOver(list.search)}>
      {t('sms.smsService')}
    </Button>
  )
})

/** Writes to all whom the list has found, without a tick. */
export const SmsToAll = observer(function SmsToAll({ list }: { list: OpenList }) {
  const isOpen = writing.isOpenOver(list.search)
  const wasOpened = useEver(isOpen)
  if (!seesReach(list.search, 'phones')) return null
  return (
    <>
      <ToolButton
        icon={IconMessage}
        label={t('sms.smsService')}
        isOpen={isOpen}
        onClick={() => writing.openOver(list.search)}
      />
      {wasOpened && <SmsDialog list={list} opened={isOpen} onClose={writing.close} />}
    </>
  )
})
