import { createHash } from 'node:crypto'
import type { Backend } from 'backend/platform/backend'
import { Inboxes, Tenants, Users } from 'backend/platform/kinds'
import { isStandInHost } from 'backend/platform/mayReach'
import { CompanyMe, type Me } from 'backend/platform/me'
import { onItsOwn } from 'backend/platform/onItsOwn'
import type { ImapFlow, MailboxObject } from 'imapflow'
import { isSame } from 'live/merge'
import type { EmailSettings } from 'model/accounts/tenant'
import { canSendEmail } from 'model/accounts/userHelpers'
import { fold } from 'model/platform/letters'
import { receive } from './arrival'
import { letterAt, openInbox } from './mailServer'

/** Of a mailbox that has just been connected, so much comes along. */
const firstTime = 30 * 86_400_000
/** A server that refuses is asked less and less often, up to this. */
const longestPause = 3_600_000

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
    state.next = Date.now() + Math.min(longestPause, 60_000 * 2 ** state.failures++)
    end()
    // Each connection ends some time; its owner is told when there is no other one.
    if (state.failures > 2) onItsOwn(() => me.transaction(() => noteRefusal(me, mailbox.owner, true)))
  }
  async function run() {
    inbox = await openInbox(backend, mailbox.settings)
    if (!state.isOpen) return inbox.close()
    let work: Promise<void> = Promise.resolve()
    const look = () => {
      work = work.then(() => (state.isOpen ? takeNew(me, mailbox, inbox!) : undefined)).catch(fail)
    }
    inbox.on('exists', look)
    inbox.on('close', () => fail('The connection was closed'))
    look()
    await work
    if (!state.isOpen) return
    state.failures = 0
    me.transaction(() => noteRefusal(me, mailbox.owner, false))
  }
  run().catch(fail)
  return state
}

function noteRefusal(me: Me, owner: string, isRefused: boolean) {
  if ((me.get(Inboxes, owner)?.isRefused ?? isRefused) !== isRefused) me.change(Inboxes, owner, { isRefused })
}

/** What has come since the last time, the earliest first. Where it stops, the next time goes on. */
async function takeNew(me: Me, { owner, settings }: Mailbox, inbox: ImapFlow) {
  const { uidValidity, uidNext } = inbox.mailbox as MailboxObject
  const address = fold(settings.auth.user)
  const known = me.get(Inboxes, owner)
  const before = known?.address === address ? known : undefined
  const isCounted = before?.uidValidity === String(uidValidity)
  const since = before?.latest ?? new Date(Date.now() - firstTime)
  const found = await inbox.search(isCounted ? { uid: `${before.lastUid + 1}:*` } : { since }, { uid: true })
  const note = (lastUid: number, latest = since) => {
    const inboxes = me.table(Inboxes)
    const next = { _id: owner, address, uidValidity: String(uidValidity), lastUid, latest, isRefused: false }
    if (!isSame(inboxes.get(owner), next)) me.backend.store.database.put(inboxes, next)
  }
  // A server names its last letter for any number beyond it.
  const uids = (found || []).filter(uid => !isCounted || uid > before.lastUid).sort((a, b) => a - b)
  for (const uid of uids) {
    const letter = (await letterAt(inbox, uid)) || undefined
    if (!letter?.source || me.backend.store.isClosed) continue
    const arrived = new Date(letter.internalDate ?? Date.now())
    // Its numbers have changed, and this one was there before.
    if (!isCounted && before && arrived <= before.latest) continue
    await receive(
      me,
      {
        _id: createHash('sha256').update(`${owner} ${uidValidity} ${uid}`).digest('base64url'),
        ...{ userId: owner, syncedAddress: settings.auth.user, uid: String(uid), createdAt: arrived },
        read: letter.flags?.has('\\Seen') ?? false,
      },
      letter.source,
      () => note(uid, arrived),
    )
  }
  if (!isCounted) me.transaction(() => note(Math.max((uidNext ?? 1) - 1, ...uids), me.get(Inboxes, owner)?.latest))
}
