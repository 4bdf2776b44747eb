import { AccessRights, GroupAccessEntry } from 'model/accounts/groupAccess'
import { done, method, publication } from 'model/platform/contract'
import { Id, list } from 'model/platform/schema'
import { UserGroupRecord } from 'model/record/dictionaries'
import { EntryName } from 'model/record/entryMethods'
import { z } from 'zod'

export const groupMethods = {
  /** Whether another group has this name; its own id where it has one. */
  existGroupName: method([EntryName, Id.optional()], z.boolean()),
  /** The id comes from the form, so that a group that is sent twice is stored once. */
  addNewGroup: method([EntryName, AccessRights, Id], done),
  /** Takes the changed ticks alone. */
  editUserGroup: method([Id, EntryName, list(GroupAccessEntry)], done),
  /** Its people and all records that were for it go to another group. */
  delete_user_group: method([Id, Id], done),
}

export const groupPublications = {
  editGroupSubscribe: publication([Id], { edited_group: UserGroupRecord }),
}
