import type { Document } from '../selector'
import type { InTable } from './tests'

/**
 * The documents of a table, each in a slot that it keeps. To test a hundred thousand of them slot by slot, as they lie in
 * memory, takes a tenth of the time that it takes in any other order.
 */
export class Slots<Doc extends Document> {
  readonly #documents: (Doc | undefined)[] = []
  readonly #slots = new Map<string, number>()
  readonly #free: number[] = []

  get size() {
    return this.#slots.size
  }

  /** How many slots there are, free ones included. */
  get length() {
    return this.#documents.length
  }

  get(id: string): Doc | undefined {
    const slot = this.#slots.get(id)
    return slot === undefined ? undefined : this.#documents[slot]
  }

  at(slot: number) {
    return this.#documents[slot]
  }

  /** Gives back the slot of the document, also of one that is gone now. */
  put(id: string, document: Doc | undefined): number {
    const slot = this.#slots.get(id) ?? this.#free.pop() ?? this.#documents.length
    this.#documents[slot] = document
    if (document) this.#slots.set(id, slot)
    else if (this.#slots.delete(id)) this.#free.push(slot)
    return slot
  }

  *entries(): Generator<[slot: number, Doc]> {
    for (const [slot, document] of this.#documents.entries()) if (document) yield [slot, document]
  }

  filter(test: InTable<Doc>): Doc[] {
    const passes = test instanceof Uint8Array ? (_: Doc, slot: number) => test[slot] === 1 : test
    return this.#documents.filter((document, slot) => document !== undefined && passes(document, slot)) as Doc[]
  }

  /** Tests all at once, to be asked about single slots afterwards. */
  testAll(test: InTable<Doc>): Uint8Array {
    if (test instanceof Uint8Array) return test
    const passed = new Uint8Array(this.#documents.length)
    for (let slot = 0; slot < passed.length; slot++) {
      const document = this.#documents[slot]
      if (document && test(document, slot)) passed[slot] = 1
    }
    return passed
  }
}
