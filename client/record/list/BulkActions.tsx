import { Button } from '@mantine/core'
import { IconTrash } from '@tabler/icons-react'
import { currentUser } from 'client/platform/account'
import { showAlert } from 'client/platform/alerts'
import { can } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { observer } from 'mobx-react-lite'
import { canSendEmail } from 'model/accounts/userHelpers'
import { nameOf, recordKinds } from 'model/record/recordKinds'
import { useState } from 'react'
import type { AnyRow } from './cells'
import type { ListSpec, OpenList } from './listSpec'
import { SelectionBar } from './SelectionBar'

interface BulkActionsProps {
  spec: Pick<ListSpec<AnyRow>, 'kind' | 'removeMethod' | 'removed' | 'Email' | 'EmailDialog' | 'Sms'>
  list: OpenList
}

/** How many of the records are called by name before they are deleted. */
const named = 5

/** What can be done with the ticked rows. */
export const BulkActions = observer(function BulkActions({ spec, list }: BulkActionsProps) {
  const { selection } = list.search
  const { save } = useSave()
  const [isAsking, setAsking] = useState(false)
  /** What the question was about stays so, whatever colleagues do to the list. */
  const [asked, setAsked] = useState({ ids: [] as string[], names: '' })
  const { Email, EmailDialog, Sms } = spec
  const user = currentUser()!
  // Only what is in view: a ticked row may have moved to another page meanwhile.
  const chosen = list.rows.filter(row => selection.has(row._id))
  const ids = chosen.map(row => row._id)
  const clear = () => selection.clear()

  function ask() {
    const names = chosen.map(row => nameOf(spec.kind, row))
    const others = names.length - named
    setAsked({ ids, names: `${names.slice(0, named).join(', ')}${others > 0 ? ` +${others}` : ''}` })
    setAsking(true)
  }
  const { removeMethod, removed } = spec
  const remove = () =>
    save(removeMethod!, [asked.ids], {
      after(count) {
        clear()
        if (removed) showAlert('success', t(removed, { count }))
      },
    })
  return (
    <>
      <SelectionBar count={ids.length} onClear={clear}>
        {Email && canSendEmail(user) && <Email list={list} />}
        {Sms && user.profile.smsActive && <Sms list={list} />}
        {removeMethod && can(recordKinds[spec.kind].module, 'delete') && (
          <Button variant="subtle" color="red" leftSection={<IconTrash size={16} stroke={1.75} />} onClick={ask}>
            {t('delete')}
          </Button>
        )}
      </SelectionBar>
      {EmailDialog && <EmailDialog list={list} />}
      <ConfirmDialog
        id="deleteButtonModal"
        confirmId="deleteItems"
        opened={isAsking}
        onClose={() => setAsking(false)}
        title={t('table.deleteQuestion', { count: asked.ids.length })}
        name={asked.names}
        confirm={t('delete')}
        onConfirm={remove}
      >
        {t('cannotRevert')}
      </ConfirmDialog>
    </>
  )
})
