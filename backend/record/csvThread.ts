import { inThread, TakesTooMuch } from 'backend/platform/thread'
import type { PackedCsv } from './csv'

const asked = new Map<string, Promise<PackedCsv>>()

/** Reads a file in a thread of its own. Whoever asks for it meanwhile gets the same answer. */
export function readInThread(path: string, asker: string): Promise<PackedCsv> {
  const worker = new URL('./csvWorker.js', import.meta.url)
  const file =
    asked.get(path) ??
    inThread<PackedCsv>(asker, worker, path)
      .catch(refused)
      .finally(() => asked.delete(path))
  asked.set(path, file)
  return file
}

function refused(error: unknown): PackedCsv {
  if (!(error instanceof TakesTooMuch)) throw error
  console.error(`A file to import: ${error.message}`)
  return { columns: [], faults: [], refusal: 'importTooLarge', rowCount: 0, portions: [] }
}
