import { t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { type Document, valueAt } from 'live/selector'
import type { Methods } from 'model/api'
import type { z } from 'zod'
import type { PlaceSpec } from './placeSpec'

interface PlaceFormOptions<Schema extends z.ZodObject> {
  /** Left out: a new one. */
  place?: z.output<Schema> & Document
  onSaved?(saved: { _id: string; name: string }, staysOpen: boolean): void
}

/** The form of a place. It holds what was touched; all other fields show the place as colleagues change it meanwhile. */
export function usePlaceForm<Schema extends z.ZodObject, Add extends keyof Methods, Edit extends keyof Methods>(
  spec: PlaceSpec<Schema, Add, Edit>,
  { place, onSaved }: PlaceFormOptions<Schema>,
) {
  const fields = spec.panels.flatMap(panel => panel.fields)
  const shown = (typed: Record<string, unknown>, path: string, start: unknown = '') =>
    typed[keyOf(path)] ?? (place ? (valueAt(place, path) ?? '') : start)

  const { form, ...open } = useRecordForm<Record<string, unknown>, Schema, Add | Edit>({
    start: Object.fromEntries(fields.map(({ path }) => [keyOf(path), undefined])),
    schema: spec.schema,
    means: typed =>
      fields.reduce((record, { path, start }) => withValue(record, path, shown(typed, path, start)), {
        ...groupsOf(fields),
        ...(place && { _id: place._id }),
      }),
    wrong: { name: () => t('validationErrors.required', { name: t('suppliername') }) },
    method: place && spec.edit ? spec.edit.method : spec.add.method,
    nameField: 'name',
    args(record, isTouched) {
      if (!place || !spec.edit) return spec.add.args(record)
      const names = new Set(fields.filter(({ path }) => isTouched(keyOf(path))).map(({ path }) => path.split('.')[0]!))
      const changes = Object.fromEntries([...names].map(name => [name, (record as Record<string, unknown>)[name]]))
      return spec.edit.args(place._id, changes as Partial<z.output<Schema>>, place)
    },
    done: place ? 'data_saved' : 'settings.elave_edildi',
    onSaved: ({ record, staysOpen }) => onSaved?.(record as unknown as { _id: string; name: string }, staysOpen),
  })

  return {
    ...open,
    spec,
    field({ path, start }: { path: string; start?: unknown }) {
      const { value: _, ...props } = form.getInputProps(keyOf(path))
      const error = path === 'name' ? props.error : undefined
      return { ...props, error, value: shown(form.values, path, start), classNames: { input: error ? 'error' : '' } }
    },
  }
}
export type OpenPlaceForm = Pick<ReturnType<typeof usePlaceForm>, 'element' | 'isHeld' | 'field'> & {
  spec: Pick<PlaceSpec, 'panels'>
}

/** The form library takes a dot for a field within a field. */
const keyOf = (path: string) => path.replace('.', '_')

/** What fields stand in is always sent, be it empty. */
const groupsOf = (fields: { path: string }[]): Record<string, unknown> =>
  Object.fromEntries(fields.filter(({ path }) => path.includes('.')).map(({ path }) => [path.split('.')[0]!, {}]))

const withValue = (record: Record<string, unknown>, path: string, value: unknown): Record<string, unknown> => {
  const [first, inner] = path.split('.') as [string, string?]
  return { ...record, [first]: inner ? { ...(record[first] as object), [inner]: value } : value }
}
