import { Button } from '@mantine/core'
import { IconTag } from '@tabler/icons-react'
import { isDesktop } from 'client/platform/device'
import { t } from 'client/platform/texts'
import { ofNotes, useAttachments } from 'client/record/attachments'
import { useOpenEditor } from 'client/record/card/openEditors'
import { TagInput } from 'client/record/fields/TagInput'
import { tagIdsOf, tagNames } from 'client/record/tags'
import { FileInput } from 'client/ui/FileInput'
import { SaveButton } from 'client/ui/SaveButton'
import { finishTyping, typedSince } from 'client/ui/typing'
import { useDraft } from 'client/ui/useDraft'
import { useForm } from 'client/ui/useForm'
import { observer } from 'mobx-react-lite'
import type { NoteRecord } from 'model/activity/notes'
import { useEffect, useRef } from 'react'
import styles from './NoteForm.module.css'

type NoteContent = Pick<NoteRecord, '_id' | 'text' | 'images' | 'files' | 'tagIds'>

interface NoteFormProps {
  /** Whose next note this is; `stored` finds it once the back-end has it. */
  next?: { record: string; stored(id: string): NoteRecord | undefined }
  /** The one that is being edited. */
  note?: NoteRecord
  /** Styles, tests and outside scripts know the elements by these. */
  names: Record<'text' | 'tags' | 'upload' | 'files' | 'uploaded' | 'save', string>
  label: string
  busy: boolean
  /** Stores the note and tells whether it was done. Until then everything stays in the form. */
  onSave(content: NoteContent): Promise<boolean>
  onClose?(): void
}

/** Text, tags, pictures and files of a note. */
export const NoteForm = observer(function NoteForm({ next, note, names, label, busy, onSave, onClose }: NoteFormProps) {
  const element = useRef<HTMLDivElement>(null)
  const field = useRef<HTMLTextAreaElement>(null)
  const form = useForm({ initialValues: { text: note?.text ?? '', tags: tagNames(note?.tagIds) } })
  useDraft(next?.record, form)
  useOpenEditor(() => !!note && form.isDirty())
  const uploads = useAttachments(ofNotes, note, next?.record)
  const { text, tags } = form.values
  const isEmpty = !text.trim()
  const arrived = busy ? undefined : next?.stored(uploads.id)

  useEffect(() => {
    if (!note) return
    field.current?.focus()
    // Behind the last word, where most people go on.
    field.current?.setSelectionRange(text.length, text.length)
  }, [])

  useEffect(() => {
    if (!arrived) return
    // The answer got lost on the way. What was typed and attached since belongs to another note.
    uploads.taken([...arrived.images, ...arrived.files])
    if (typedSince(arrived.text, text) !== text) goOn(arrived.text)
  }, [arrived])

  /** What was typed on while the note was on its way belongs to the next one. */
  function goOn(stored: string) {
    const next = typedSince(stored, form.getValues().text)
    form.reset()
    form.setFieldValue('text', next)
  }

  async function submit() {
    if (!(await finishTyping(element.current!))) return
    const { text, tags } = form.getValues()
    const tagIds = tagIdsOf(tags, note?.tagIds)
    const images = uploads.idsIn('notes_images')
    const files = uploads.idsIn('notes_file')
    // A new note keeps its id until it is stored: one that is sent twice is stored once.
    if (!(await onSave({ _id: note?._id ?? uploads.id, text, images, files, tagIds }))) return
    uploads.taken()
    goOn(text)
    if (onClose) onClose()
    // The button is of no use now and would lose the focus. On a phone the keyboard would hide the new note.
    else if (isDesktop()) field.current?.focus()
  }

  return (
    <div ref={element}>
      <FileInput
        uploads={uploads}
        id={names.files}
        buttonId={names.upload}
        listId={names.uploaded}
        disabled={busy}
        removeMark={({ _id, collection }) => ({
          id: _id,
          className: collection === 'notes_images' ? 'deleteimage' : 'deletefile',
        })}
        beside={
          <>
            <TagInput
              id={names.tags}
              label={null}
              aria-label={t('profile.tags')}
              variant="unstyled"
              className={styles.tags}
              comboboxProps={{ width: 240 }}
              leftSection={<IconTag aria-hidden />}
              value={tags}
              onChange={tags => form.setFieldValue('tags', tags)}
              readOnly={busy}
            />
            <div className={styles.buttons}>
              {onClose && (
                <Button variant="subtle" color="gray" className="setEditedNotesId" disabled={busy} onClick={onClose}>
                  {t('cancel')}
                </Button>
              )}
              <SaveButton
                className={names.save}
                busy={busy || uploads.busy}
                data-disabled={isEmpty || undefined}
                aria-disabled={isEmpty}
                title={isEmpty ? t('noteNeedsText') : undefined}
                onClick={isEmpty ? () => field.current?.focus() : submit}
              >
                {label}
              </SaveButton>
            </div>
          </>
        }
      >
        <textarea
          ref={field}
          id={names.text}
          className={styles.text}
          aria-label={t('contact.serh_elave')}
          placeholder={t('contact.serh_placeholder')}
          // One that is edited closes then.
          readOnly={busy && !!note}
          value={text}
          onChange={({ currentTarget }) => form.setFieldValue('text', currentTarget.value)}
        />
      </FileInput>
    </div>
  )
})
