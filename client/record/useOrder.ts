import { showAlert } from 'client/platform/alerts'
import { reasonOf } from 'client/platform/save'
import { CallError } from 'live/CallError'
import { inOrder } from 'model/record/inOrder'
import { useRef, useState } from 'react'

/** Rows that people put into order: a new one shows at once, and is taken back when it could not be stored. */
export function useOrder<Row extends { _id: string }>(
  stored: readonly Row[],
  store: (ids: string[], moved: string) => Promise<unknown>,
) {
  const [unsaved, setUnsaved] = useState<string[]>()
  const underWay = useRef(0)
  const rows = unsaved ? inOrder(stored, unsaved) : stored

  async function move(id: string, index: number) {
    const others = rows.flatMap(({ _id }) => (_id === id ? [] : _id))
    const ids = others.toSpliced(index, 0, id)
    setUnsaved(ids)
    underWay.current++
    try {
      await store(ids, id)
    } catch (error) {
      if (!(error instanceof CallError)) throw error
      showAlert('danger', reasonOf(error))
    } finally {
      if (--underWay.current === 0) setUnsaved(undefined)
    }
  }

  return { rows, move }
}
