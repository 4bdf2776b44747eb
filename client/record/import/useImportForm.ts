/*
 * Carries an import from the uploaded file to the started job. Once a file is stored, the back-end
 * parses its columns, the person chooses a target for each, and both together become one request.
 * That same request feeds the trial and the real import, so what was checked is what is sent.
 * `begin` checks and sends it, while `drop` gives the upload up; both put the choices and typed
 * values back to their start.
 */
import { showAlert } from 'client/platform/alerts'
import { call } from 'client/platform/connection'
import { login } from 'client/platform/login'
import { reasonOf, useSave } from 'client/platform/save'
import { t, textOf } from 'client/platform/texts'
import type { StoredFile } from 'client/platform/uploads'
import type { OpenList } from 'client/record/list/listSpec'
import { required } from 'client/ui/required'
import { sayRefused, useUploads } from 'client/ui/useUploads'
import { CallError } from 'live/CallError'
import { uploadRefusal } from 'model/files/files'
import { exportDateFormat } from 'model/platform/codes'
import { fileDates } from 'model/record/fileDates'
import type { ImportColumn, ImportType } from 'model/record/imports'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import { useState } from 'react'
import { type ChosenTargets, targetsOf } from './importTargets'
import { useImportTrial } from './useImportTrial'

/**
 * A function, so that the user id is read when a form starts or is emptied, not once when the
 * module loads.
 */
const start = () => ({
  dateFormat: exportDateFormat as string,
  responsibleUser: login.userId ?? '',
  groupId: 'none',
})

/** What the form holds: an uploaded file, its columns, and what becomes of them. */
export function useImportForm(type: ImportType, list: OpenList, onStarted: (id: string) => void) {
  const { fields, definitions, search } = list
  // The file's id is kept with its columns, since the upload can change before the columns of the
  // next file arrive.
  const [read, setRead] = useState<{ fileId: string; columns: ImportColumn[] }>()
  const [chosen, setChosen] = useState<ChosenTargets>({})
  const [typed, setTyped] = useState(start)
  const { busy, save } = useSave()

  const uploads = useUploads({
    collection: 'import_files',
    single: true,
    mayAdd([file]) {
      // Said before the file that is there makes room.
      const refusal = file && uploadRefusal('import_files', file, true)
      if (refusal) sayRefused(textOf(refusal.key, { ...refusal.values }))
      return !refusal
    },
    onRefused: sayRefused,
    onStored: readColumns,
    // A failed removal is swallowed: the person has already moved on and could do nothing about
    // it.
    forget(files) {
      // The back-end clears away what nobody took.
      for (const { _id } of files) call('removeImportFile', _id).catch(() => undefined)
    },
  })
  const [file] = uploads.files
  // Columns count only for the file they were read from. This is also why `empty` can leave `read`
  // alone: without a file the ids differ and the list is empty.
  const columns = read && read.fileId === file?._id ? read.columns : []
  const targets = targetsOf(fields, definitions)

  async function readColumns({ _id }: StoredFile) {
    // Tested after the call, on success and on failure alike: an answer whose file is not the
    // first upload must neither set columns nor give up the file that took its place.
    const isCurrent = () => uploads.files[0]?._id === _id
    // Choices are kept by column name, so those for an earlier file could otherwise settle on
    // columns of the same name in this one.
    setChosen({})
    try {
      const columns = await call('parseImportData', _id, type)
      if (!isCurrent()) return
      setRead({ fileId: _id, columns })
      if (columns.length === 0) showAlert('warning', t('melumat_yoxdur'))
    } catch (error) {
      // Only a refusal by the back-end is explained to the person; anything else is thrown on as a
      // programming error.
      if (!(error instanceof CallError)) throw error
      if (!isCurrent()) return
      showAlert('danger', reasonOf(error))
      uploads.giveUp()
    }
  }

  // A column without a choice matches no target and is left out of the mappings. If "Tel" is
  // chosen as target "x", the result is the mapping of "x" with `importFieldName: 'Tel'`.
  const request = {
    ...typed,
    fileId: file?._id ?? '',
    type,
    mappings: columns.flatMap(({ name }) =>
      targets
        .filter(({ value }) => value === chosen[name])
        .map(({ mapping }) => ({ importFieldName: name, ...mapping })),
    ),
  }
  const { nameField } = recordKinds[search.kind as RecordKind]
  const isNamed = request.mappings.some(({ mapFieldName }) => mapFieldName === nameField)
  // No trial is asked for until a column goes to the name field and the date format can be read,
  // the same conditions that `begin` insists on.
  const trial = useImportTrial(isNamed && fileDates(typed.dateFormat) ? request : undefined, fields)

  function empty() {
    setChosen({})
    setTyped(start())
  }

  return {
    uploads,
    columns,
    targets,
    chosen,
    choose: (column: string, target: string) => setChosen({ ...chosen, [column]: target }),
    typed,
    type: (changes: Partial<typeof typed>) => setTyped({ ...typed, ...changes }),
    trial,
    /** The file is on its way, or its columns are. */
    isReading: uploads.busy || (file !== undefined && read?.fileId !== file._id),
    isStarting: busy,

    // The checks run in order and stop at the first failure, so one alert is shown at a time. The
    // name is demanded only if the list has such a field. An empty date format is told apart from
    // one that cannot be read.
    begin() {
      const name = fields.find(({ field }) => field === nameField)
      if (name && !isNamed) return showAlert('danger', required(textOf(name.name)))
      if (!typed.dateFormat.trim()) return showAlert('danger', t('dateFormatShouldBeSpecified'))
      if (!fileDates(typed.dateFormat)) return showAlert('danger', t('dateFormatIsUnclear'))
      void save('importData', [request], {
        // Runs with the id that the call returned. The form is emptied before the caller hears of
        // it, so it is ready for another file.
        after(id) {
          uploads.taken()
          empty()
          onStarted(id)
        },
      })
    },

    drop() {
      uploads.giveUp()
      empty()
    },
  }
}
export type OpenImportForm = ReturnType<typeof useImportForm>
