import { currentUser } from 'client/platform/account'

/** Everybody his own account, and administrators that of anybody. */
export function canEditPerson({ _id }: { _id: string }): boolean {
  const user = currentUser()
  return !!user && (user.profile.isRoot || user._id === _id)
}
