import type { UseFormReturnType } from '@mantine/form'
import { login } from 'client/platform/login'
import { useEffect } from 'react'
import { guardReload, useLeaveGuard } from './LeaveGuard'

/** Each tells what was typed in its form and not sent. */
const drafts = new Map<string, () => object | undefined>()

/** Whoever signs in next in the same window finds nothing of it. */
export const ownDraft = (name: string) => `${login.userId} ${name}`

/** Whether something is typed there that has not left. */
export const hasDraft = (name: string) => !!drafts.get(ownDraft(name))?.()

export const forgetDraft = (name: string) => drafts.delete(ownDraft(name))

guardReload(() => [...drafts.values()].some(typed => typed()))

/** What is typed here by now, or until the form closes, belongs there. */
export function moveDraft(from: string, to: string) {
  const draft = drafts.get(ownDraft(from))
  if (draft) drafts.set(ownDraft(to), draft)
  forgetDraft(from)
}

/** What is typed for a record and not sent yet is still there after a look at another record. A reload asks first. */
export function useDraft<Typed extends object>(name: string | undefined, form: UseFormReturnType<Typed>) {
  useEffect(() => {
    if (!name) return
    const own = ownDraft(name)
    const draft = drafts.get(own)?.() as Typed | undefined
    if (draft) form.setValues(draft)
    drafts.set(own, () => (form.isDirty() ? form.getValues() : undefined))
  }, [])
  useLeaveGuard({ isTyped: () => !!name && form.isDirty(), outlivesPage: true })
}
