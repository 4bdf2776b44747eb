import type { Backend } from 'backend/platform/backend'
import type { Kind } from 'backend/platform/kinds'
import type { Document } from 'live/selector'
import { ImportLogs, SentForms } from './kinds'

/** What nobody asks for any more after some days. */
export function forgetOldTraces(backend: Backend) {
  removeOlder(backend, SentForms, 'sentAt', 1)
  // An import may still wait for space on the disk.
  removeOlder(backend, ImportLogs, 'createdAt', 7, ({ importedData }) => importedData >= 0)
}

function removeOlder<Doc extends Document>(
  { store, tenants }: Backend,
  kind: Kind<Doc>,
  madeAt: string,
  days: number,
  isOver: (document: Doc) => boolean = () => true,
) {
  const since = new Date(Date.now() - days * 86_400_000)
  store.database.transaction(() => {
    for (const tenant of tenants) {
      const table = store.table(kind, tenant)
      for (const document of table.between(madeAt, 0, since))
        if (isOver(document)) store.database.remove(table, document._id)
    }
  })
}
