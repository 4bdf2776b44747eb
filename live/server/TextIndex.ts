import type { Document } from '../selector'
import type { Slots } from './Slots'
import { finish } from './steps'

/** What a document is searched by. */
export type TextOf<Doc> = (document: Doc) => string

const blockSize = 256
/** Ends each text of a block; no text has it. */
const end = '\0'

/** The texts of so many slots in a row, as one string. */
interface Block {
  text: string
  /** Where each text ends in it. */
  ends: Uint32Array
}

/**
 * Finds parts of texts: in a million names within some milliseconds, since one long string is searched much faster than many
 * short ones. It takes no more memory than the texts have letters.
 */
export class TextIndex<Doc extends Document> {
  readonly #blocks: Block[] = []
  /** Slots whose documents have changed since their block was made. */
  readonly #changed = new Map<number, Set<number>>()

  constructor(
    private readonly slots: Slots<Doc>,
    private readonly textOf: TextOf<Doc>,
  ) {}

  change(slot: number) {
    const block = Math.floor(slot / blockSize)
    if (block >= this.#blocks.length) return
    const changed = this.#changed.get(block)
    if (changed) changed.add(slot)
    else this.#changed.set(block, new Set([slot]))
  }

  /** Reads some more documents; `true` when all are there. */
  step(): boolean {
    const first = this.#blocks.length * blockSize
    if (first >= this.slots.length) return true
    this.#blocks.push(blockOf(Array.from({ length: blockSize }, (_, index) => this.#read(first + index))))
    return first + blockSize >= this.slots.length
  }

  /** Marks the slots whose text has this part. */
  find(part: string): Uint8Array {
    finish(this)
    this.#settle()
    const marks = new Uint8Array(this.#blocks.length * blockSize)
    for (const [block, { text, ends }] of this.#blocks.entries()) {
      let index = 0
      for (let at = text.indexOf(part); at >= 0; at = text.indexOf(part, ends[index++])) {
        while (ends[index]! < at) index++
        marks[block * blockSize + index] = 1
      }
    }
    return marks
  }

  #settle() {
    for (const [block, slots] of this.#changed) {
      const texts = this.#blocks[block]!.text.split(end)
      for (const slot of slots) texts[slot % blockSize] = this.#read(slot)
      this.#blocks[block] = blockOf(texts.slice(0, blockSize))
    }
    this.#changed.clear()
  }

  #read(slot: number): string {
    const document = this.slots.at(slot)
    return document ? this.textOf(document).replaceAll(end, ' ') : ''
  }
}

function blockOf(texts: string[]): Block {
  const ends = new Uint32Array(blockSize)
  let length = 0
  for (const [index, text] of texts.entries()) {
    length += text.length
    ends[index] = length++
  }
  return { text: narrowed(texts.join(end)), ends }
}

/** Where no letter needs two bytes, none takes them: the text is searched several times faster then. */
const narrowed = (text: string) => (/[^\0-\xff]/.test(text) ? text : Buffer.from(text, 'latin1').toString('latin1'))
