import { inThread, TakesTooMuch } from 'backend/platform/thread'
import { type Contents, contentsOf, headIn } from './contents'

/** In bytes. To begin a thread takes longer than to read a smaller mail. */
const smallEmail = 5_000_000

/** What a mail holds; a large one keeps nobody waiting but those who ask for another. */
export async function contentsAside(asker: string, source: Buffer, isWhole = true): Promise<Contents> {
  if (source.length <= smallEmail) return contentsOf(source, isWhole)
  const worker = new URL('./contentsWorker.js', import.meta.url)
  const copy = new Uint8Array(source)
  const contents = await inThread<Contents>(asker, worker, [copy, isWhole], [copy.buffer]).catch((error: unknown) => {
    if (!(error instanceof TakesTooMuch)) throw error
    console.error(`An email of ${source.length} bytes: ${error.message}`)
    // It would stand before all that come after it, if it did not come in.
    return { heads: [headIn(source)], text: '', files: [], isCut: true }
  })
  return {
    ...contents,
    heads: contents.heads.map(asBuffer),
    files: contents.files.map(file => ({ ...file, content: asBuffer(file.content) })),
  }
}

/** What comes from a thread has lost its class. */
const asBuffer = ({ buffer, byteOffset, byteLength }: Uint8Array) => Buffer.from(buffer, byteOffset, byteLength)
