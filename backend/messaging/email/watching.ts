import { setTimeout as rest } from 'node:timers/promises'
import type { Backend } from 'backend/platform/backend'
import { IncomingEmails } from 'backend/platform/correspondence'
import { type Inbox, Inboxes, Tenants, Users } from 'backend/platform/kinds'
import { isStandInHost } from 'backend/platform/mayReach'
import { CompanyMe, type Me } from 'backend/platform/me'
import { onItsOwn } from 'backend/platform/onItsOwn'
import { hashToken } from 'backend/platform/secrets'
import type { ImapFlow, MailboxObject } from 'imapflow'
import type { CallError } from 'live/CallError'
import { isSame } from 'live/merge'
import type { EmailSettings } from 'model/accounts/tenant'
import { canSendEmail } from 'model/accounts/userHelpers'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { fold } from 'model/platform/letters'
import { receive } from './arrival'
import { isFlood, letterAt, openInbox } from './mailServer'

/** Of a mailbox that has just been connected, so much comes along. */
const firstTime = 30 * 86_400_000
/** A server that refuses is asked less and less often, up to this; one that is not reached may be back any minute. */
const longestPause = 3_600_000
/** So many failures bring the longest pause. */
const mostFailures = 6
/** After more of them, its owner is told. */
const untold = { refused: 2, lost: 20 }
const betweenLooks = 1_000

interface Mailbox {
  /** The person, or the company. */
  owner: string
  tenant: string
  settings: EmailSettings
}

interface Watch {
  settings: EmailSettings
  isOpen: boolean
  failures: number
  /** When it is tried again. */
  next: number
  end(): void
}

const watches = new WeakMap<Backend, Map<string, Watch>>()

/** Those with a real server behind them: letters for the others arrive by themselves. */
function mailboxes({ store, tenants }: Backend): Mailbox[] {
  return tenants.flatMap(tenant => {
    const people = store.table(Users, '').lookUp('profile.company', tenant)
    const owners = people.filter(user => user.profile.isActive && canSendEmail(user))
    return [store.table(Tenants, '').get(tenant)!, ...owners].flatMap(({ _id: owner, email_settings: settings }) =>
      settings && !isStandInHost(settings.imapHost) ? { owner, tenant, settings } : [],
    )
  })
}

/** Letters come in as they arrive, from every mailbox that is connected now. Ask again and again: a connection may break. */
export function watchMailboxes(backend: Backend) {
  const running = watches.get(backend) ?? new Map<string, Watch>()
  watches.set(backend, running)
  const wanted = new Map(mailboxes(backend).map(mailbox => [mailbox.owner, mailbox]))
  for (const [owner, watch] of running)
    if (!isSame(watch.settings, wanted.get(owner)?.settings)) {
      watch.end()
      running.delete(owner)
    }
  for (const mailbox of wanted.values()) {
    const before = running.get(mailbox.owner)
    if (!before || (!before.isOpen && before.next <= Date.now()))
      running.set(mailbox.owner, watch(backend, mailbox, before?.failures))
  }
}

export function stopWatching(backend: Backend) {
  for (const watch of watches.get(backend)?.values() ?? []) watch.end()
  watches.delete(backend)
}

const isRefusal = (error: unknown) =>
  (error as CallError).error === TolvanErrorReasons.hostNotAllowed ||
  isFlood(error) ||
  !!(error as { authenticationFailed?: boolean }).authenticationFailed

function watch(backend: Backend, mailbox: Mailbox, failures = 0): Watch {
  const me = new CompanyMe(backend, mailbox.tenant, '', {})
  let inbox: ImapFlow | undefined
  const state: Watch = { settings: mailbox.settings, isOpen: true, failures, next: 0, end }
  function end() {
    state.isOpen = false
    inbox?.close()
  }
  function fail(error: unknown) {
    if (!state.isOpen) return
    if (state.failures === 0) console.error(`Mail of ${mailbox.settings.auth.user}: ${error}`)
    if (isFlood(error)) state.failures = mostFailures
    const isRefused = isRefusal(error)
    state.next = isRefused ? Date.now() + Math.min(longestPause, 60_000 * 2 ** state.failures) : 0
    state.failures++
    end()
    if (state.failures > untold[isRefused ? 'refused' : 'lost'])
      onItsOwn(() => me.transaction(() => noteRefusal(me, mailbox.owner, true)))
  }
  async function run() {
    inbox = await openInbox(backend, mailbox.settings)
    if (!state.isOpen) return inbox.close()
    let [isLooking, isDue] = [false, false]
    /** However often a server says that there is more, one look finds it all. */
    const look = async () => {
      isDue = true
      if (isLooking) return
      isLooking = true
      while (isDue && state.isOpen) {
        isDue = false
        await takeNew(me, mailbox, inbox!, () => state.isOpen)
        if (!state.isOpen) return
        state.failures = 0
        me.transaction(() => noteRefusal(me, mailbox.owner, false))
        await rest(betweenLooks, undefined, { ref: false })
      }
      isLooking = false
    }
    inbox.on('exists', () => look().catch(fail))
    inbox.on('error', fail)
    inbox.on('close', () => fail('The connection was closed'))
    await look()
  }
  run().catch(fail)
  return state
}

function noteRefusal(me: Me, owner: string, isRefused: boolean) {
  if ((me.get(Inboxes, owner)?.isRefused ?? isRefused) !== isRefused) me.change(Inboxes, owner, { isRefused })
}

/** Some letters are dated in the future: all that come until then would look old. */
const isPast = (date: Date) => date.getTime() <= Date.now()

/** Its owner may come back to a mailbox that he had before. */
function latestFrom(me: Me, owner: string, address: string): Date | undefined {
  const emails = me.entries(IncomingEmails)
  const read = (email: { syncedAddress: string; createdAt: Date }) =>
    fold(email.syncedAddress) === address && isPast(email.createdAt) ? email.createdAt : undefined
  return emails.newest({ key: owner, read }, 0, 1)[0]
}

const idOf = (...names: (string | number)[]) => hashToken(names.join(' '))

/** What has come since the last time, the earliest first. Where it stops, the next time goes on. */
async function takeNew(me: Me, { owner, settings }: Mailbox, inbox: ImapFlow, isOpen: () => boolean) {
  const { uidValidity: counting, uidNext } = inbox.mailbox as MailboxObject
  const [address, host, uidValidity] = [fold(settings.auth.user), fold(settings.imapHost), String(counting)]
  const known = me.get(Inboxes, owner)
  const before = known?.address === address ? known : undefined
  const isCounted = before?.uidValidity === uidValidity && (before.host ?? host) === host
  const latest = before?.latest ?? latestFrom(me, owner, address)
  const since = latest ?? new Date(Date.now() - firstTime)
  const { lastUid, mayLack } = isCounted ? before : { lastUid: 0 }
  let state: Inbox = { _id: owner, address, host, uidValidity, lastUid, latest: since, isRefused: false, mayLack }
  const note = (changes: Partial<Inbox>) => {
    // Its letters may have gone with it.
    if (!isOpen()) throw new Error('The mailbox was disconnected')
    state = { ...state, ...changes }
    const inboxes = me.table(Inboxes)
    if (!isSame(inboxes.get(owner), state)) me.backend.store.database.put(inboxes, state)
  }
  const take = async (uid: number, after: Date | undefined) => {
    const _id = idOf(owner, address, host, uidValidity, uid)
    const letter = me.entries(IncomingEmails).get(_id) ? undefined : await letterAt(inbox, uid)
    if (!letter || !isOpen() || (after && letter.arrived <= after)) return
    const { arrived, isRead } = letter
    await receive(
      me,
      {
        _id,
        userId: owner,
        syncedAddress: settings.auth.user,
        uid: String(uid),
        createdAt: arrived,
        read: isRead,
      },
      letter,
      () => {
        const isLatest = arrived > state.latest && isPast(arrived)
        note({ lastUid: Math.max(uid, state.lastUid), latest: isLatest ? arrived : state.latest })
      },
    )
  }

  if (mayLack) {
    const { uids, after } = await takenForOthers(me, state)
    for (const uid of uids) await take(uid, after)
    me.transaction(() => note({ mayLack: undefined }))
  }
  const found = await inbox.search(isCounted ? { uid: `${lastUid + 1}:*` } : { since }, { uid: true })
  // A server names its last letter for any number beyond it.
  const uids = (found || []).filter(uid => uid > lastUid).sort((a, b) => a - b)
  // Where its numbers have changed, some of them were there before.
  for (const uid of uids) await take(uid, isCounted ? undefined : latest)
  if (!isCounted && isOpen()) me.transaction(() => note({ lastUid: Math.max((uidNext ?? 1) - 1, uids.at(-1) ?? 0) }))
}

/**
 * Earlier versions took a letter for known where its owner had one with the same number from another mailbox. Gives their
 * numbers, and since when letters of this mailbox came in.
 */
async function takenForOthers(me: Me, { _id: owner, address, uidValidity, lastUid }: Inbox) {
  const uids: number[] = []
  let changed: Date | undefined
  const atOnce = 1_000
  for (let from = 0, more = true; more; from += atOnce) {
    const page = me.entries(IncomingEmails).newest({ key: owner }, from, atOnce)
    for (const { _id, uid, syncedAddress, createdAt } of page) {
      if (!uid || fold(syncedAddress) === address) continue
      changed ??= createdAt
      if (Number(uid) <= lastUid && _id === idOf(owner, uidValidity, uid)) uids.push(Number(uid))
    }
    more = page.length === atOnce
    await rest(0)
  }
  return { uids: uids.sort((a, b) => a - b), after: new Date((changed ?? new Date()).getTime() - firstTime) }
}
