/*
 * Asks for confirmation before everything is removed through removeAllNotify, which takes no
 * arguments. Whether the dialog is open is the parent's state: opened and onClose go through to
 * ConfirmDialog untouched.
 */
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { observer } from 'mobx-react-lite'

interface DeleteAllNotificationsProps {
  opened: boolean
  onClose(): void
}

export const DeleteAllNotifications = observer(function DeleteAllNotifications(props: DeleteAllNotificationsProps) {
  const { save } = useSave()
  return (
    <ConfirmDialog
      {...props}
      title={t('menu.deleteAllNotifications')}
      confirm={t('menu.hamisin_sil')}
      onConfirm={() => save('removeAllNotify', [])}
    >
      {t('cannotRevert')}
    </ConfirmDialog>
  )
})
