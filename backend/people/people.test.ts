import { Deals, Users } from 'backend/platform/kinds'
import { openDemo } from 'backend/testing'
import type { CallError } from 'live/CallError'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { expect, test } from 'vitest'
import { mustBeFree, mustKeepRoot } from './accountRules'

const { callAs, personOf, publishTo, refuse } = await openDemo()
const root = personOf('demo')

test.each([
  ['checkExistUsername', 'Manager', true],
  // A neighbour's name cannot be had either: both sign in on the same page.
  ['checkExistUsername', 'neighbour', true],
  ['checkExistUsername', 'aysel', false],
  ['checkExistEmail', ' SELLER@tolvan.example', true],
  ['checkExistMobileNumber', '+994 50 014-00-11', true],
  ['checkExistMobileNumber', '050 014 00 18', false],
])('%s "%s": %s', (method, typed, isTaken) => expect(callAs('demo', method, typed)).toBe(isTaken))

test('one asks for his own account, and only for so many names', () => {
  const ask = (typed: string, ...id: string[]) => callAs('seller', 'checkExistUsername', typed, ...id)
  expect(ask('seller', 'demoUserseller')).toBe(false)
  expect(() => ask('manager')).toThrow(TolvanErrorReasons.notRootUser)
  expect(() => {
    for (let number = 0; number < 300; number++) ask(`name${number}`, 'demoUserseller')
  }).toThrow('Too many requests')
})

test('an account that somebody has is refused with the field', () => {
  const refusal = (typed: object) => {
    try {
      mustBeFree(root, typed, 'demoUsermurad')
    } catch (error) {
      const { error: text, reason } = error as CallError
      return [text, reason]
    }
  }
  expect(refusal({ username: 'murad', email: 'murad@tolvan.example', mobile: '500140013' })).toBe(undefined)
  expect(refusal({ username: 'murad', email: 'demo@tolvan.example' })).toEqual(['accounts.emailExists', 'email'])
})

test('one administrator stays who can work', () => {
  const change = (username: string, profile: object) => () =>
    root.transaction(() => {
      const user = personOf(username).user
      root.change(Users, user._id, { profile: { ...user.profile, ...profile } })
      mustKeepRoot(root)
    })
  // The two others have never finished their registration.
  expect(change('demo', { isRoot: false })).toThrow(TolvanErrorReasons.lastAdministrator)
  expect(change('demo', { isActive: false })).toThrow(TolvanErrorReasons.lastAdministrator)
  change('manager', { isRoot: true })()
  expect(change('demo', { isRoot: false })).not.toThrow()
  change('demo', { isRoot: true })()
  change('manager', { isRoot: false })()
})

test('a profile tells of records as far as the person who looks at it may see them', () => {
  const counts = (who: string, username = 'murad') =>
    publishTo(who, 'thisUserSubscribe', username, 2, 2, 2) as Record<string, readonly object[]>
  const open = root.lookUp(Deals, 'responsibleUser', 'demoUsermurad').filter(({ status }) => status === null)
  const seen = counts('demo')
  expect(seen.profile_counts![0]).toMatchObject({ openLeads: open.length, uncompletedTasks: expect.any(Number) })
  expect([seen.contact_profile_data!.length, seen.lead_profile_data!.length]).toEqual([2, 2])
  expect(seen.users![0]).toMatchObject({ username: 'murad', emails: [{ address: 'murad@tolvan.example' }] })

  refuse('managers', 'deals', 'status')
  refuse('managers', 'contacts', 'show')
  const { profile_counts, contact_profile_data } = counts('manager')
  expect(profile_counts![0]).toMatchObject({ openLeads: undefined, contacts: undefined, leads: expect.any(Number) })
  expect(contact_profile_data).toEqual([])

  expect(counts('newcomer', 'newcomer').profile_counts).toEqual([{ _id: 'demoUsernewcomer' }])
  expect(() => counts('newcomer')).toThrow()
})
