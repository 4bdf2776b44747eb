import { computed } from 'mobx'
import * as model from 'model/accounts/rights'
import { currentUser } from './account'
import { UserAccess } from './collections'
import { connection } from './connection'

const rights = computed((): model.Rights => {
  const user = currentUser()
  if (!user) return undefined
  if (user.profile.isRoot) return { isRoot: true }
  return connection.hasArrived('user_access') ? { isRoot: false, access: UserAccess.findOne()?.access } : undefined
})

/** What the signed-in person may do. Undefined until it is known: show that something loads. */
export const currentRights = () => rights.get()

export const can = (module: model.ModuleName, action: model.Action) => model.can(rights.get(), module, action)
export const canSee = (module: model.ModuleName, field: string) => model.canSee(rights.get(), module, field)
/** A field that the rights do not name is hidden from nobody. */
export const isHidden = (module: model.ModuleName, field: string) => model.isHidden(rights.get(), module, field)
export const canEdit = (module: model.ModuleName, field: string) => model.canEdit(rights.get(), module, field)
