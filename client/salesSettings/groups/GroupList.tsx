/*
 * Shows the groups as rows with links to their edit pages, and runs the dialog that deletes one.
 * The rows come from a subscription, so the list is drawn from whatever docs it holds at the
 * moment. A click on the bin passes the row to the useOpened state, and the dialog drawn from that
 * state gets the group together with the full list. Deleting needs a second group: its id goes to
 * the server call beside the id of the deleted one. Anyone who is not root gets a notice instead
 * of the page.
 */
import { ActionIcon, Button } from '@mantine/core'
import { IconPencil, IconPlus, IconTrash } from '@tabler/icons-react'
import { isRoot } from 'client/platform/account'
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { DeletingDialog } from 'client/record/entries/DeletingDialog'
import styles from 'client/record/entries/entries.module.css'
import { useOpened } from 'client/record/entries/useOpened'
import { named } from 'client/record/fields/choices'
import { NoneYet } from 'client/record/fields/NoneYet'
import { RootOnly } from 'client/record/settings/RootOnly'
import { Ellipsis } from 'client/ui/Ellipsis'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import { Panel } from 'client/ui/Panel'
import { RowTools } from 'client/ui/RowTools'
import { SelectField } from 'client/ui/SelectField'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import type { NameRow } from 'model/record/dictionaryMethods'
import { useState } from 'react'
import { Link } from 'react-router'

/** The groups that people belong to, which decide what they may see and do. */
export const GroupList = observer(function GroupList() {
  // Both hooks stand above the isRoot check because React needs the same hooks in the same order
  // on each render; moving the early return up would break that as soon as isRoot() changed its
  // answer.
  const { ready, docs: groups } = useSubscription('user_group_settings')
  // The row in question is recognised by identity (opened.entry === group), which is how its
  // RowTools learn that their dialog is open.
  const { opened, open } = useOpened<NameRow>()
  if (!isRoot()) return <RootOnly />
  return (
    <Page title={t('users.istifadeci_kategoriyalari')} className={styles.page} actions={addButton('filled')}>
      <Panel isFlush>
        {!ready && <SkeletonRows />}
        {ready && groups.length === 0 && <EmptyState text={t('noEntries')} action={addButton('default')} />}
        <ul>
          {groups.map(group => (
            <li key={group._id} className={`users_group ${styles.entry}`}>
              <Link className={styles.name} to={`/usersgroup/${group._id}`}>
                <Ellipsis>{group.name}</Ellipsis>
              </Link>
              <RowTools isOpen={opened?.isOpen && opened.entry === group} className={styles.buttons}>
                <ActionIcon
                  component={Link}
                  className="edit_group"
                  to={`/usersgroup/${group._id}`}
                  title={t('users.edit')}
                  aria-label={`${t('users.edit')}: ${group.name}`}
                >
                  <IconPencil />
                </ActionIcon>
                <ActionIcon
                  id={group._id}
                  className="delete_group"
                  title={t('users.delete')}
                  aria-label={`${t('users.delete')}: ${group.name}`}
                  onClick={() => open('remove', group)}
                >
                  <IconTrash />
                </ActionIcon>
              </RowTools>
            </li>
          ))}
        </ul>
      </Panel>
      {opened?.entry && <GroupRemoval key={opened.opening} group={opened.entry} groups={groups} {...opened.dialog} />}
    </Page>
  )
})

/**
 * The page header draws it filled, and the empty list draws it again in the default variant.
 */
const addButton = (variant: 'filled' | 'default') => (
  <Button component={Link} to="/usersgroupadd" variant={variant} leftSection={<IconPlus />}>
    {t('users.add')}
  </Button>
)

interface GroupRemovalProps {
  group: NameRow
  /**
   * The whole list, the group being deleted included; the dialog filters that one out itself.
   */
  groups: readonly NameRow[]
  opened: boolean
  onClose(): void
}

/** Its people and records need another group, else nobody would see them any more. */
const GroupRemoval = observer(function GroupRemoval({ group, groups, ...dialog }: GroupRemovalProps) {
  // 'none' is the value of the prompt in the select and stands for no choice. The parent keys this
  // component by opened.opening, so a new key mounts it afresh and a target picked earlier is not
  // carried over.
  const [target, setTarget] = useState('none')
  const [isMissing, setMissing] = useState(false)
  // A group can't take over its own people, so it is not offered. With groups A, B and C and B
  // being deleted, the choices are A and C.
  const others = groups.filter(({ _id }) => _id !== group._id)
  // Either false or a hint that links to the page for adding a group. As an error of the select it
  // comes before the message about a missing choice, since choosing is impossible while there is
  // nothing to choose.
  const noOther = others.length === 0 && (
    <NoneYet text={t('noOtherGroup')} first={{ to: '/usersgroupadd', label: t('settings.users_group_add_title') }} />
  )
  return (
    <DeletingDialog
      {...dialog}
      id="myModalDelete"
      confirmClass="delete_user_group_button"
      title={t('settings.users_group_delete_title')}
      name={group.name}
      question={t('settings.users_group_delete')}
      isReady={() => {
        // Set on each attempt, so the error appears when the target is still 'none' and goes once
        // one is chosen. The return value tells the dialog whether it may go on to remove.
        setMissing(target === 'none')
        return target !== 'none'
      }}
      remove={save => save('delete_user_group', [group._id, target], { done: 'settings.melumat_silindi' })}
    >
      <SelectField
        id="group_for_export"
        label={t('kocurulmeli_group_sec')}
        description={t('group_silindikden_qrupun_bashqa')}
        withAsterisk
        prompt={{ value: 'none', label: t('choose_group') }}
        choices={others.map(named)}
        value={target}
        onChange={chosen => {
          // Choosing clears the error at once, without waiting for the next attempt to delete.
          setTarget(chosen)
          setMissing(false)
        }}
        error={noOther || (isMissing && t('kocurulecek_qrup_secilmelidir'))}
      />
    </DeletingDialog>
  )
})
