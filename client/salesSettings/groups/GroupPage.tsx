/*
 * Adds or edits a group: its name and the access rights that its people get. The two pages wait
 * for their subscriptions and then hand over to one form, which counts as new when it gets no
 * group. In the form the stored rights are merged with the local ticks on each render, and the
 * difference between the two drives the counter, the dots in the matrix and what an edit sends.
 * Saving marks the form as done before it leaves for the list, so that the guard against lost
 * changes lets it go.
 */
import { isRoot } from 'client/platform/account'
import { useAnswer } from 'client/platform/answer'
import { call, useSubscription } from 'client/platform/connection'
import { isDesktop } from 'client/platform/device'
import { go, route } from 'client/platform/route'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { RootOnly } from 'client/record/settings/RootOnly'
import { AppNotFound } from 'client/ui/AppNotFound'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { LimitedText } from 'client/ui/LimitedText'
import { Page } from 'client/ui/Page'
import { SaveButton } from 'client/ui/SaveButton'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { finishTyping } from 'client/ui/typing'
import { observer } from 'mobx-react-lite'
import type { GroupAccessEntry } from 'model/accounts/groupAccess'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { newId } from 'model/platform/ids'
import type { CustomFieldSettings } from 'model/record/customFields'
import type { UserGroupRecord } from 'model/record/dictionaries'
import { accessRows, changedAccess, withChanges } from 'model/salesSettings/accessRows'
import { useRef, useState } from 'react'
import styles from './GroupPage.module.css'
import { RightsMatrix } from './RightsMatrix'

export const NewGroup = observer(function NewGroup() {
  // Called before the root check, since hooks may not be skipped between renders.
  const { ready, docs: ownFields } = useSubscription('customFieldsForGroup')
  if (!isRoot()) return <RootOnly />
  return ready ? <GroupForm ownFields={ownFields} /> : <SkeletonRows />
})

export const GroupPage = observer(function GroupPage() {
  const { id = '' } = route.params
  const fields = useSubscription('customFieldsForGroup')
  // Without root rights or an id it passes false in place of a subscription name; the hook itself
  // still has to be called on each render.
  const groups = useSubscription(isRoot() && id ? 'editGroupSubscribe' : false, id)
  if (!isRoot()) return <RootOnly />
  const group = groups.docs.find(({ _id }) => _id === id)
  // Both must be ready before a missing group means anything. Without this wait, AppNotFound would
  // show while the group is still on its way.
  if (!fields.ready || !groups.ready) return <SkeletonRows />
  // The key mounts a new form when the address moves to another group, so a typed name and ticks
  // don't spill from one group into the next.
  return group ? <GroupForm key={id} group={group} ownFields={fields.docs} /> : <AppNotFound />
})

interface GroupFormProps {
  /** Left out: a new one. */
  group?: UserGroupRecord
  ownFields: readonly CustomFieldSettings[]
}

/** The name of a group and what it may do. It holds the changes alone, so what a colleague changes meanwhile is seen. */
const GroupForm = observer(function GroupForm({ group, ownFields }: GroupFormProps) {
  const { busy, save } = useSave()
  // Only the value from the first render is kept, so each attempt to save the same new group sends
  // the same id.
  const id = useRef(newId())
  // A ref and not state, because LeaveGuard must read the new value right after it is set, before
  // another render.
  const isDone = useRef(false)
  // Undefined means untouched, and the stored name shows through. An emptied field is '' and stays
  // empty, since ?? passes over only null and undefined.
  const [typedName, setTypedName] = useState<string>()
  // The difference from the stored rights, worked out again after each tick from the rows on
  // screen plus that tick.
  const [ticked, setTicked] = useState<GroupAccessEntry[]>([])
  const [isTaken, setTaken] = useState(false)
  const [isEmpty, setEmpty] = useState(false)

  // These three lines depend on each other in this order: the rights as stored, the same with the
  // local ticks laid over them, and what differs between the two.
  const stored = accessRows(ownFields, group?.access)
  const rows = withChanges(stored, ticked)
  const changes = changedAccess(stored, rows)
  const name = typedName ?? group?.name ?? ''
  const isRenamed = name !== (group?.name ?? '')
  // Counts single flags, not sections. One section with two changed actions and one changed field,
  // plus a new name, gives 2 + 1 + 1 = 4.
  const count =
    changes.reduce(
      (sum, { actions, fields = {} }) => sum + Object.keys(actions).length + Object.keys(fields).length,
      0,
    ) + Number(isRenamed)

  // The checks run from cheap to dear: a blank or unchanged name answers false without a call to
  // the server. The id of the group goes along when there is one.
  useAnswer(async () => !!name.trim() && isRenamed && (await call('existGroupName', name, group?._id)), setTaken, [
    name,
  ])

  const options = {
    done: group ? 'settings.redakte_edildi' : 'settings.elave_edildi',
    // The name may be taken between the check while typing and the save. Returning true marks that
    // refusal as dealt with here, by the error at the name; other errors return false.
    refused({ error }: { error: unknown }) {
      setTaken(error === TolvanErrorReasons.nameExists)
      return error === TolvanErrorReasons.nameExists
    },
    after() {
      // Has to come before go(): the count may still be above zero here, and the guard would take
      // the form for unsaved.
      isDone.current = true
      void go('/groups')
    },
  } as const
  async function submit() {
    setEmpty(!name.trim())
    // Any failed condition puts the cursor in the name field and saves nothing. finishTyping comes
    // last, so it is awaited only when the name has passed the other two.
    if (!name.trim() || isTaken || !(await finishTyping())) return document.getElementById('groupname')?.focus()
    // An edit sends the differences alone, while a new group sends all its rows and the id made
    // above.
    if (group) void save('editUserGroup', [group._id, name, changes], options)
    else void save('addNewGroup', [name, rows, id.current], options)
  }

  return (
    <Page
      form="table"
      className={styles.page}
      title={t(group ? 'settings.users_group_edit_title' : 'settings.users_group_add_title')}
      actions={
        <LimitedText
          id="groupname"
          className={`${styles.name} ${group ? 'groupnameEdit' : ''}`}
          name={group ? 'new_group_name' : 'groupname'}
          label={t('settings.name_group')}
          required
          maxLength={100}
          autoFocus={!group && isDesktop()}
          value={name}
          error={(isEmpty && t('settings.ad_bos_ola_bilmez')) || (isTaken && t('settings.bu_grup_adi_movcuddur'))}
          onChange={event => {
            setTypedName(event.currentTarget.value)
            setEmpty(false)
          }}
          onKeyDown={event => event.key === 'Enter' && submit()}
        />
      }
      foot={
        (!group || count > 0) && (
          <>
            <SaveButton id={group ? 'button_edit' : 'button_add'} busy={busy} onClick={submit}>
              {t(group ? 'settings.edit' : 'users.add')}
            </SaveButton>
            {group && <span className={styles.count}>{t('unsavedChanges', { count })}</span>}
          </>
        )
      }
    >
      <LeaveGuard isTyped={() => count > 0 && !isDone.current} />
      <RightsMatrix
        rows={rows}
        changes={group ? changes : []}
        ownFields={ownFields}
        onEnter={submit}
        onChange={changed => setTicked(changedAccess(stored, withChanges(rows, [changed])))}
      />
    </Page>
  )
})
