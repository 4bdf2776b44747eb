/*
 * Joins each name of the contract in peopleMethods to the rule that answers it. Nearly all work is
 * handed on to the neighbouring modules; what is decided here is which arguments they get and
 * which rules are wrapped in slow because they wait for something. The types of answers and feeds
 * demand a rule for every entry of the contract.
 */
import { answers, feeds, slow } from 'backend/platform/answers'
import { EmployeeRow, peopleMethods, peoplePublications } from 'model/people/peopleMethods'
import { clean } from 'model/platform/schema'
import { hintTaken } from './accountRules'
import { editName, editReach, editSettings, removePhoto } from './editing'
import { addEmployee, follow, makeRoot, removeEmployee } from './employees'
import { addGoal, editGoal, formerSellers, goalsOf } from './goals'
import { SalesGoals } from './kinds'
import { profileOf } from './profile'

export const peopleAnswers = answers(peopleMethods, {
  // The three checks share one rule and differ only in the field they name, so a change to
  // hintTaken reaches them all.
  checkExistUsername: (me, typed, userId) => hintTaken(me, 'username', typed, userId),
  checkExistEmail: (me, typed, userId) => hintTaken(me, 'email', typed, userId),
  checkExistMobileNumber: (me, typed, userId) => hintTaken(me, 'mobile', typed, userId),

  addNewUser: slow(addEmployee),
  userProfileEditGeneral: editName,
  editProfileContact: editReach,
  userSettingsEdit: slow(editSettings),
  userSettingsEditChild: slow(editSettings),
  deleteUserProfileImg: removePhoto,
  changeUserRootStatus: makeRoot,
  removeUser: removeEmployee,
  // Both directions go through follow; only the last argument tells them apart.
  followThisUser: (me, id) => follow(me, id, true),
  unFollowThisUser: (me, id) => follow(me, id, false),

  'add.salesGoal': addGoal,
  'edit.salesGoal': editGoal,
  'delete.userGoal': (me, id) => me.needsRoot().remove(SalesGoals, id),
})

export const peopleFeeds = feeds(peoplePublications, {
  allCompaniesUser: me => ({
    users: me
      .needs('users', 'list')
      .colleagues()
      .map(user => clean(EmployeeRow, user)),
  }),
  thisUserSubscribe: profileOf,
  'all.salesGoal': (me, userId) => ({ salesGoal: goalsOf(me, userId), former_sellers: formerSellers(me) }),
})
