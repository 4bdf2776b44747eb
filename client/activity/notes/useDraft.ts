import type { UseFormReturnType } from '@mantine/form'
import { useWindowEvent } from '@mantine/hooks'
import { login } from 'client/platform/login'
import { useEffect } from 'react'

interface Typed {
  text: string
  tags: string[]
}

/** Each tells what its form holds, or held last: nothing once the note was added. */
const drafts = new Map<string, () => Typed>()

/** What is typed for a record and not added yet is still there after a look at another record. A reload asks first. */
export function useDraft(record: string | undefined, form: UseFormReturnType<Typed>) {
  useEffect(() => {
    if (!record) return
    const key = `${login.userId} ${record}`
    const draft = drafts.get(key)?.()
    if (draft) form.setValues(draft)
    drafts.set(key, form.getValues)
  }, [])
  useWindowEvent('beforeunload', event => {
    if (record && form.isDirty()) event.preventDefault()
  })
}
