import { CallError } from 'live/CallError'
import { type Document, type Selector, type Sort, valueAt } from 'live/selector'
import type { Test } from 'live/server/Order'
import type { Table, ViewQuery } from 'live/server/Table'
import { type Action, can, type ModuleName, type Rights } from 'model/accounts/rights'
import type { UserRecord } from 'model/accounts/users'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import type { Backend } from './backend'
import { type Guarded, type Kind, Tenants, UserGroups, Users } from './kinds'

/** What somebody is told who lacks the right to what he asked for. */
export const forbidden = () => new CallError(TolvanErrorReasons.accessDenied, TolvanErrorReasons.accessDenied.message)

/**
 * The person on whose behalf a rule acts. Every look and every change goes through here, so a rule reaches only records
 * of the person's own company, and only those that the person may see.
 */
export class Me {
  constructor(
    readonly backend: Backend,
    readonly id: string,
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

  get rights(): Rights {
    const { isRoot, groupId } = this.user.profile
    return { isRoot: isRoot === true, access: this.table(UserGroups).get(groupId ?? '')?.access ?? [] }
  }

  /** Everybody who works for the same company. */
  colleagues(): UserRecord[] {
    return this.table(Users).lookUp('profile.company', this.tenantId)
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

  find<Doc extends Document>(kind: Kind<Doc>, selector: Selector = {}, { sort }: { sort?: Sort } = {}): Doc[] {
    return this.#seen(kind, this.table(kind).find(selector, sort))
  }

  lookUp<Doc extends Document>(kind: Kind<Doc>, path: string, value: unknown): Doc[] {
    return this.#seen(kind, this.table(kind).lookUp(path, value))
  }

  page<Doc extends Document>(kind: Kind<Doc>, query: ViewQuery<Doc>, from: number, count: number): Doc[] {
    return this.table(kind).page({ ...query, only: this.#visible(kind, query.only) }, from, count)
  }

  count<Doc extends Document>(kind: Kind<Doc>, only?: Test<Doc>): number {
    return this.table(kind).count(this.#visible(kind, only))
  }

  transaction<Result>(rule: () => Result): Result {
    return this.backend.store.database.transaction(rule)
  }

  insert<Doc extends Document>(kind: Kind<Doc>, document: Doc): Doc {
    if (this.table(kind).get(document._id)) throw new CallError(TolvanErrorReasons.duplicateKey)
    this.backend.store.database.put(this.table(kind), document)
    return document
  }

  /** For documents that a client may send twice: what is there already stays as it is. */
  insertMissing<Doc extends Document>(kind: Kind<Doc>, documents: Doc[]): true {
    for (const document of documents) if (!this.table(kind).get(document._id)) this.insert(kind, document)
    return true
  }

  change<Doc extends Document>(kind: Kind<Doc>, id: string, changes: Partial<Doc>): true {
    const document = this.wants(kind, id)
    this.backend.store.database.put(this.table(kind), { ...document, ...changes, _id: id })
    return true
  }

  remove<Doc extends Document>(kind: Kind<Doc>, id: string): true {
    this.wants(kind, id)
    this.backend.store.database.remove(this.table(kind), id)
    return true
  }

  /** Takes an id out of a field, single or a list, of all records that name it there, whoever may see them. */
  pull(kind: Kind<Document>, field: string, id: string) {
    const table = this.table(kind)
    for (const document of kind.indexes?.includes(field) ? table.lookUp(field, id) : table.find({ [field]: id })) {
      const named = valueAt(document, field)
      const left = Array.isArray(named) ? named.filter(entry => entry !== id) : undefined
      this.backend.store.database.put(table, { ...document, [field]: left })
    }
  }

  /**
   * Records with a user group are for that group; "none" is for everybody. The person responsible and the followers
   * see theirs in any case, and root sees all.
   */
  maySee<Doc extends Document>(kind: Kind<Doc>, document: Doc): boolean {
    return this.#visible(kind)?.(document) ?? true
  }

  #seen<Doc extends Document>(kind: Kind<Doc>, documents: Doc[]): Doc[] {
    const visible = this.#visible(kind)
    return visible ? documents.filter(visible) : documents
  }

  /** The test that a record passes when the person may see it and `only` holds. */
  #visible<Doc extends Document>({ tenantPath, guarded }: Kind<Doc>, only?: Test<Doc>): Test<Doc> | undefined {
    const { id, tenantId } = this
    if (tenantPath) return document => valueAt(document, tenantPath) === tenantId && (!only || only(document))
    if (!guarded || this.isRoot) return only
    const { groupId } = this.user.profile
    return document => isVisible(document as Guarded, id, groupId) && (!only || only(document))
  }
}

function isVisible({ groupId, responsibleUser, followers }: Guarded, userId: string, userGroup: string | undefined) {
  if (!groupId || groupId === 'none' || groupId === userGroup) return true
  return responsibleUser === userId || (followers?.includes(userId) ?? false)
}
