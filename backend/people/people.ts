import { answers, feeds } from 'backend/platform/answers'
import { EmployeeRow, peopleMethods, peoplePublications } from 'model/people/peopleMethods'
import { clean } from 'model/platform/schema'
import { hintTaken } from './accountRules'
import { profileOf } from './profile'

export const peopleAnswers = answers(peopleMethods, {
  checkExistUsername: (me, typed, userId) => hintTaken(me, 'username', typed, userId),
  checkExistEmail: (me, typed, userId) => hintTaken(me, 'email', typed, userId),
  checkExistMobileNumber: (me, typed, userId) => hintTaken(me, 'mobile', typed, userId),
})

export const peopleFeeds = feeds(peoplePublications, {
  allCompaniesUser: me => ({
    users: me
      .needs('users', 'list')
      .colleagues()
      .map(user => clean(EmployeeRow, user)),
  }),
  thisUserSubscribe: profileOf,
})
