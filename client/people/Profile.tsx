/*
 * Shows the page of one person, found by user name, with panels about him and tabs of his work and
 * of what he follows. A single subscription brings the person, the counts and the three followed
 * lists; the page numbers of those lists are among its arguments, so turning a page asks for other
 * rows. When the person drops out of the feed, the page tells a removal and a new user name from a
 * name that nobody has. On a colleague's page there are also tools to follow him and, for an
 * administrator, to delete him or change his rights.
 */
import { currentUser, isRoot } from 'client/platform/account'
import { showAlert } from 'client/platform/alerts'
import { Users } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { go, route } from 'client/platform/route'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { ActivityTabs } from 'client/record/card/ActivityTabs'
import { isEditorTyped } from 'client/record/card/openEditors'
import { useRemoval } from 'client/record/card/useRemoval'
import { usePipelines } from 'client/record/pipelines'
import { AppNotFound } from 'client/ui/AppNotFound'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { DeleteButton } from 'client/ui/DeleteButton'
import { EmptyState } from 'client/ui/EmptyState'
import { Halves, HalvesLoading } from 'client/ui/Halves'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { SaveButton } from 'client/ui/SaveButton'
import { useMeant } from 'client/ui/useMeant'
import { observer } from 'mobx-react-lite'
import { fullName, groupId, profilePath } from 'model/accounts/userHelpers'
import type {
  FollowedCompany,
  FollowedContact,
  FollowedDeal,
  ProfileCounts,
  ProfileRow,
} from 'model/people/peopleMethods'
import { useEffect, useRef, useState } from 'react'
import { FollowPerson } from './FollowPerson'
import styles from './Profile.module.css'
import { ProfileName } from './ProfileName'
import { FiguresPanel, ReachPanel } from './profilePanels'
import { profileTabs, wantedRows } from './profileTabs'
import { SettingsPanel } from './SettingsPanel'

/** Somebody's page: who he is, what he works on and whom he follows. Without a name in the address it is one's own. */
export const Profile = observer(function Profile() {
  const username = route.params.username ?? currentUser()?.username ?? ''
  // One state for the three lists, each starting at page 1. It goes to the tabs together with its
  // setter, and what they set comes back into the subscription below.
  const [pages, setPages] = useState({ contacts: 1, companies: 1, leads: 1 })
  const feed = useSubscription(
    'thisUserSubscribe',
    username,
    wantedRows(pages, 'contacts'),
    wantedRows(pages, 'companies'),
    wantedRows(pages, 'leads'),
  )
  useSubscription('user_group_settings')
  useSubscription('thisComaniesResponsibleUsers')
  usePipelines('deal')
  // Undefined while loading and for a name that finds nobody. The hooks that follow must cope with
  // that, as they have to run before the early returns.
  const [person] = feed.docs as ProfileRow[]
  // The id falls back to an empty string just to keep the hook callable without a person; `remove`
  // is handed on only further down, where a person exists.
  const { isLeaving, remove } = useRemoval({
    method: 'removeUser',
    args: [person?._id ?? ''],
    done: 'profile.profil_silindi',
    listPath: '/users',
  })

  const isRenamed = useRenaming(username, person)

  // The order matters. During a removal or a renaming the feed is ready but has no person, and
  // without the second test the page would flash "not found" before it moves on.
  if (!feed.ready || (!person && (isLeaving || isRenamed))) return <HalvesLoading />
  if (!person) return <AppNotFound />
  // The `!` relies on a ready feed with a person also carrying his counts.
  const counts = feed.documents<ProfileCounts>('profile_counts')[0]!
  const tabs = profileTabs({
    person,
    counts,
    contacts: feed.documents<FollowedContact>('contact_profile_data'),
    companies: feed.documents<FollowedCompany>('company_profile_data'),
    deals: feed.documents<FollowedDeal>('lead_profile_data'),
    pages,
    onTurn: setPages,
  })
  // The tools are left out on one's own page, so nobody deletes himself or changes his own rights
  // from here. The guard lets go while a removal is leading away, since text typed about a deleted
  // person should not hold the page. Without tabs and without a group there is a hint in place of
  // the activities.
  return (
    <Page
      form="columns"
      title={<ProfileName person={person} />}
      tab={fullName(person)}
      tools={person._id !== currentUser()?._id && <ColleagueTools person={person} onDelete={remove} />}
    >
      <LeaveGuard isTyped={() => !isLeaving && isEditorTyped()} />
      <Halves
        about={
          <>
            <FiguresPanel counts={counts} />
            <ReachPanel person={person} />
            <SettingsPanel person={person} />
          </>
        }
      >
        {tabs.length > 0 || groupId(person) ? (
          <ActivityTabs tabs={tabs} selectId="tabs_phone" />
        ) : (
          <EmptyState text={t('users.noGroupAbout')} />
        )}
      </Halves>
    </Page>
  )
})

/** The open page of somebody who gets another user name goes on under that. */
function useRenaming(username: string, person: ProfileRow | undefined): boolean {
  // Remembers the last person who matched the address. A ref is enough, because it is read in the
  // same render and need not cause another.
  const shown = useRef(person)
  if (person?.username === username) shown.current = person
  // True when the person has gone but was shown under this very name. A wrong address never had
  // anybody, so it stays false there and the page can say "not found".
  const wasHere = !person && shown.current?.username === username
  // Say the address has 'ada' and person 7 was shown. He becomes 'ada2', the feed for 'ada' is
  // empty, Users still finds 7, and the name is 'ada2', so the result is true. Once the address
  // says 'ada2' both names agree and it is false again. For a deleted person Users finds nothing,
  // and the old name stays.
  const name = (wasHere && Users.get(shown.current!._id)?.username) || username
  // Moving is a side effect and so waits until after the render. `replace` keeps the old address
  // out of the history, where going back would lead to a name that no longer finds him.
  useEffect(() => {
    if (name !== username) void go(profilePath(name), { replace: true })
  }, [name, username])
  return name !== username
}

interface ColleagueToolsProps {
  person: ProfileRow
  /** `false` when he is still there. */
  onDelete(): Promise<boolean>
}

const ColleagueTools = observer(function ColleagueTools({ person, onDelete }: ColleagueToolsProps) {
  return (
    <>
      {isRoot() && (
        <>
          <DeleteButton
            text={t('profile.sil')}
            className={styles.delete}
            id="myModalDeleteProfile"
            confirmId={person._id}
            confirmClass="removeUser"
            title={t('profile.profile_delete_title')}
            name={fullName(person)}
            onConfirm={onDelete}
          >
            {t('profile.profile_delete_text')} {t('users.recordsStay')}
          </DeleteButton>
          <RootButton person={person} />
        </>
      )}
      <FollowPerson id={person._id} name={fullName(person)} data-fills />
    </>
  )
})

/** Asks before it gives somebody every right; what it takes away can be given again. */
const RootButton = observer(function RootButton({ person }: { person: ProfileRow }) {
  const { busy, save } = useSave()
  const [isAsking, setAsking] = useState(false)
  // Hides the imported isRoot() within this component: here it is the flag of the person shown,
  // not the right of the one who looks.
  const { isRoot } = person.profile
  const isMeant = useMeant(isRoot)
  const change = (wanted: boolean) => save('changeUserRootStatus', [person.username, wanted])

  // Passes the outcome on to the dialog as well, and announces the new administrator only after
  // the save has succeeded.
  async function give() {
    const isGiven = await change(true)
    if (isGiven) showAlert('success', t('users.isAdministrator', { name: fullName(person) }))
    return isGiven
  }

  // A click does nothing unless isMeant() agrees. Taking the right away then saves at once, while
  // giving it just opens the dialog, whose confirmation calls give().
  return (
    <>
      <SaveButton
        variant="default"
        className="changeUserRootStatus"
        busy={busy}
        data-fills
        onClick={() => isMeant() && (isRoot ? change(false) : setAsking(true))}
      >
        {t(isRoot ? 'make_simple_user' : 'make_root_user')}
      </SaveButton>
      <ConfirmDialog
        opened={isAsking}
        onClose={() => setAsking(false)}
        title={t('make_root_user')}
        name={fullName(person)}
        confirm={t('make_root_user')}
        isHarmless
        onConfirm={give}
      >
        {t('users.administratorMay')}
      </ConfirmDialog>
    </>
  )
})
