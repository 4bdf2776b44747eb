import type { Document } from '../selector'

/**
 * The documents of a table, each at a place that it keeps. To test a hundred thousand of them from place to place, as
 * they lie in memory, takes a tenth of the time that it takes in any other order.
 */
export class Shelf<Doc extends Document> {
  readonly #documents: (Doc | undefined)[] = []
  readonly #places = new Map<string, number>()
  readonly #free: number[] = []

  get size() {
    return this.#places.size
  }

  get(id: string): Doc | undefined {
    const place = this.#places.get(id)
    return place === undefined ? undefined : this.#documents[place]
  }

  at(place: number) {
    return this.#documents[place]
  }

  /** Gives back the place of the document, also of one that is gone now. */
  put(id: string, document: Doc | undefined): number {
    const place = this.#places.get(id) ?? this.#free.pop() ?? this.#documents.length
    this.#documents[place] = document
    if (document) this.#places.set(id, place)
    else if (this.#places.delete(id)) this.#free.push(place)
    return place
  }

  *places(): Generator<[place: number, Doc]> {
    for (const [place, document] of this.#documents.entries()) if (document) yield [place, document]
  }

  filter(test: (document: Doc) => boolean): Doc[] {
    return this.#documents.filter(document => document !== undefined && test(document)) as Doc[]
  }

  /** Tests all at once, to be asked about single places afterwards. */
  testAll(test: (document: Doc) => boolean): (place: number) => boolean {
    const passed = new Uint8Array(this.#documents.length)
    for (let place = 0; place < passed.length; place++) {
      const document = this.#documents[place]
      if (document && test(document)) passed[place] = 1
    }
    return place => passed[place] === 1
  }
}
