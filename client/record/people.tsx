import { currentUser } from 'client/platform/account'
import { Users } from 'client/platform/collections'
import { currentRights } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { fileLink } from 'client/platform/uploads'
import { Avatar, type AvatarProps } from 'client/ui/Avatar'
import { observer } from 'mobx-react-lite'
import { canSeeProfile, profilePath } from 'model/accounts/userHelpers'
import { Link } from 'react-router'
import { personName } from './names'

interface PersonProps {
  id: string | undefined
  /** What acted without a person has a name of its own. */
  name?: string
}

const nameOf = ({ id, name }: PersonProps) => name ?? (personName(id) || t('deleted_user'))

/** All who work here, by their names. */
export const everybody = () => Users.find({}, { sort: { 'profile.firstname': 1, 'profile.lastname': 1 } })

/** Where his photo lies, once he has one. */
export const photoLink = (photo: string | null | undefined) =>
  photo ? fileLink({ _id: photo, collection: 'profile_images' }, 'preview') : undefined

/** A colleague's photo, or his initials. */
export const Portrait = observer(function Portrait(person: Omit<AvatarProps, 'picture'>) {
  return <Avatar {...person} picture={photoLink(Users.get(person.id)?.profile.user_photo)} />
})

export const PersonAvatar = observer(function PersonAvatar({
  size,
  ...person
}: PersonProps & Pick<AvatarProps, 'size'>) {
  const { id = '' } = person
  const avatar = <Portrait id={id} name={nameOf(person)} size={size} />
  const profile = profileOf(id)
  // The name beside it leads there too, so the keyboard need not stop twice.
  return profile ? (
    <Link to={profile} tabIndex={-1} aria-hidden>
      {avatar}
    </Link>
  ) : (
    avatar
  )
})

/** The page of a colleague, for whoever may see it. */
export function profileOf(id = '') {
  const colleague = Users.get(id)
  const user = currentUser()
  if (colleague && user && canSeeProfile(user, currentRights(), colleague.username))
    return profilePath(colleague.username)
}

/** The name, which leads to the profile; somebody who has left is muted and has none. */
export const PersonLink = observer(function PersonLink({ className, ...person }: PersonProps & { className?: string }) {
  const profile = profileOf(person.id)
  if (profile)
    return (
      <Link to={profile} className={className}>
        {nameOf(person)}
      </Link>
    )
  return (
    <span className={className} data-gone={(!Users.get(person.id ?? '') && !person.name) || undefined}>
      {nameOf(person)}
    </span>
  )
})
