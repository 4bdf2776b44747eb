/*
 * Checks that nothing new is handed to a user who has been made inactive. The first group of tests
 * marks one seller as inactive, lets a callback, a missed call, a repeated task and a project
 * arise for him, and expects the demo owner to get each instead. The last test makes another user
 * inactive through the regular call and expects him to leave the phone queue. They share one demo
 * back-end, so changes made by one test are still there in the next.
 */
import { clean } from 'model/platform/schema'
import { CallbackRecord } from 'model/telephony/calls'
import { expect, test } from 'vitest'
import { Notifications } from './activity/kinds'
import { Deals } from './deals/kinds'
import { Tenants, Users } from './platform/kinds'
import { CompanyMe } from './platform/me'
import { Projects } from './projects/kinds'
import { PlanningPipelines } from './staged/kinds'
import { repeatTasks } from './tasks/jobs'
import { Tasks } from './tasks/kinds'
import { newCallback } from './telephony/callbacks'
import { CallQueues } from './telephony/kinds'
import { tellCall } from './telephony/runningCalls'
import { eventually, openDemo } from './testing'

const { backend, callAs, personOf } = await openDemo()
const root = personOf('demo')
const company = new CompanyMe(backend, root.tenantId)
const left = 'demoUserseller'
/**
 * The ids of those who were notified about a link, one for each notification, so a duplicate would
 * show up as well.
 */
const told = (link: string) => root.lookUp(Notifications, 'main_link', link).map(({ userId }) => userId)

/** What comes up by itself, and who is to take care of it. A new way to hand something to people takes a line. */
const comingUp: Record<string, () => unknown> = {
  async 'a customer who wants to be called'() {
    // The inactive seller is the only one assigned, so no other candidate can take the callback
    // and hide a missing fallback.
    const assigned = [{ userId: left, online: true }]
    company.transaction(() => {
      company.change(Tenants, root.tenantId, { callbackSettings: { ...root.tenant.callbackSettings!, assigned } })
      newCallback(company, clean(CallbackRecord, { _id: 'call me', number: '050 014 98 99', now: true }))
    })
    return told('call me')
  },
  async 'a call that nobody answers'() {
    const { username } = root.tenant.sipSettings!.identities.find(({ userId }) => userId === left)!
    const about = { isIncoming: true, number: '0500149899' }
    // The first report lets the call ring on the seller's extension; the second, under the same
    // name but without a state, ends it. As it was never answered in between, it counts as missed.
    tellCall(company, username, { name: 'missed', state: 'callStatusRingRing', about })
    tellCall(company, username, { name: 'missed' })
    return told('missed')
  },
  async 'the next one of a repeating task'() {
    const [task] = root.find(Tasks, { recurring: true })
    // A minute ago, so that the task is already due when repeatTasks runs.
    const deadline = new Date(Date.now() - 60_000)
    const own = { mission: 'Again', responsibleUser: left, author: left, isFollowed: false, deadline }
    root.transaction(() => root.change(Tasks, task!._id, own))
    await repeatTasks(backend)
    // The original now has the same mission, so it is left out by its id. What remains is what the
    // job has made.
    const next = root.find(Tasks, { mission: 'Again' }).filter(({ _id }) => _id !== task!._id)
    return next.map(({ responsibleUser }) => responsibleUser)
  },
  async 'the project of a won deal'() {
    const [deal] = root.find(Deals, { status: null, responsibleUser: left })
    const [pipeline] = root.find(PlanningPipelines)
    // No responsible person is given, so the result shows whom the back-end chooses by itself. The
    // deal belongs to the seller.
    const project = { _id: 'follows', line: pipeline!.lines[0]!._id }
    await callAs('demo', 'changeLeadStatusCompleted', deal!._id, new Date(), project)
    return [root.get(Projects, 'follows')?.responsibleUser]
  },
}

test.each(Object.entries(comingUp))('%s is nothing for somebody who was made inactive', async (_, comesUp) => {
  const { profile } = root.wants(Users, left)
  // Written straight to the record, not through the settings call, so whatever that call does on a
  // departure has not happened. The hand-over has to work at the moment when something arises.
  root.transaction(() => root.change(Users, left, { profile: { ...profile, isActive: false } }))
  // Exactly one entry is expected: nobody at all would fail as much as the seller or two people.
  expect(await comesUp()).toEqual([root.id])
})

test('whoever is made inactive leaves the queue, so that no customer who waits is put through to him', async () => {
  const { username } = root.tenant.sipSettings!.identities.find(({ userId }) => userId === 'demoUsermurad')!
  // Looks the queues up anew at each call, so that it can be asked before and after the change.
  const isWaitedFor = () =>
    root.find(CallQueues).some(({ members }) => members.some(({ extension }) => extension === username))
  const [queue] = root.find(CallQueues)
  // He joins only if he is in no queue yet, so the test does not depend on how the demo starts.
  if (!isWaitedFor()) await callAs('murad', 'phone.queue', queue!._id, true)
  // Without this check the final one could succeed merely because he had never been a member.
  expect(isWaitedFor()).toBe(true)
  await callAs('demo', 'userSettingsEditChild', { isActive: false }, 'demoUsermurad')
  // Repeated until it holds, as he need not be out of the queue at the moment the call is
  // answered.
  await eventually(() => expect(isWaitedFor()).toBe(false))
})
