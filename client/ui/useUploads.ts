import { showAlert } from 'client/platform/alerts'
import { t } from 'client/platform/texts'
import { type StoredFile, uploadFile } from 'client/platform/uploads'
import { CallError } from 'live/CallError'
import { makeAutoObservable, runInAction } from 'mobx'
import type { UploadCollection } from 'model/files/files'
import { newId } from 'model/platform/ids'
import { useEffect, useState } from 'react'
import { guardReload, useLeaveGuard } from './LeaveGuard'
import { ownDraft } from './useDraft'

interface UploadsOptions {
  /** Where files go; a function where it depends on the file. */
  collection: UploadCollection | ((file: File) => UploadCollection)
  /** Another file takes the place of the one before, once it has arrived. */
  single?: boolean
  /** What the form says about each file. */
  meta?: Record<string, unknown>
  /** Looks at what was chosen before anything is sent; `false` sends nothing. */
  mayAdd?(files: File[]): boolean
  onStored?(file: StoredFile): void
  onRefused?(reason: string): void
  /** Tells the back-end that the form gave up files that have arrived. */
  forget?(files: StoredFile[]): void
}

export interface UploadRow extends StoredFile {
  state: 'sending' | 'stored' | 'refused'
  /** The part that has arrived, from 0 to 1. */
  part: number
  /** Why it was refused. */
  reason?: string
}

/** For a form that does not show files which were refused. */
export const sayRefused = (reason: string) => showAlert('danger', t('errorDuringUpload') + reason)

const drafts = new Map<string, Uploads>()

guardReload(() => [...drafts.values()].some(({ rows }) => rows.length > 0))

/**
 * The files that a form sends along. Those that are still there when it closes are given up; `taken` keeps them. The form
 * of a record that has files already begins with those: the back-end forgets none that a record took. A form that may be
 * left half-filled finds its files again under the name of its `draft`.
 */
export function useUploads(options: UploadsOptions, before: StoredFile[] = [], draft?: string): Uploads {
  const [uploads] = useState(() => (draft && drafts.get(ownDraft(draft))) || new Uploads(before))
  uploads.options = options
  useEffect(() => {
    if (!draft) return () => uploads.giveUp()
    drafts.set(ownDraft(draft), uploads)
  }, [])
  useLeaveGuard({ isTyped: () => !!draft && uploads.rows.length > 0, outlivesPage: true })
  return uploads
}

export class Uploads {
  /** Holds them together until a record has taken them. */
  id = newId()
  options!: UploadsOptions
  rows: UploadRow[] = []
  #running = new Map<string, AbortController>()

  constructor(before: StoredFile[]) {
    this.show(before)
    makeAutoObservable(this, { options: false })
  }

  /** What the record has now, in place of what it had before. */
  show(files: StoredFile[]) {
    this.rows = files.map(file => ({ ...file, state: 'stored', part: 1 }))
  }

  /** Whether the form has to wait before it can be saved. */
  get busy() {
    return this.rows.some(({ state }) => state === 'sending')
  }

  get files(): StoredFile[] {
    return this.rows.filter(({ state }) => state === 'stored')
  }

  /** For the field of a record that names files of this collection. */
  idsIn(collection: UploadCollection): string[] {
    return this.files.filter(file => file.collection === collection).map(({ _id }) => _id)
  }

  add(files: File[]) {
    const { single, mayAdd } = this.options
    const chosen = single ? files.slice(0, 1) : files
    if (chosen.length === 0 || mayAdd?.(chosen) === false) return
    this.rows = this.rows.filter(({ state }) => state !== 'refused')
    if (single) this.#giveUp(this.rows.filter(({ state }) => state === 'sending'))
    for (const file of chosen) void this.#send(file)
  }

  remove({ _id }: StoredFile) {
    this.#giveUp(this.rows.filter(row => row._id === _id))
  }

  /** A saved record has the files now: all of them, if nothing else is said. */
  taken(ids = this.rows.map(({ _id }) => _id)) {
    this.rows = this.rows.filter(({ _id }) => !ids.includes(_id))
    this.id = newId()
  }

  giveUp() {
    this.#giveUp(this.rows)
  }

  #giveUp(rows: UploadRow[]) {
    const stored = rows.filter(({ state }) => state === 'stored')
    for (const { _id } of rows) this.#running.get(_id)?.abort()
    this.rows = this.rows.filter(row => !rows.includes(row))
    if (stored.length > 0) this.options.forget?.(stored)
  }

  async #send(file: File) {
    const { collection: place, meta } = this.options
    const collection = typeof place === 'function' ? place(file) : place
    const id = newId()
    this.rows.push({ _id: id, collection, name: file.name, size: file.size, state: 'sending', part: 0 })
    const row = this.rows.at(-1)!
    const running = new AbortController()
    this.#running.set(id, running)
    const onProgress = (part: number) => runInAction(() => Object.assign(row, { part }))
    try {
      const stored = await uploadFile(collection, file, { id, meta, onProgress, signal: running.signal })
      if (running.signal.aborted) return
      runInAction(() => Object.assign(row, { state: 'stored', part: 1 }))
      if (this.options.single) this.#giveUp(this.rows.filter(({ _id }) => _id !== id))
      this.options.onStored?.(stored)
    } catch (error) {
      if (running.signal.aborted) return
      if (!(error instanceof CallError)) throw error
      const { reason = '' } = error
      runInAction(() => Object.assign(row, { state: 'refused', reason }))
      this.options.onRefused?.(reason)
    } finally {
      this.#running.delete(id)
    }
  }
}
