import type { UseFormReturnType } from '@mantine/form'
import { useLeaveGuard } from 'client/ui/LeaveGuard'
import { useEffect } from 'react'

interface Typed {
  text: string
  tags: string[]
}

/** Each tells what its form holds, or held last: nothing once the note was added. */
const drafts = new Map<string, () => Typed>()

/** What is typed for a record and not added yet is still there after a look at another record. A reload asks first. */
export function useDraft(name: string | undefined, form: UseFormReturnType<Typed>) {
  useEffect(() => {
    if (!name) return
    const draft = drafts.get(name)?.()
    if (draft) form.setValues(draft)
    drafts.set(name, form.getValues)
  }, [])
  useLeaveGuard({ isTyped: () => !!name && form.isDirty(), outlivesPage: true })
}
