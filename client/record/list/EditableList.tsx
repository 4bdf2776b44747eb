import { ActionIcon } from '@mantine/core'
import { IconPencil, IconTrash } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { EmptyState } from 'client/ui/EmptyState'
import { RowTools } from 'client/ui/RowTools'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import { type ComponentProps, type ReactNode, useState } from 'react'
import styles from './EditableList.module.css'

interface OpenEntry<Entry> {
  /** The entry as it was when its form was opened; missing while it has none. */
  before: Entry | undefined
  /** Its form is the first of those that are open. */
  isFirst: boolean
  /** Its form has just closed: the button that opened it takes the focus back. */
  wasEdited: boolean
  onEdit(): void
  onClose(): void
  onDelete(): void
}

interface EditableListProps<Entry> {
  feed: { ready: boolean; docs: Entry[] }
  pager: ReactNode
  pagerClass: string
  /** Said where there are no entries. */
  empty: string
  draw(entry: Entry, open: OpenEntry<Entry>): ReactNode
  /** Asks before an entry is deleted; none for who may not. */
  removal: (Omit<ComponentProps<typeof ConfirmDialog>, 'opened' | 'onClose' | 'onConfirm'> & Removal) | false
}

interface Removal {
  onConfirm(id: string): unknown
}

/** The notes or tasks of one record, the newest first. Any number of them can be edited at once, each in its place. */
export const EditableList = observer(function EditableList<Entry extends { _id: string; createdAt: Date }>({
  feed,
  pager,
  pagerClass,
  empty,
  draw,
  removal,
}: EditableListProps<Entry>) {
  const [edited, setEdited] = useState<Entry[]>([])
  const [closed, setClosed] = useState<string>()
  const [unwanted, setUnwanted] = useState<string>()
  const entries = feed.docs

  if (!feed.ready) return <SkeletonRows count={4} />
  // Newer entries may push one off the page, or a colleague delete it, but what is typed in its form stays.
  const missing = edited.filter(({ _id }) => !entries.some(entry => entry._id === _id))
  const shown = [...entries, ...missing].sort((a, b) => b.createdAt.getTime() - a.createdAt.getTime())
  return (
    <>
      {shown.length === 0 && <EmptyState text={empty} />}
      <ul>
        {shown.map(entry => {
          const before = edited.find(({ _id }) => _id === entry._id)
          return (
            <li key={entry._id} className={styles.entry} data-edited={!!before || undefined}>
              {draw(entry, {
                before,
                isFirst: before === edited[0],
                wasEdited: entry._id === closed,
                onEdit: () => setEdited([...edited, entry]),
                onClose() {
                  setEdited(edited => edited.filter(entry => entry !== before))
                  setClosed(entry._id)
                },
                onDelete: () => setUnwanted(entry._id),
              })}
            </li>
          )
        })}
      </ul>
      {pager && <div className={`${pagerClass} ${styles.pages}`}>{pager}</div>}
      {removal && (
        <ConfirmDialog
          {...removal}
          opened={entries.some(({ _id }) => _id === unwanted)}
          onClose={() => setUnwanted(undefined)}
          onConfirm={() => unwanted && removal.onConfirm(unwanted)}
        />
      )}
    </>
  )
})

type Tool = Pick<ComponentProps<'button'>, 'id' | 'className' | 'autoFocus' | 'onClick'> & { 'data-type'?: string }

interface EntryToolsProps {
  /** Tells its buttons from those of the other entries. */
  name?: string
  edit: Tool | false
  remove: Tool | false
}

/** Edits or deletes an entry; the last thing in its `article`. */
export function EntryTools({ name, edit, remove }: EntryToolsProps) {
  const labelled = (text: string) => ({ title: text, 'aria-label': name ? `${text}: ${name}` : text })
  return (
    <RowTools className={styles.tools}>
      {edit && (
        <ActionIcon {...labelled(t('users.edit'))} {...edit}>
          <IconPencil />
        </ActionIcon>
      )}
      {remove && (
        <ActionIcon {...labelled(t('users.delete'))} {...remove}>
          <IconTrash />
        </ActionIcon>
      )}
    </RowTools>
  )
}
