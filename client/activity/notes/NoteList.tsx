import { showAlert } from 'client/platform/alerts'
import { call, useSubscription } from 'client/platform/connection'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { seenLists } from 'client/record/card/seenLists'
import { useGrowingList } from 'client/record/list/useGrowingList'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { EmptyState } from 'client/ui/EmptyState'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import type { NoteRecord } from 'model/activity/notes'
import { profilePagination } from 'model/platform/codes'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { useState } from 'react'
import type { NoteOwner } from './NoteAdd'
import { NoteForm } from './NoteForm'
import { NoteItem } from './NoteItem'
import styles from './NoteList.module.css'
import { noteSources } from './noteSources'

/** The notes of a record, the newest first. Each page shows so many more. */
export const NoteList = observer(function NoteList({ kind, id }: NoteOwner) {
  const { list, count } = noteSources[kind]
  const { noteLimit } = profilePagination
  // As they were when their forms were opened.
  const [edited, setEdited] = useState<NoteRecord[]>([])
  const [unwanted, setUnwanted] = useState<NoteRecord>()
  const { save } = useSave()
  useSubscription('tags')
  const { feed, pager } = useGrowingList({
    step: noteLimit,
    useNewest: limit => useSubscription(list, id, limit),
    count: () => call(count, id),
  })
  const notes = feed.docs as NoteRecord[]

  if (!feed.ready) return <SkeletonRows count={4} />
  // Newer notes may push one off the page, or a colleague delete it, but what is typed in its form stays.
  const missing = edited.filter(({ _id }) => !notes.some(note => note._id === _id))
  const shown = [...notes, ...missing].sort((a, b) => b.createdAt.getTime() - a.createdAt.getTime())
  return (
    <>
      {shown.length === 0 && <EmptyState text={t('qeyd_yoxdur')} />}
      <ul>
        {shown.map(note => {
          const before = edited.find(({ _id }) => _id === note._id)
          const close = () => setEdited(edited => edited.filter(note => note !== before))
          return (
            <li key={note._id} className={styles.note} data-edited={!!before || undefined}>
              <NoteItem
                note={note}
                form={before && <NoteEdit note={before} onClose={close} />}
                onEdit={() => setEdited([...edited, note])}
                onDelete={() => setUnwanted(note)}
              />
            </li>
          )
        })}
      </ul>
      {pager && <div className={`table-pagination_profile_note ${styles.pages}`}>{pager}</div>}
      <ConfirmDialog
        id="myModalDelete"
        opened={notes.some(({ _id }) => _id === unwanted?._id)}
        onClose={() => setUnwanted(undefined)}
        title={t('contact.qeyd_delete_title')}
        confirmClass="delete_contact_notes"
        onConfirm={() => unwanted && save('deleteNoteContact', [unwanted._id], { done: 'contact.qeyd_silindi' })}
      >
        {t('contact.qeyd_delete')}
      </ConfirmDialog>
    </>
  )
})

const names = {
  text: 'note-div-edit',
  tags: 'tagsedit',
  upload: 'noteFileInputButtonEdit',
  files: 'notesFileInputEdit',
  uploaded: 'noteAddFileDropdownEdit',
  save: 'edit_form_notes',
}

const NoteEdit = observer(function NoteEdit({ note, onClose }: { note: NoteRecord; onClose(): void }) {
  const { busy, save } = useSave()
  return (
    <NoteForm
      note={note}
      names={names}
      label={t('accounts.save')}
      busy={busy}
      onSave={({ _id, text, ...lists }) =>
        save('editNoteContact', [{ ...lists, ...(text !== note.text && { text }) }, _id, seenLists(note, lists)], {
          done: 'contact.qeyd_redakte',
          refused({ error }) {
            const isGone = error === TolvanErrorReasons.noObjectFound
            if (isGone) showAlert('danger', t('task.noteIsGone'))
            return isGone
          },
        })
      }
      onClose={onClose}
    />
  )
})
