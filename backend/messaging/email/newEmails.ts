import { setTimeout as rest } from 'node:timers/promises'
import { type Inbox, Inboxes } from 'backend/messaging/kinds'
import { IncomingEmails } from 'backend/platform/correspondence'
import type { Me } from 'backend/platform/me'
import { hashToken } from 'backend/platform/secrets'
import type { ImapFlow, MailboxObject } from 'imapflow'
import { isSame } from 'live/merge'
import type { EmailSettings } from 'model/messaging/emailSettings'
import { fold } from 'model/platform/letters'
import { receive, type StoredEmail } from './arrival'
import { emailAt } from './mailServer'

export interface Mailbox {
  /** The person, or the company. */
  owner: string
  tenant: string
  settings: EmailSettings
}

const day = 86_400_000
/** Of a mailbox that has just been connected, so much comes along. */
const firstTime = 30 * day

/** Some mails are dated in the future: all that come until then would look old. */
const isPast = (date: Date) => date.getTime() <= Date.now()

/** Its owner may come back to a mailbox that he had before. */
function latestFrom(me: Me, owner: string, address: string): Date | undefined {
  const emails = me.entries(IncomingEmails)
  const read = (email: { syncedAddress: string; createdAt: Date }) =>
    fold(email.syncedAddress) === address && isPast(email.createdAt) ? email.createdAt : undefined
  return emails.newest({ key: owner, read }, 0, 1)[0]
}

const idOf = (...names: (string | number)[]) => hashToken(names.join(' '))

/** By what the numbers of its emails are told from those of other mailboxes. */
function placeOf({ owner, settings }: Mailbox, inbox: ImapFlow) {
  const [address, host] = [fold(settings.auth.user), fold(settings.imapHost)]
  const uidValidity = String((inbox.mailbox as MailboxObject).uidValidity)
  /** What the mail with this number comes in as. */
  const idAt = (uid: number | string) => idOf(owner, address, host, uidValidity, uid)
  /** Whether the number that we know it by is one of these. */
  const isNumbered = ({ _id, uid = '', place = _id }: StoredEmail) => place === idAt(uid)
  return { address, host, uidValidity, idAt, isNumbered }
}

const numbersOf = (emails: StoredEmail[]) => emails.map(({ uid }) => uid).join()

/** More unread emails are not looked through at once: servers read no endless lines. */
const mostUnread = 500

/** What its owner has read on his phone is read here too. */
export async function takeRead(me: Me, mailbox: Mailbox, inbox: ImapFlow) {
  const { owner } = mailbox
  const emails = me.entries(IncomingEmails)
  const unread = emails.newest({ key: `unread ${owner}` }, 0, mostUnread)
  const numbered = unread.filter(placeOf(mailbox, inbox).isNumbered)
  if (numbered.length === 0) return
  const seen = (await inbox.search({ seen: true, uid: numbersOf(numbered) }, { uid: true })) || []
  const read = numbered.filter(({ uid }) => seen.includes(Number(uid)))
  if (read.length === 0 || me.backend.store.isClosed) return
  me.transaction(() => {
    for (const { _id } of read) {
      // Somebody may have deleted it meanwhile.
      const email = emails.get(_id)
      if (email) me.backend.store.database.put(emails, { ...email, read: true })
    }
  })
}

/** What has come since the last time, the earliest first. Where it stops, the next time goes on. */
export async function takeNew(me: Me, mailbox: Mailbox, inbox: ImapFlow, isOpen: () => boolean) {
  const { owner, settings } = mailbox
  const { uidNext } = inbox.mailbox as MailboxObject
  const { address, host, uidValidity, idAt, isNumbered } = placeOf(mailbox, inbox)
  const known = me.get(Inboxes, owner)
  const before = known?.address === address ? known : undefined
  const isCounted = before?.uidValidity === uidValidity && (before.host ?? host) === host
  const latest = before?.latest ?? latestFrom(me, owner, address)
  const since = latest ?? new Date(Date.now() - firstTime)
  const { lastUid, mayLack } = isCounted ? before : { lastUid: 0 }
  const { atLatest } = before ?? {}
  const start = { address, host, uidValidity, lastUid, latest: since, atLatest, mayLack }
  let state: Inbox = { _id: owner, ...start, isRefused: false }
  const note = (changes: Partial<Inbox>) => {
    // Its mails may have gone with it.
    if (!isOpen()) throw new Error('The mailbox was disconnected')
    state = { ...state, ...changes }
    const inboxes = me.table(Inboxes)
    if (!isSame(inboxes.get(owner), state)) me.backend.store.database.put(inboxes, state)
  }
  /** One that lies where it did is another mail, however much they are alike. */
  const movedOf = async (emails: StoredEmail[]) => {
    const numbered = emails.filter(isNumbered)
    const left = numbered.length > 0 ? await inbox.search({ uid: numbersOf(numbered) }, { uid: true }) : []
    return left ? emails.filter(email => !isNumbered(email) || !left.includes(Number(email.uid))) : []
  }
  const take = async (uid: number, isOld = (_arrived: Date) => false) => {
    const _id = idAt(uid)
    const email = me.entries(IncomingEmails).get(_id) ? undefined : await emailAt(inbox, uid)
    if (!email || !isOpen() || isOld(email.arrived)) return
    const { arrived, isRead } = email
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
      { ...email, movedOf },
      isMoved => {
        const { latest, atLatest } = state
        const isLatest = arrived > latest && isPast(arrived)
        const isBeside = !isMoved && +arrived === +latest
        note({
          lastUid: Math.max(uid, state.lastUid),
          latest: isLatest ? arrived : latest,
          atLatest: isLatest ? 1 : atLatest && atLatest + Number(isBeside),
        })
      },
    )
  }

  if (mayLack) {
    const { uids, after } = await takenForOthers(me, state)
    for (const uid of uids) await take(uid, arrived => arrived <= after)
    me.transaction(() => note({ mayLack: undefined }))
  }
  // Servers look for whole days, by a clock of their own.
  const dayBefore = new Date(since.getTime() - day)
  const found = await inbox.search(isCounted ? { uid: `${lastUid + 1}:*` } : { since: dayBefore }, { uid: true })
  // A server names its last mail for any number beyond it.
  const uids = (found || []).filter(uid => uid > lastUid).sort((a, b) => a - b)
  let beside = atLatest ?? Number.POSITIVE_INFINITY
  /** Where its numbers have changed, some of them were there before. */
  const wasThere = (arrived: Date) => !!latest && (arrived < latest || (+arrived === +latest && beside-- > 0))
  for (const uid of uids) await take(uid, isCounted ? undefined : wasThere)
  if (!isCounted && isOpen()) me.transaction(() => note({ lastUid: Math.max((uidNext ?? 1) - 1, uids.at(-1) ?? 0) }))
}

/**
 * Earlier versions took a mail for known where its owner had one with the same number from another mailbox. Gives their
 * numbers, and since when mails of this mailbox came in.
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
