import { Button } from '@mantine/core'
import { IconTrash } from '@tabler/icons-react'
import { currentUser } from 'client/platform/account'
import { showAlert } from 'client/platform/alerts'
import { can } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { useOpened } from 'client/record/entries/useOpened'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { observer } from 'mobx-react-lite'
import { canSendEmail } from 'model/accounts/userHelpers'
import { nameOf, type RecordKind, recordKinds } from 'model/record/recordKinds'
import type { AnyRow } from './cells'
import type { ListSpec, OpenList } from './listSpec'
import { SelectionBar } from './SelectionBar'

interface BulkActionsProps {
  spec: Pick<ListSpec<AnyRow>, 'kind' | 'removeMethod' | 'removed' | 'Email' | 'EmailDialog' | 'Sms'>
  list: OpenList
}

/** The first of them by name, and how many there are besides. */
function namesOf(kind: RecordKind, rows: AnyRow[]): string {
  const names = rows.slice(0, 5).map(row => nameOf(kind, row))
  const others = rows.length - names.length
  return names.join(', ') + (others > 0 ? ` +${others}` : '')
}

/** What can be done with the ticked rows. */
export const BulkActions = observer(function BulkActions({ spec, list }: BulkActionsProps) {
  const { selection } = list.search
  const { save } = useSave()
  // The question is about what was ticked then, whatever colleagues do to the list.
  const { opened, open } = useOpened<AnyRow[]>()
  const asked = opened?.entry ?? []
  const { Email, EmailDialog, Sms } = spec
  const user = currentUser()!
  // Only what is in view: a ticked row may have moved to another page meanwhile.
  const chosen = list.rows.filter(row => selection.has(row._id))
  const clear = () => selection.clear()

  const { removeMethod, removed } = spec
  const remove = () =>
    save(removeMethod!, [asked.map(({ _id }) => _id)], {
      after(count) {
        clear()
        if (removed) showAlert('success', t(removed, { count }))
      },
    })
  return (
    <>
      <SelectionBar count={chosen.length} onClear={clear}>
        {Email && canSendEmail(user) && <Email list={list} />}
        {Sms && user.profile.smsActive && <Sms list={list} />}
        {removeMethod && can(recordKinds[spec.kind].module, 'delete') && (
          <Button variant="subtle" color="red" leftSection={<IconTrash />} onClick={() => open('remove', chosen)}>
            {t('delete')}
          </Button>
        )}
      </SelectionBar>
      {EmailDialog && <EmailDialog list={list} />}
      {opened && (
        <ConfirmDialog
          {...opened.dialog}
          id="deleteButtonModal"
          confirmId="deleteItems"
          title={t('table.deleteQuestion', { count: asked.length })}
          name={namesOf(spec.kind, asked)}
          confirm={t('delete')}
          onConfirm={remove}
        >
          {t('cannotRevert')}
        </ConfirmDialog>
      )}
    </>
  )
})
