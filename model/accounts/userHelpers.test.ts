/*
 * Checks how a person's own switches, the group's rights and the company's settings combine into
 * what that person may see. The fixtures hold just the fields that the helpers read.
 */
import { expect, test } from 'vitest'
import { access_fields } from './accessFields'
import type { TenantRow } from './tenant'
import { canSeeAllCallHistory, canSeeCallbacks, canSeeCallHistory, canSeeProfile } from './userHelpers'

const newGroup = { isRoot: false, access: access_fields }
/**
 * The spread comes last, so a passed `isRoot` replaces the default false.
 */
const person = (profile: { callActive: boolean; isRoot?: boolean }) => ({ profile: { isRoot: false, ...profile } })

test('the call history needs the switch of the person and the right of the group', () => {
  expect(canSeeCallHistory(person({ callActive: true }), newGroup)).toBe(true)
  expect(canSeeAllCallHistory(person({ callActive: true }), newGroup)).toBe(false)
  expect(canSeeCallHistory(person({ callActive: false }), newGroup)).toBe(false)
  // Without rights the answer is undefined, not false: `&&` and `||` hand on what `can` returned.
  expect(canSeeCallHistory(person({ callActive: true }), undefined)).toBeUndefined()
  // A root person passes although the own switch is off.
  expect(canSeeAllCallHistory(person({ callActive: false, isRoot: true }), { isRoot: true })).toBe(true)
})

test('who answers call-backs sees them without the right', () => {
  const company = { callbackSettings: { assigned: [{ userId: 'aysel' }] } } as TenantRow
  const nothing = { isRoot: false }
  expect(canSeeCallbacks({ _id: 'aysel' }, nothing, company)).toBe(true)
  expect(canSeeCallbacks({ _id: 'murad' }, nothing, company)).toBe(false)
  // Without a company nobody is found as responsible, so the right alone decides.
  expect(canSeeCallbacks({ _id: 'murad' }, newGroup)).toBe(true)
})

test('everybody opens their own profile', () => {
  expect(canSeeProfile({ username: 'aysel' }, { isRoot: false }, 'aysel')).toBe(true)
  expect(canSeeProfile({ username: 'aysel' }, { isRoot: false }, 'murad')).toBe(false)
})
