/*
 * Offers mail, text messages and deletion for the ticked rows of a list, each only if the list's
 * spec has it and the user may use it. Deleting takes two steps: the button hands the rows then in
 * view to `open`, and the dialog counts, names and finally removes exactly those. The selection is
 * cleared once the removal has succeeded.
 */
import { Button } from '@mantine/core'
import { IconTrash } from '@tabler/icons-react'
import { currentUser } from 'client/platform/account'
import { showAlert } from 'client/platform/alerts'
import { can } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { useOpened } from 'client/record/entries/useOpened'
import { firstOf } from 'client/record/names'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { observer } from 'mobx-react-lite'
import { canSendEmail } from 'model/accounts/userHelpers'
import { nameOf, recordKinds } from 'model/record/recordKinds'
import type { AnyRow } from './cells'
import type { ListSpec, OpenList } from './listSpec'
import { SelectionBar } from './SelectionBar'

interface BulkActionsProps {
  spec: Pick<ListSpec<AnyRow>, 'kind' | 'removeMethod' | 'removed' | 'Remains' | 'Email' | 'EmailDialog' | 'Sms'>
  list: OpenList
}

/** What can be done with the ticked rows. */
export const BulkActions = observer(function BulkActions({ spec, list }: BulkActionsProps) {
  const { selection } = list.search
  const { save } = useSave()
  // The question is about what was ticked then, whatever colleagues do to the list.
  const { opened, open } = useOpened<AnyRow[]>()
  // Empty while no question is open. The count, the name and the ids sent all come from here and
  // not from `chosen`, so they agree even if the list changes behind the dialog.
  const asked = opened?.entry ?? []
  const { Remains, Email, EmailDialog, Sms } = spec
  // Needs a signed-in user: the `!` only quiets the type checker, and `user.profile` is read
  // below.
  const user = currentUser()!
  // Only what is in view: a ticked row may have moved to another page meanwhile.
  const chosen = list.rows.filter(row => selection.has(row._id))
  // Empties the whole selection, also ticks that are not in view. With five ticked and three on
  // this page, the bar says 3 and three are deleted, but all five ticks go.
  const clear = () => selection.clear()

  const { removeMethod, removed } = spec
  const remove = () =>
    save(removeMethod!, [asked.map(({ _id }) => _id)], {
      after(count) {
        clear()
        // A spec without this text removes its rows without a message.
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
          name={firstOf(asked.map(row => nameOf(spec.kind, row)))}
          confirm={t('delete')}
          onConfirm={remove}
        >
          {t('cannotRevert')}
          {Remains && <Remains ids={asked.map(({ _id }) => _id)} />}
        </ConfirmDialog>
      )}
    </>
  )
})
