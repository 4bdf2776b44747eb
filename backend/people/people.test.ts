/*
 * Tries out accounts, profiles, following, removal and sales goals on one demo company. Most steps
 * call the live methods as a named person, while root reads and prepares records directly. The
 * tests share state and run in order: some put back the rights they changed, the limits that are
 * used up stay so, and murad is gone after the test that removes him. A new test that needs him
 * must stand before that one.
 */
import { askForAddresses } from 'backend/accounts/accounts'
import { Notifications } from 'backend/activity/kinds'
import { Deals } from 'backend/deals/kinds'
import { demoTenant } from 'backend/demo/people'
import { Users } from 'backend/platform/kinds'
import { eventually, openDemo } from 'backend/testing'
import type { CallError } from 'live/CallError'
import type { DealRecord } from 'model/deals/deals'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { deletedPerson } from 'model/record/criterion'
import { expect, test, vi } from 'vitest'
import { mustBeFree, mustKeepRoot } from './accountRules'

const { backend, callAs, personOf, publishTo, refuse, sessionOf } = await openDemo()
const root = personOf('demo')

// Capitals, outer spaces and the way a phone number is written make no difference. No id is
// passed, so these questions need an administrator. The name aysel is free only until a later test
// adds her.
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
  // Her own name does not count as taken, because her id is passed along.
  expect(ask('seller', 'demoUserseller')).toBe(false)
  // Without an id the question is about everybody, which only an administrator may ask.
  expect(() => ask('manager')).toThrow(TolvanErrorReasons.notRootUser)
  expect(() => {
    // Of these 300 questions only the first 199 pass: the limit is 200 a person, and one was spent
    // above. The refused question did not count, as the right is checked first.
    for (let number = 0; number < 300; number++) ask(`name${number}`, 'demoUserseller')
  }).toThrow('Too many requests')
})

test('nobody takes a name by which no address leads to him', () => {
  // In a web address these two are steps along the path and would vanish from it.
  for (const username of ['..', '.'])
    expect(() => callAs('seller', 'userSettingsEdit', { username }, 'demoUserseller')).toThrow('username')
})

test('an account that somebody has is refused with the field', () => {
  // Gives undefined when nothing is refused, which is the expected result for his own data.
  const refusal = (typed: object) => {
    try {
      mustBeFree(root, typed, 'demoUsermurad')
    } catch (error) {
      const { error: text, reason } = error as CallError
      return [text, reason]
    }
  }
  expect(refusal({ username: 'murad', email: 'murad@tolvan.example', mobile: '500140013' })).toBe(undefined)
  // The username is his own and passes; the address is that of demo, so the refusal names email.
  expect(refusal({ username: 'murad', email: 'demo@tolvan.example' })).toEqual(['accounts.emailExists', 'email'])
})

test('one administrator stays who can work', () => {
  // Returns a function, so that expect can call it and catch the error. The check sits in the same
  // transaction as the change, as mustKeepRoot demands.
  const change = (username: string, profile: object) => () =>
    root.transaction(() => {
      const user = personOf(username).user
      root.change(Users, user._id, { profile: { ...user.profile, ...profile } })
      mustKeepRoot(root)
    })
  // The two others have never finished their registration.
  expect(change('demo', { isRoot: false })).toThrow(TolvanErrorReasons.lastAdministrator)
  expect(change('demo', { isActive: false })).toThrow(TolvanErrorReasons.lastAdministrator)
  // With a second administrator in place, demo can be spared.
  change('manager', { isRoot: true })()
  expect(change('demo', { isRoot: false })).not.toThrow()
  // The order matters: demo gets his rights back first, since taking them from manager before that
  // would leave nobody.
  change('demo', { isRoot: true })()
  change('manager', { isRoot: false })()
})

test('a profile tells of records as far as the person who looks at it may see them', () => {
  const counts = (who: string, username = 'murad') =>
    publishTo(who, 'thisUserSubscribe', username, 2, 2, 2) as Record<string, readonly object[]>
  const open = root.lookUp(Deals, 'responsibleUser', 'demoUsermurad').filter(({ status }) => status === null)
  const seen = counts('demo')
  // The count has to cover all open deals, although the lists below come with two entries.
  expect(seen.profile_counts![0]).toMatchObject({ openLeads: open.length, uncompletedTasks: expect.any(Number) })
  expect([seen.contact_profile_data!.length, seen.lead_profile_data!.length]).toEqual([2, 2])
  expect(seen.users![0]).toMatchObject({ username: 'murad', emails: [{ address: 'murad@tolvan.example' }] })

  refuse('managers', 'deals', 'status')
  refuse('managers', 'contacts', 'show')
  const { profile_counts, contact_profile_data } = counts('manager')
  // The number of open deals would give away their status, so it is withheld, while the number of
  // all deals stays visible.
  expect(profile_counts![0]).toMatchObject({ openLeads: undefined, contacts: undefined, leads: expect.any(Number) })
  expect(contact_profile_data).toEqual([])

  // One's own page can be opened without further rights, but then it holds no counts.
  expect(counts('newcomer', 'newcomer').profile_counts).toEqual([{ _id: 'demoUsernewcomer' }])
  expect(() => counts('newcomer')).toThrow()
})

/**
 * The fixed _id makes two sendings the same form. The capital in the username and the spaces in
 * the number are there to be ignored or cleaned.
 */
const aysel = {
  _id: 'newEmployeeAysel',
  firstname: 'Aysel',
  lastname: 'Əliyeva',
  mobile: '+994 50 123-45-67',
  email: 'aysel@tolvan.example',
  username: 'Aysel',
  password: 'open sesame',
  gender: 'female',
  language: 'az',
  groupId: 'sellers',
  isActive: true,
  smsActive: true,
  emailActive: true,
  callActive: false,
}
const signIn = (name: string, password: string) => backend.live.host.call(sessionOf(), 'login', [name, password])
const accountOf = (id: string) => backend.store.table(Users, '').get(id)
/**
 * Prefers the field that a refusal names and falls back to the error itself. Through await it
 * catches errors thrown at once as well as rejected promises.
 */
const reasonOf = async (call: () => unknown) => {
  try {
    await call()
  } catch (error) {
    return (error as CallError).reason ?? (error as CallError).error
  }
}

test('a new colleague signs in at once; the form that comes again changes his account and makes no other', async () => {
  await callAs('demo', 'addNewUser', aysel)
  await expect(signIn('AYSEL@tolvan.example', 'open sesame')).resolves.toMatchObject({ userId: aysel._id })
  // The _id is the same, so this corrects the account, password included.
  await callAs('demo', 'addNewUser', { ...aysel, mobile: '0501234568', password: 'other words' })
  await expect(signIn('aysel', 'other words')).resolves.toMatchObject({ userId: aysel._id })
  // The number is stored without its leading zero: 0501234568 becomes 501234568.
  expect(accountOf(aysel._id)!.profile).toMatchObject({ mobile: '501234568', isRoot: false, parent_id: 'demoUserdemo' })

  // Number and address differ from those of Aysel, so the username is all that can be refused.
  const other = { ...aysel, _id: 'anotherNewEmployee', mobile: '0501234569', email: 'other@tolvan.example' }
  expect(await reasonOf(() => callAs('demo', 'addNewUser', { ...other, username: 'aYsEL' }))).toBe('username')
  // The id of a colleague is no way into his account, nor that of a company into its mailbox.
  for (const _id of ['demoUsermurad', demoTenant]) {
    // All other fields are free, so the refusal can only be due to the id.
    const taken = { ...other, _id, username: 'other' }
    expect(await reasonOf(() => callAs('demo', 'addNewUser', taken))).toBe(TolvanErrorReasons.duplicateKey)
  }
  // His uploads are named by it.
  expect(() => callAs('demo', 'addNewUser', { ...other, _id: '../../elsewhere', username: 'other' })).toThrow()
})

test('a person changes his own account, but gives himself no group, channel or activity', async () => {
  const id = 'demoUserseller'
  await callAs('seller', 'userSettingsEditChild', { language: 'ru', push_notification: false }, id)
  // The email setting was not sent and has to keep its value.
  expect(accountOf(id)).toMatchObject({
    profile: { language: 'ru', groupId: 'sellers' },
    settings: { notifications: { push: false, email: true } },
  })
  // The names of these settings are enough for a refusal, even where the value might change
  // nothing.
  for (const changes of [{ groupId: 'managers' }, { callStatus: true }, { isActive: true }])
    await expect(callAs('seller', 'userSettingsEditChild', changes, id)).rejects.toThrow(TolvanErrorReasons.notRootUser)
  // This method throws at once instead of returning a promise, so the call is wrapped and not
  // awaited.
  expect(() => callAs('seller', 'editProfileContact', { mobile: '0501234500' }, 'demoUsermurad')).toThrow(
    TolvanErrorReasons.notRootUser,
  )
})

test('a new address is confirmed by a link, which a new password leaves as it is', async () => {
  const id = 'demoUserseller'
  callAs('seller', 'editProfileContact', { email: 'Sevinc@tolvan.example' }, id)
  // The letter is sent after the answer, so the test has to wait for it.
  await eventually(() => expect(backend.mailer.outbox.at(-1)?.to).toBe('Sevinc@tolvan.example'))
  // Takes the token out of the link: what follows verify-email/ up to a question mark or a space.
  const [token] = /(?<=verify-email\/)[^?\s]+/.exec(backend.mailer.outbox.at(-1)!.text)!
  // The password changes between the letter and the click, and the token must outlive that.
  await callAs('seller', 'userSettingsEditChild', { password: 'other words' }, id)
  expect(() => callAs('seller', 'verifyEmail', 'another')).toThrow('expired')
  callAs('seller', 'verifyEmail', token)
  expect(accountOf(id)!.emails).toEqual([{ address: 'Sevinc@tolvan.example', verified: true }])
  // A link that is opened a second time is no error.
  expect(() => callAs('seller', 'verifyEmail', token)).not.toThrow()
})

test('whoever works here is asked once to confirm his address, a few people at a time', async () => {
  const { outbox } = backend.mailer
  // Everybody starts unverified, also those whom earlier tests have confirmed, so the numbers
  // below can be foretold.
  root.transaction(() => {
    for (const user of root.colleagues())
      root.change(Users, user._id, { emails: user.emails.map(email => ({ ...email, verified: false })) })
  })
  const working = root.colleagues().filter(({ profile }) => profile.isActive)
  const before = outbox.length
  const counts = []
  for (let minute = 0; minute < 4; minute++) {
    await askForAddresses(backend)
    counts.push(outbox.length - before)
  }
  // These are running totals: five letters in the first round, the rest in the second, then no
  // more because each person is asked once.
  expect(counts).toEqual([5, working.length, working.length, working.length])
  const asked = outbox.slice(before)
  expect(asked.map(({ to }) => to).sort()).toEqual(working.map(({ emails }) => emails[0]!.address).sort())
  // The subject follows the language of the person: English for demo, Azerbaijani for murad.
  expect(asked.find(({ to }) => to === 'demo@tolvan.example')!.subject).toBe('[Tolvan] Email confirmation')
  expect(asked.find(({ to }) => to === 'murad@tolvan.example')!.subject).toBe('[Tolvan] E-poçt ünvanının təsdiqi')

  // All of them lie in the outbox, where nobody has read them.
  backend.settings.smtpUrl = 'smtp://mail.example'
  for (let minute = 0; minute < 4; minute++) await askForAddresses(backend)
  // Letters that only lay in the outbox do not count as asked. With a mail server set, each person
  // gets a second one, which makes two.
  expect(outbox.length - before).toBe(2 * working.length)
})

test('while no mail leaves nobody was asked; whose mailbox is full keeps nobody else waiting', async () => {
  const addresses = ['demo@new.example', 'murad@new.example']
  root.transaction(() => {
    for (const address of addresses)
      root.change(Users, `demoUser${address.split('@')[0]}`, { emails: [{ address, verified: false }] })
  })
  const send = vi.spyOn(backend.mailer, 'send')
  // The first two refusals concern the sender's side, its login and its address; the third
  // concerns this one letter.
  for (const refusal of [{ code: 'EAUTH' }, { code: 'EENVELOPE', command: 'MAIL FROM' }, { code: 'EMESSAGE' }]) {
    send.mockRejectedValueOnce(refusal)
    await expect(askForAddresses(backend)).rejects.toBe(refusal)
  }
  // One round writes to the second person, and the other shows that nobody is left.
  for (let minute = 0; minute < 2; minute++) await askForAddresses(backend)
  const [first, second] = addresses
  // After the first two refusals the same person is tried again. The third uses up his turn, so
  // the next round goes on to the second. No round continues past its refusal.
  expect(send.mock.calls.map(([{ to }]) => to)).toEqual([first, first, first, second])
  // Later tests count letters in the outbox, which the real send has to fill.
  send.mockRestore()
})

test('nobody has us write to strangers without end', async () => {
  const before = backend.mailer.outbox.length
  // Each index gives another address, so each call counts as a new one.
  const write = (index: number) =>
    callAs('newcomer', 'editProfileContact', { email: `stranger${index}@tea.example` }, 'demoUsernewcomer')
  for (let index = 0; index < 30; index++) write(index)
  expect(() => write(30)).toThrow('Too many requests')
  // The refused thirty-first address must not have been written to.
  await eventually(() => expect(backend.mailer.outbox.length - before).toBe(30))
})

test('nobody gets a photo that somebody else has sent', () => {
  const photo = accountOf('demoUserseller')!.profile.user_photo
  // The name is left empty, so the photo is the only thing that can be refused.
  const take = () => callAs('murad', 'userProfileEditGeneral', {}, photo, 'demoUsermurad')
  expect(take).toThrow(TolvanErrorReasons.noObjectFound)
})

test('whoever follows a colleague hears what he does', () => {
  expect(() => callAs('newcomer', 'followThisUser', 'demoUsermanager')).toThrow()
  // Neither of the two follows the deal yet: murad must not hear of it on his own account, and for
  // manager following it has to be a change.
  const isOfOthers = ({ groupId, followers }: DealRecord) =>
    groupId === 'none' && !followers.some(id => ['demoUsermanager', 'demoUsermurad'].includes(id))
  const [deal] = root.find(Deals, isOfOthers)
  const heard = () => root.lookUp(Notifications, 'userId', 'demoUsermurad').length
  const before = heard()
  callAs('murad', 'followThisUser', 'demoUsermanager')
  callAs('manager', 'followThisLead', deal!._id)
  expect(heard()).toBe(before + 1)
  callAs('murad', 'unFollowThisUser', 'demoUsermanager')
  callAs('manager', 'unFollowThisLead', deal!._id)
  // The manager did something again, but murad no longer follows him, so the number stays.
  expect(heard()).toBe(before + 1)
})

test('whoever is removed is out, in whatever he was; his records go on to name him', async () => {
  const [deal] = root.lookUp(Deals, 'responsibleUser', 'demoUsermurad')
  // Noted before the coming goal is added. If the list is the same after the removal, that goal
  // has gone and the earlier ones have stayed.
  const goals = publishTo('demo', 'all.salesGoal', 'demoUsermurad').salesGoal
  // The month lies far ahead, so the goal counts as not begun.
  const coming = { name: 'Plan', assigned: 'demoUsermurad', amount: 1500, count: 3, monthAndYear: '02.2099' }
  callAs('demo', 'add.salesGoal', { ...coming, _id: 'goalOfSomeday' })
  // This puts him into a list of somebody else, from which the removal has to take him.
  callAs('demo', 'followThisUser', 'demoUsermurad')
  await expect(callAs('demo', 'removeUser', 'demoUserdemo')).rejects.toThrow(TolvanErrorReasons.noObjectFound)
  await callAs('demo', 'removeUser', 'demoUsermurad')
  expect(accountOf('demoUsermurad')).toBeUndefined()
  await expect(signIn('murad', 'unused')).rejects.toThrow('Wrong user or password')
  expect(root.user.following).not.toContain('demoUsermurad')
  expect(root.get(Deals, deal!._id)).toMatchObject({ responsibleUser: 'demoUsermurad' })
  expect(root.lookUp(Deals, 'followers', 'demoUsermurad')).toEqual([])
  // He is listed because goals of his remain while he is no longer among the colleagues.
  expect(publishTo('demo', 'all.salesGoal', 'demoUserdemo').former_sellers).toEqual([{ _id: 'demoUsermurad' }])
  expect(publishTo('demo', 'all.salesGoal', 'demoUsermurad').salesGoal).toEqual(goals)
  const { all_leads = [] } = publishTo('demo', 'getLeads', 100, 0, {}, { responsibleUser: deletedPerson })
  // He is the only one removed so far, so the deals of deleted people are exactly his.
  expect(all_leads).toHaveLength(root.lookUp(Deals, 'responsibleUser', 'demoUsermurad').length)
  // The list shows a general name, while the stored deal above still holds his id.
  expect(all_leads[0]).toMatchObject({ responsibleUser: 'Deleted employee' })
})

test('two administrators who take the rights from each other leave one', () => {
  callAs('demo', 'changeUserRootStatus', 'manager', true)
  callAs('manager', 'changeUserRootStatus', 'demo', false)
  // The rights are judged at the moment of the call, and demo has just lost his.
  expect(() => callAs('demo', 'changeUserRootStatus', 'manager', false)).toThrow(TolvanErrorReasons.notRootUser)
  // Only manager can do this now, and demo then takes the rights from him, as nobody may do so for
  // himself.
  callAs('manager', 'changeUserRootStatus', 'demo', true)
  callAs('demo', 'changeUserRootStatus', 'manager', false)
})

test('a person has one goal in a month, in the currency of the company', () => {
  const goal = { name: 'Plan', assigned: 'demoUserseller', amount: 1500, count: 3, monthAndYear: '02.2031' }
  callAs('demo', 'add.salesGoal', { ...goal, _id: 'goalOfFebruary' })
  // Another id does not help: person, type and month are the same.
  expect(() => callAs('demo', 'add.salesGoal', { ...goal, _id: 'another' })).toThrow('already_exists_salesGoal')
  callAs('demo', 'add.salesGoal', { ...goal, _id: 'goalOfMarch', monthAndYear: '03.2031' })
  // Moving March to February meets the goal that is there already; only the edited goal itself is
  // left out of the comparison.
  expect(() => callAs('demo', 'edit.salesGoal', 'goalOfMarch', { monthAndYear: '02.2031' })).toThrow(
    'already_exists_salesGoal',
  )
  expect(() => callAs('seller', 'delete.userGoal', 'goalOfMarch')).toThrow(TolvanErrorReasons.notRootUser)
  // The latest month comes first, so March stands before February.
  const [march, february] = publishTo('seller', 'all.salesGoal', 'demoUserseller').salesGoal as object[]
  expect(march).toMatchObject({ _id: 'goalOfMarch', currency: root.tenant.currency })
  // The month ends by the clock at +04:00, not by UTC.
  expect(february).toMatchObject({ endOf: new Date('2031-02-28T23:59:59.999+04:00') })
})
