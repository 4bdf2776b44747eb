import { t } from 'client/platform/texts'
import styles from 'client/ui/tickBox.module.css'
import { type ObservableSet, runInAction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import type { OpenList } from './listSpec'

/** The ids of those rows that are ticked. What was ticked may have left the list since. */
export const tickedOf = (rows: readonly { _id: string }[], selection: ReadonlySet<string>) =>
  rows.flatMap(({ _id }) => (selection.has(_id) ? _id : []))

/** What was ticked when a dialog over the list was opened: that is what it is about, whatever becomes of the rows meanwhile. */
export function useTicked({ rows, search }: OpenList, opened: boolean): string[] {
  const [last, setLast] = useState<{ opened: boolean; ids: string[] }>({ opened: false, ids: [] })
  if (last.opened === opened) return last.ids
  const ids = opened ? tickedOf(rows, search.selection) : last.ids
  setLast({ opened, ids })
  return ids
}

interface RowBoxProps {
  selection: ObservableSet<string>
  id: string
  name: string
  /** Which list it belongs to: "contactCheck". */
  className: string
}

export const RowBox = observer(function RowBox({ selection, id, name, className }: RowBoxProps) {
  return (
    <input
      type="checkbox"
      id={id}
      className={`${className} ${styles.box}`}
      aria-label={name}
      checked={selection.has(id)}
      onChange={({ currentTarget }) =>
        runInAction(() => (currentTarget.checked ? selection.add(id) : selection.delete(id)))
      }
    />
  )
})

interface ChooseAllProps {
  selection: ObservableSet<string>
  /** The rows of the page. */
  ids: readonly string[]
  id: string
}

export const ChooseAll = observer(function ChooseAll({ selection, ids, id }: ChooseAllProps) {
  const ticked = ids.filter(id => selection.has(id)).length
  const areAll = ticked > 0 && ticked === ids.length
  return (
    <input
      ref={box => {
        if (box) box.indeterminate = ticked > 0 && !areAll
      }}
      type="checkbox"
      id={id}
      className={styles.box}
      aria-label={t('chooseAll')}
      title={t('chooseAll')}
      checked={areAll}
      disabled={ids.length === 0}
      onChange={() => runInAction(() => selection.replace(areAll ? [] : ids))}
    />
  )
})
