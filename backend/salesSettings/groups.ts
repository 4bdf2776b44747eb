/*
 * Answers the calls that add, change and delete user groups, and feeds a single group to its
 * editing page, all of it only after needsRoot. Names are compared folded, so letter case does not
 * make a second name. A deletion is lasting work: references move to the target group first, and
 * only the last step removes the group.
 */
import { answers, atMostOne, feeds } from 'backend/platform/answers'
import { UserGroups } from 'backend/platform/kinds'
import { replacements } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { lasting } from 'backend/platform/portions'
import { happened } from 'backend/record/happened'
import { CustomFieldsOf } from 'backend/record/kinds'
import { CallError } from 'live/CallError'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { fold } from 'model/platform/letters'
import { accessRows, withChanges } from 'model/salesSettings/accessRows'
import { groupMethods, groupPublications } from 'model/salesSettings/groupMethods'

const isTaken = (me: Me, name: string, id?: string) =>
  me.find(UserGroups).some(group => group._id !== id && fold(group.name) === fold(name))

function checkName(me: Me, name: string, id: string) {
  if (isTaken(me, name, id)) throw new CallError(TolvanErrorReasons.nameExists)
}

export const groupAnswers = answers(groupMethods, {
  existGroupName: (me, name, id) => isTaken(me.needsRoot(), name, id),
  addNewGroup(me, name, access, _id): true {
    // The group's own id is left out of the comparison, so a repeated call is not refused because
    // of the name it stored the first time.
    checkName(me.needsRoot(), name, _id)
    // Sent again after a lost answer, perhaps with corrections.
    if (me.get(UserGroups, _id)) return me.change(UserGroups, _id, { name, access })
    me.insert(UserGroups, { _id, name, access })
    happened(me, { type: 'user_group', action: 'add', name })
    return true
  },
  editUserGroup(me, id, name, changes): true {
    const group = me.needsRoot().wants(UserGroups, id)
    if (name !== group.name) checkName(me, name, id)
    // The changes are laid over the rights as stored now, not as the caller saw them, so what
    // somebody else changed meanwhile stays.
    const access = withChanges(accessRows(me.find(CustomFieldsOf), group.access), changes)
    me.change(UserGroups, id, { name, access })
    happened(me, { type: 'user_group', action: 'edit', name })
    return true
  },
  delete_user_group: lasting('delete_user_group', (me, id: string, target: string) => {
    // The name is kept for the entry that is written once the group is gone.
    const { name } = me.needsRoot().wants(UserGroups, id)
    if (target === id) throw new CallError(TolvanErrorReasons.noObjectFound)
    // The target must exist before anything is moved to it.
    me.wants(UserGroups, target)
    return {
      changes: () => replacements(me, UserGroups, id, target),
      last() {
        const { standsFor = [] } = me.wants(UserGroups, id)
        const others = me.wants(UserGroups, target).standsFor ?? []
        // Whatever the deleted group stood for passes on too: a group standing for x, deleted in
        // favour of one standing for y, leaves y, x and its own id.
        me.change(UserGroups, target, { standsFor: [...others, ...standsFor, id] })
        me.remove(UserGroups, id)
        happened(me, { type: 'user_group', action: 'del', name })
        return true
      },
    }
  }),
})

export const groupFeeds = feeds(groupPublications, {
  editGroupSubscribe: (me, id) => ({ edited_group: atMostOne(me.needsRoot().get(UserGroups, id)) }),
})
