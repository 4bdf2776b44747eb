import type { UseFormReturnType } from '@mantine/form'
import { useEffect } from 'react'
import { useLeaveGuard } from './LeaveGuard'

/** Each tells what its form holds, or held last: nothing once it was sent. */
const drafts = new Map<string, () => object>()

/** What is typed for a record and not sent yet is still there after a look at another record. A reload asks first. */
export function useDraft<Typed extends object>(name: string | undefined, form: UseFormReturnType<Typed>) {
  useEffect(() => {
    if (!name) return
    const draft = drafts.get(name)?.() as Typed | undefined
    if (draft) form.setValues(draft)
    drafts.set(name, form.getValues)
  }, [])
  useLeaveGuard({ isTyped: () => !!name && form.isDirty(), outlivesPage: true })
}
