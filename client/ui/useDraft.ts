import type { UseFormReturnType } from '@mantine/form'
import { useEffect } from 'react'
import { useLeaveGuard } from './LeaveGuard'

/** Each tells what was typed in its form and not sent. */
const drafts = new Map<string, () => object | undefined>()

export const forgetDraft = (name: string) => drafts.delete(name)

/** What is typed for a record and not sent yet is still there after a look at another record. A reload asks first. */
export function useDraft<Typed extends object>(name: string | undefined, form: UseFormReturnType<Typed>) {
  useEffect(() => {
    if (!name) return
    const draft = drafts.get(name)?.() as Typed | undefined
    if (draft) form.setValues(draft)
    drafts.set(name, () => (form.isDirty() ? form.getValues() : undefined))
  }, [])
  useLeaveGuard({ isTyped: () => !!name && form.isDirty(), outlivesPage: true })
}
