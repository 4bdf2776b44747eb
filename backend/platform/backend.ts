import { join } from 'node:path'
import { CallError } from 'live/CallError'
import { LiveServer, type Session } from 'live/server/LiveServer'
import { interruptible } from 'live/server/steps'
import { methods, publications } from 'model/api'
import type { Method, Publication } from 'model/platform/contract'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { type AnyFeed, type AnyRule, checkArgs, refuseLoss } from './answers'
import { type Mailer, openMailer } from './email'
import { Tenants } from './kinds'
import { isPublicAddress } from './mayReach'
import { Me } from './me'
import { openVault, type Vault, vaultKey } from './secrets'
import type { Settings } from './settings'
import { isDiskFull, memoryStorage, openStorage } from './storage'
import { Store } from './store'
import { temporaryFolder } from './temporaryFolder'
import { type Person, Visitor } from './visitor'

/** What each method and publication of the contract does. It comes from outside, since rules stand on the back-end. */
interface Rules {
  answers: Record<string, unknown>
  feeds: Record<string, unknown>
}

/** Everything that rules stand on: records, secrets, mail, and the open connections. */
export class Backend {
  readonly store: Store
  readonly vault: Vault
  readonly mailer: Mailer
  readonly live: LiveServer<Person>
  /** The address that links in mails start with. */
  publicUrl = ''
  /** Which addresses are reached when customers type a host. Tests put a check of their own here; no setting does. */
  isPublicAddress = isPublicAddress
  readonly #visitors = new WeakMap<Session<Person>, Visitor>()
  #folder?: string

  constructor(
    readonly settings: Settings,
    readonly rules: Rules,
  ) {
    const { dataDir, secretKey } = settings
    this.vault = openVault(vaultKey(secretKey, dataDir && join(dataDir, 'secret.key')))
    this.store = new Store(dataDir ? openStorage(dataDir, this.vault) : memoryStorage(), this.vault)
    this.mailer = openMailer(settings)
    this.live = new LiveServer<Person>({
      call: (session, name, args, isEarlier) => this.#call(session, name, args, isEarlier),
      publish: (session, name, args) => this.#publish(session, name, args),
      unexpected: error => console.error(error),
      explain: error => (isDiskFull(error) ? new CallError(TolvanErrorReasons.diskFull) : undefined),
      idOf: ({ userId }) => userId,
    })
    this.store.onCommit(changes => this.live.changed(changes))
  }

  /** The ids of all companies that work here. */
  get tenants(): string[] {
    return this.store
      .table(Tenants, '')
      .find()
      .map(({ _id }) => _id)
  }

  /** Where files lie. */
  get folder(): string {
    this.#folder ??= this.settings.dataDir ?? temporaryFolder()
    return this.#folder
  }

  /**
   * For what no transaction can take back, such as a mail or a deleted file: it happens once the changes are on disk. What
   * fails there is logged. What must survive a crash needs a record as well, with a state that a job works off.
   */
  afterwards(work: () => unknown) {
    this.store.database.afterwards(async () => {
      try {
        await work()
      } catch (error) {
        console.error(error)
      }
    })
  }

  /** Somebody whose account and company are in order; everybody else is refused. */
  member(userId: string, session?: Session<Person>): Me {
    const me = new Me(this, userId, session)
    const { isActive, companyActive } = me.user.profile
    if (!isActive) throw new CallError(TolvanErrorReasons.userNotActive)
    if (!companyActive || !me.get(Tenants, me.tenantId)) throw new CallError(TolvanErrorReasons.companyNotAuthenticated)
    return me
  }

  #visitor(session: Session<Person>): Visitor {
    const known = this.#visitors.get(session)
    if (known) return known
    const visitor = new Visitor(this, session)
    this.#visitors.set(session, visitor)
    return visitor
  }

  #call(session: Session<Person>, name: string, args: unknown[], isEarlier = false): unknown {
    const method = named<Method>(methods, name)
    if (!method) throw new CallError('unknownMethod', `There is no method "${name}"`)
    const asker = method.open ? this.#visitor(session) : this.member(signedIn(session), session)
    const rule = this.rules.answers[name] as AnyRule
    const checked = checkArgs(method, args)
    if (isEarlier) refuseLoss(args, checked)
    return 'slow' in rule
      ? interruptible(false, () => rule.slow(asker, ...checked))
      : this.store.database.transaction(() => rule(asker, ...checked))
  }

  #publish(session: Session<Person>, name: string, args: unknown[]) {
    const publication = named<Publication>(publications, name)
    if (!publication) throw new CallError('unknownPublication', `There is no publication "${name}"`)
    const me = publication.anyState ? new Me(this, signedIn(session)) : this.member(signedIn(session))
    return (this.rules.feeds[name] as AnyFeed)(me, ...checkArgs(publication, args))
  }
}

const named = <Entry>(entries: Record<string, Entry>, name: string): Entry | undefined =>
  Object.hasOwn(entries, name) ? entries[name] : undefined

/** The id of whoever is signed in there. */
function signedIn({ person }: Session<Person>): string {
  if (!person) throw new CallError(TolvanErrorReasons.userNotLoggedIn)
  return person.userId
}
