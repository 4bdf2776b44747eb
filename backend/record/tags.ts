import type { Me } from 'backend/platform/me'
import { CallError } from 'live/CallError'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { newId } from 'model/platform/ids'
import { fold } from 'model/platform/letters'
import { TagRecord } from 'model/record/dictionaries'
import { nameOfNew, newTag } from 'model/record/tags'
import { Tags } from './kinds'

/** The fields in which records keep their tags. */
const tagFields = ['tagIds', 'tags']

/**
 * What a form sends of a record, with its tags as the record keeps them. New ones are stored in the same transaction, unless
 * a colleague has made them meanwhile. Those that somebody has deleted meanwhile are left out.
 */
export function withTags<Fields extends object>(me: Me, fields: Fields): Fields {
  const sent = Object.entries(fields).filter(([name, ids]) => tagFields.includes(name) && ids)
  return { ...fields, ...Object.fromEntries(sent.map(([name, ids]) => [name, storedTags(me, ids)])) }
}

function storedTags(me: Me, ids: readonly string[]): string[] {
  const hasNew = ids.some(id => nameOfNew(id) !== undefined)
  const idOf = new Map(hasNew ? me.find(Tags).map(({ _id, name }) => [fold(name), _id]) : [])
  const stored = ids.flatMap(id => {
    const name = nameOfNew(id)
    if (name === undefined) return me.get(Tags, id) ? id : []
    const known = idOf.get(fold(name)) ?? make(me, name)
    idOf.set(fold(name), known)
    return known
  })
  return [...new Set(stored)]
}

function make(me: Me, name: string): string {
  const { success, data } = TagRecord.safeParse({ _id: newId(), name })
  if (!success) throw new CallError(TolvanErrorReasons.invalidObject, 'tagIds')
  return me.insert(Tags, data)._id
}

/** The id of the tag of this name, which is made where there is none. */
export const tagNamed = (me: Me, name: string) => storedTags(me, [newTag(name)])[0]!
