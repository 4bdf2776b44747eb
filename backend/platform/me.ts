import { createHash } from 'node:crypto'
import { Projects } from 'backend/projects/kinds'
import { CallError } from 'live/CallError'
import { type Document, type Selector, type Sort, valueAt } from 'live/selector'
import type { Session } from 'live/server/LiveServer'
import type { Adding, Table, ViewQuery } from 'live/server/Table'
import { allOf, type Test } from 'live/server/tests'
import { type Action, can, type ModuleName, type Rights } from 'model/accounts/rights'
import type { UserRecord } from 'model/accounts/users'
import { ownerKinds } from 'model/activity/notes'
import type { Period } from 'model/platform/dates'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import type { Backend } from './backend'
import type { Entries, Entry, EntryKind } from './entries'
import { type Guarded, type Kind, Tenants, UserGroups, Users } from './kinds'
import { inGroup, ownerIsSeen, ownerWasSeen, seenWithOwner, seenWithProject } from './visibility'
import type { Person } from './visitor'

/** The records that tasks and notes hang on are looked up for so many; for more, all hidden ones are known before. */
const fewRecords = 50

const idsOf = (documents: Document[]) => documents.map(({ _id }) => _id)

/** What somebody is told who lacks the right to what he asked for. */
export const forbidden = () => new CallError(TolvanErrorReasons.accessDenied, TolvanErrorReasons.accessDenied.message)

/**
 * The person on whose behalf a rule acts. Every look and every change goes through here, so a rule reaches only records
 * of the person's own company, and only those that the person may see.
 */
export class Me {
  constructor(
    readonly backend: Backend,
    /** Empty where nobody is signed in and the company itself acts. */
    readonly id: string,
    /** The connection that asks. */
    readonly session?: Session<Person>,
  ) {}

  get user(): UserRecord {
    const user = this.backend.store.table(Users, '').get(this.id)
    if (!user) throw new CallError(TolvanErrorReasons.userNotLoggedIn)
    return user
  }

  get tenantId(): string {
    return this.user.profile.company ?? ''
  }

  get tenant() {
    return this.wants(Tenants, this.tenantId)
  }

  get isRoot() {
    return this.user.profile.isRoot === true
  }

  /** Whose records the person sees besides those for everybody. */
  get groupId(): string | undefined {
    return this.user.profile.groupId
  }

  get rights(): Rights {
    return { isRoot: this.isRoot, access: this.table(UserGroups).get(this.groupId ?? '')?.access ?? [] }
  }

  /** Everybody who works for the same company. */
  colleagues(): UserRecord[] {
    return this.table(Users).lookUp('profile.company', this.tenantId)
  }

  /** By his user name. */
  colleague(username: string): UserRecord | undefined {
    return this.colleagues().find(user => user.username === username)
  }

  can(module: ModuleName, action: Action): boolean {
    return can(this.rights, module, action) === true
  }

  /** Goes on only with the right: `me.needs('contacts', 'edit').change(…)`. */
  needs(module: ModuleName, action: Action): this {
    if (!this.can(module, action)) throw forbidden()
    return this
  }

  needsRoot(): this {
    if (!this.isRoot) throw new CallError(TolvanErrorReasons.notRootUser)
    return this
  }

  table<Doc extends Document>(kind: Kind<Doc>): Table<Doc> {
    return this.backend.store.table(kind, this.tenantId)
  }

  /** What lies on disk alone; all of the company's, whoever may see it. */
  entries<Doc extends Entry>(kind: EntryKind<Doc>): Entries<Doc> {
    return this.backend.store.entries(kind, this.tenantId)
  }

  get<Doc extends Document>(kind: Kind<Doc>, id: string): Doc | undefined {
    const document = this.table(kind).get(id)
    return document && this.maySee(kind, document) ? document : undefined
  }

  /** The record, or a refusal that does not tell whether it exists. */
  wants<Doc extends Document>(kind: Kind<Doc>, id: string): Doc {
    const document = this.get(kind, id)
    if (!document) throw new CallError(TolvanErrorReasons.noObjectFound)
    return document
  }

  find<Doc extends Document>(
    kind: Kind<Doc>,
    selector: Selector<NoInfer<Doc>> = {},
    { sort }: { sort?: Sort } = {},
  ): Doc[] {
    return this.seen(kind, this.table(kind).find(selector, sort))
  }

  lookUp<Doc extends Document>(kind: Kind<Doc>, path: string, value: unknown): Doc[] {
    return this.seen(kind, this.table(kind).lookUp(path, value))
  }

  /** The records of a period, the earliest first, without a look at all others. */
  between<Doc extends Document>(kind: Kind<Doc>, path: string, { start, end }: Period): Doc[] {
    return this.seen(kind, this.table(kind).between(path, start, end))
  }

  page<Doc extends Document>(kind: Kind<Doc>, query: ViewQuery<Doc>, from: number, count: number): Doc[] {
    return this.table(kind).page({ ...query, only: this.#visible(kind, query.only) }, from, count)
  }

  /**
   * What all records that pass come to. It is kept when `name` says all that the test and the adding depend on. Read it at
   * once: it goes on changing with them. For kinds whose records are seen by themselves.
   */
  total<Doc extends Document, Total>(
    kind: Kind<Doc>,
    { name, test }: { name?: string; test?: Test<NoInfer<Doc>> },
    adding: Adding<NoInfer<Doc>, Total>,
  ) {
    const rights = this.table(UserGroups).version
    const audience = this.#audience(kind)
    return this.table(kind).total(
      name && `${audience.name}, ${rights}: ${name}`,
      // What was somebody's own until now never counted for his group.
      this.#visible(kind, test, ownerWasSeen, audience.isGroup ? 'nobody' : this.id),
      adding,
    )
  }

  count<Doc extends Document>(kind: Kind<Doc>, only?: Test<Doc>): number {
    return this.table(kind).count(this.#visible(kind, only))
  }

  /** Tells which records of a guarded kind the person does not see, without a look at each of them. */
  hides<Doc extends Document>(kind: Kind<Doc>): (id: string) => boolean {
    if (this.isRoot) return () => false
    const ofOthers = this.#ofOthers(kind)
    const own = new Set(idsOf(this.table(kind).lookUp('seenByAnyway', this.id)))
    return id => ofOthers.has(id) && !own.has(id)
  }

  /** Those of a guarded kind that are for other groups. */
  #ofOthers<Doc extends Document>(kind: Kind<Doc>): ReadonlySet<string> {
    const isForOthers = ({ groupId }: Guarded) => groupId !== this.groupId
    return this.backend.store.shared(
      `${this.tenantId} ${this.groupId}: hidden ${kind.name}`,
      () => new Set(idsOf(this.table<Document & Guarded>(kind).lookUp('isOfGroup', true).filter(isForOthers))),
    )
  }

  /**
   * Works it out once for all who see the same records of this kind, until something changes that it reads. `name` says
   * what else it depends on, and nobody changes what it gives.
   */
  shared<Doc extends Document, Result>(kind: Kind<Doc>, name: string, work: () => Result): Result {
    return this.backend.store.shared(`${this.tenantId} ${this.#audience(kind).name}: ${kind.name} ${name}`, work)
  }

  /** People who see the same of this kind. Whoever sees more than his group does is an audience of his own. */
  #audience<Doc extends Document>(kind: Kind<Doc>): { name: string; isGroup?: boolean } {
    if (this.isRoot) return { name: 'root' }
    const seesMore = kind.guarded !== true || this.#hasOwnOfOthers(kind) || this.#hasOwnOfHidden(kind)
    const name = `${seesMore ? this.id : 'all'} of ${this.groupId}`
    return { name: kind.ofProject ? `${name} ${this.#hiddenProjects()}` : name, isGroup: !seesMore }
  }

  /** Somebody may be responsible for a hundred thousand deals, and every figure asks. */
  #hasOwnOfOthers<Doc extends Document>(kind: Kind<Doc>): boolean {
    const table = this.table<Document & Guarded>(kind)
    return this.backend.store.shared(`${this.tenantId} ${this.id} of ${this.groupId}: own ${kind.name} of others`, () =>
      table.lookUp('seenByAnyway', this.id).some(({ groupId }) => groupId !== this.groupId),
    )
  }

  /** Looks after money of a project that is for others. Somebody may have booked a hundred thousand payments. */
  #hasOwnOfHidden<Doc extends Document>(kind: Kind<Doc>): boolean {
    const name = `${this.tenantId} ${this.id} of ${this.groupId}: own ${kind.name} of hidden projects`
    const table = this.table<Document & { project?: string }>(kind)
    return (
      !!kind.ofProject &&
      this.backend.store.shared(name, () => {
        const ofOthers = this.#ofOthers(Projects)
        return table.lookUp('ownOfProject', this.id).some(({ project = '' }) => ofOthers.has(project))
      })
    )
  }

  /** Changes when another project is hidden from the person or shown to him. */
  #hiddenProjects(): string {
    const ofOthers = this.#ofOthers(Projects)
    const name = this.backend.store.shared(`${this.tenantId} ${this.groupId}: name of hidden projects`, () =>
      createHash('sha256')
        .update([...this.#ofOthers(Projects)].join())
        .digest('base64'),
    )
    const seen = idsOf(this.table(Projects).lookUp('seenByAnyway', this.id)).filter(id => ofOthers.has(id))
    return [name, ...seen.sort()].join()
  }

  transaction<Result>(rule: () => Result): Result {
    return this.backend.store.database.transaction(rule)
  }

  /** `me.afterwards(() => gateway.send(message))`: once the rule's changes are on disk, never when they are taken back. */
  afterwards(work: () => unknown) {
    this.backend.afterwards(work)
  }

  insert<Doc extends Document>(kind: Kind<Doc>, document: Doc): Doc {
    // The journal finds what somebody did by his id, and what happened to a record by that of the record; mailboxes are
    // known by the person or the company that has them.
    const others = kind.guarded || kind.shared ? [Users, Tenants] : []
    const isTaken = [kind, ...others].some(one => this.table<Document>(one).get(document._id))
    if (isTaken) throw new CallError(TolvanErrorReasons.duplicateKey)
    return this.#put(kind, document)
  }

  /** For documents that a client may send twice: what is there already stays as it is. */
  insertMissing<Doc extends Document>(kind: Kind<Doc>, documents: Doc[]): true {
    for (const document of documents) if (!this.table(kind).get(document._id)) this.insert(kind, document)
    return true
  }

  change<Doc extends Document>(kind: Kind<Doc>, id: string, changes: Partial<NoInfer<Doc>>): true {
    this.#put(kind, { ...this.wants(kind, id), ...changes, _id: id })
    return true
  }

  remove<Doc extends Document>(kind: Kind<Doc>, id: string): true {
    this.wants(kind, id)
    this.backend.store.database.remove(this.table(kind), id)
    return true
  }

  /**
   * Records with a user group are for that group; "none" is for everybody. The person responsible and the followers
   * see theirs in any case, and root sees all.
   */
  maySee<Doc extends Document>(kind: Kind<Doc>, document: Doc): boolean {
    return this.seen(kind, [document]).length > 0
  }

  /** The same as a test, for a rule that looks at thousands one by one. */
  sees<Doc extends Document>(kind: Kind<Doc>): Test<Doc> {
    return this.#visible(kind) ?? (() => true)
  }

  #put<Doc extends Document>(kind: Kind<Doc>, document: Doc): Doc {
    const table = this.table(kind)
    const { unique } = kind
    const keys = unique ? kind.keys![unique]!(document as never) : []
    if (keys.some(key => table.lookUp(unique!, key).some(({ _id }) => _id !== document._id)))
      throw new CallError(TolvanErrorReasons.duplicateKey)
    this.backend.store.database.put(table, document)
    return document
  }

  /** Those of these records that the person may see. */
  seen<Doc extends Document>(kind: Kind<Doc>, documents: Doc[]): Doc[] {
    const seesOwner = documents.length > fewRecords ? ownerWasSeen : ownerIsSeen
    const visible = documents.length > 0 ? this.#visible(kind, undefined, seesOwner) : undefined
    return visible ? documents.filter(visible) : documents
  }

  /** The test that a record passes when the person may see it and `only` holds. */
  #visible<Doc extends Document>(
    kind: Kind<Doc>,
    only?: Test<Doc>,
    seesOwner = ownerWasSeen,
    id = this.id,
  ): Test<Doc> | undefined {
    const { tenantPath, guarded, ofProject, module } = kind
    const { tenantId } = this
    if (tenantPath) return allOf<Doc>([document => valueAt(document, tenantPath) === tenantId, only])
    if (module && !this.can(module, 'show')) return () => false
    if (!guarded || this.isRoot) return only
    const visible = guarded === 'withOwner' ? seenWithOwner(this, seesOwner(this, ownerKinds)) : inGroup(this, id)
    const ofSeenProject = ofProject ? seenWithProject(id, seesOwner(this, ['project'])) : undefined
    // What is asked for leaves fewer than what is hidden.
    return allOf([only, visible, ofSeenProject])
  }
}

/** What the company does by itself or for somebody outside, such as a web form: it sees all and may do what is named. */
export class CompanyMe extends Me {
  constructor(
    backend: Backend,
    private readonly tenantOf: string,
    /** What people read in place of a name. */
    readonly name = '',
    private readonly allowed: Partial<Record<ModuleName, Action[]>> = {},
  ) {
    super(backend, '')
  }

  override get tenantId() {
    return this.tenantOf
  }

  override get isRoot() {
    return true
  }

  override get groupId() {
    return undefined
  }

  override can(module: ModuleName, action: Action) {
    return this.allowed[module]?.includes(action) ?? false
  }
}
