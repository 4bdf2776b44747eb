import { observable, observe, runInAction } from 'mobx'
import { isSame, mergeLeaves } from '../merge'
import { type Document, matcher, type Selector, type Sort, sorted, type TextOrder } from '../selector'

interface Watcher<Doc> {
  added?(document: Doc): void
  changed?(document: Doc, before: Doc): void
  removed?(document: Doc): void
}

interface CollectionOptions<Doc> {
  textOrder?: TextOrder
  /** What a reader gets in place of the stored document, e.g. its variant in the current language. */
  read?: (document: Doc) => Doc
}

/** Documents on the device. Whoever reads them inside an observer is drawn again when they change. */
export class Collection<Doc extends Document = Document> {
  readonly #documents = observable.map<string, Doc>([], { deep: false })
  /** What each source (a subscription) brought, since several may bring parts of one document. */
  readonly #parts = new Map<string, Map<unknown, Doc>>()
  readonly #read: (document: Doc) => Doc

  constructor(private readonly options: CollectionOptions<Doc> = {}) {
    this.#read = options.read ?? (document => document)
  }

  get(id: string): Doc | undefined {
    const document = this.#documents.get(id)
    return document && this.#read(document)
  }

  find(selector: Selector<Doc> = {}, { sort }: { sort?: Sort } = {}): Doc[] {
    const found = [...this.#documents.values()].map(this.#read).filter(matcher(selector))
    return sort ? sorted(found, sort, this.options.textOrder) : found
  }

  findOne(selector: string | Selector<Doc> = {}): Doc | undefined {
    return typeof selector === 'string' ? this.get(selector) : this.find(selector)[0]
  }

  count(selector?: Selector<Doc>): number {
    return selector ? this.find(selector).length : this.#documents.size
  }

  /** Tells of every later change; gives back the function that ends it. */
  watch(watcher: Watcher<Doc>): () => void {
    return observe(this.#documents, change => {
      if (change.type === 'add') watcher.added?.(change.newValue)
      else if (change.type === 'update') watcher.changed?.(change.newValue, change.oldValue)
      else watcher.removed?.(change.oldValue)
    })
  }

  /** Only for sources: lays one source's part over what the others brought. */
  bring(source: unknown, document: Doc) {
    const parts = this.#parts.get(document._id) ?? new Map<unknown, Doc>()
    this.#parts.set(document._id, parts)
    parts.set(source, document)
    this.#show(document._id, parts)
  }

  /** Only for sources: takes back what one source brought. */
  drop(source: unknown, id: string) {
    const parts = this.#parts.get(id)
    if (!parts?.delete(source)) return
    this.#show(id, parts)
  }

  #show(id: string, parts: Map<unknown, Doc>) {
    if (parts.size === 0) this.#parts.delete(id)
    runInAction(() => {
      if (parts.size === 0) return void this.#documents.delete(id)
      const merged = mergeLeaves([...parts.values()])
      // What says the same as before is no news to those who read it.
      if (!isSame(this.#documents.get(id), merged)) this.#documents.set(id, merged)
    })
  }
}
