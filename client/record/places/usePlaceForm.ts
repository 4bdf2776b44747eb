/*
 * Opens the form for a new or an existing place and turns what is typed into the arguments of the
 * add or edit method. An untouched field stays undefined in the form and shows the live place, so
 * changes from elsewhere appear at once. Saving an existing place sends only touched fields, with
 * the values seen before they were touched.
 */
import { isHidden } from 'client/platform/rights'
import { keyOf, markedField, useRecordForm } from 'client/record/add/useRecordForm'
import { type Field, heldFor, meaningOf } from 'client/record/fields/field'
import { type Document, valueAt } from 'live/selector'
import type { Methods } from 'model/api'
import { partOfSchema } from 'model/platform/schema'
import { useRef } from 'react'
import type { z } from 'zod'
import type { PlaceFormSpec } from './placeSpec'

interface PlaceFormOptions<Schema extends z.ZodObject> {
  /** Left out: a new one. */
  place?: z.output<Schema> & Document
  onSaved?(id: string, name: string, staysOpen: boolean): void
}

/** The form of a place. It holds what was touched; all other fields show the place as colleagues change it meanwhile. */
export function usePlaceForm<Schema extends z.ZodObject, Add extends keyof Methods, Edit extends keyof Methods>(
  spec: PlaceFormSpec<Schema, Add, Edit>,
  { place, onSaved }: PlaceFormOptions<Schema>,
) {
  const { module, nameField = 'name' } = spec
  // Of a new one nothing is hidden: the person types it himself.
  const shows = (path: string) => !place || !module || !isHidden(module, path.split('.')[0]!)
  // Hidden fields drop out first, then the panels left without any, so no empty frame is drawn.
  const panels = spec.panels
    .map(panel => ({ ...panel, fields: panel.fields.filter(({ path }) => shows(path)) }))
    .filter(panel => panel.fields.length > 0)
  const fields = panels.flatMap(panel => panel.fields)
  const seen = useRef<Fields>({})
  // Only undefined or null falls through to the place. An emptied field holds '' and stays empty,
  // rather than showing the stored value again.
  const shown = (typed: Fields, field: Field) =>
    typed[keyOf(field.path)] ?? (place ? heldFor(field, valueAt(place, field.path)) : (field.start ?? ''))

  const { form, field, ...open } = useRecordForm<Fields, Schema, Add | Edit>({
    start: Object.fromEntries(fields.map(({ path }) => [keyOf(path), undefined])),
    schema: place ? partOfSchema(spec.schema, shows) : spec.schema,
    // Makes a whole record of all shown fields, touched or not, so that the schema can check it.
    // The empty groups go in first and are filled field by field.
    means: typed =>
      fields.reduce((record, field) => withValue(record, field.path, meaningOf(field, shown(typed, field))), {
        ...groupsOf(fields),
        ...(place && { _id: place._id }),
      }),
    labels: Object.fromEntries(fields.map(({ path, label }) => [keyOf(path), label])),
    method: place ? spec.edit.method : spec.add!.method,
    nameField,
    // For an edit, touching only `contactPerson.phone` gives the changes `{ contactPerson: {
    // phone: … } }`; its neighbours are left out.
    args(record, isTouched) {
      if (!place) return spec.add!.args(record)
      const touched = fields.filter(({ path }) => isTouched(keyOf(path)))
      const changes = touched.reduce((all, { path }) => withValue(all, path, valueAt(record, path)), {} as Fields)
      return spec.edit.args(place._id, changes as never, seen.current as z.output<Schema>)
    },
    done: place ? 'data_saved' : 'settings.elave_edildi',
    onSaved: ({ record, staysOpen }) => onSaved?.(String(record._id), String(record[nameField]), staysOpen),
  })
  // Runs on each drawing. While a field is untouched its seen value follows the place; from the
  // first typing on it stands still, as the state the edit was begun from.
  for (const { path } of fields)
    if (form.values[keyOf(path)] === undefined) seen.current = withValue(seen.current, path, valueAt(place, path))

  return {
    ...open,
    panels,
    formId: spec.formId,
    // The form's own value would be undefined for an untouched field, so the shown one replaces
    // it.
    field: (drawn: Field) => ({ ...markedField({ field }, keyOf(drawn.path)), value: shown(form.values, drawn) }),
  }
}
export type OpenPlaceForm = Pick<ReturnType<typeof usePlaceForm>, 'element' | 'isHeld' | 'field' | 'panels' | 'formId'>

type Fields = Record<string, unknown>

/** What fields stand in is always sent with a new place, be it empty. */
const groupsOf = (fields: { path: string }[]): Fields =>
  Object.fromEntries(fields.filter(({ path }) => path.includes('.')).map(({ path }) => [path.split('.')[0]!, {}]))

/**
 * Returns a copy and leaves `record` as it was. With `{ a: { b: 1 } }`, the path `a.c` and 2 it
 * gives `{ a: { b: 1, c: 2 } }`. Paths have one dot at most: a third part would be ignored.
 */
const withValue = (record: Fields, path: string, value: unknown): Fields => {
  const [first, inner] = path.split('.') as [string, string?]
  return { ...record, [first]: inner ? { ...(record[first] as object), [inner]: value } : value }
}
