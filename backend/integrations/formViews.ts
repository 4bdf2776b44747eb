import type { Backend } from 'backend/platform/backend'
import { WebForms } from './kinds'

/** Views since they were written last, by form. */
const views = new WeakMap<Backend, Map<string, { tenant: string; count: number }>>()

export function noteView(backend: Backend, tenant: string, form: string) {
  const counted = views.get(backend) ?? new Map<string, { tenant: string; count: number }>()
  views.set(backend, counted)
  counted.set(form, { tenant, count: (counted.get(form)?.count ?? 0) + 1 })
}

/** Not with every view: open lists of forms are worked out again each time. */
export function writeViews(backend: Backend) {
  const counted = views.get(backend)
  if (!counted) return
  views.delete(backend)
  const { database } = backend.store
  database.transaction(() => {
    for (const [form, { tenant, count }] of counted) {
      const table = backend.store.table(WebForms, tenant)
      const now = table.get(form)
      if (now) database.put(table, { ...now, seenBy: now.seenBy + count })
    }
  })
}
