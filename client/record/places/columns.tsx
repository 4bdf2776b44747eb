/*
 * Builds the columns and the phone entry that lists of places share, for `PlaceList` to draw. The
 * makers take what differs between lists, such as the path or the key, and leave the drawing of a
 * cell to the shared cell helpers.
 */
import type { TextKey } from 'client/platform/texts'
import { type AnyRow, nameCell, sharedCell, textCell } from 'client/record/list/cells'
import { type NamedPlace, placeText } from 'client/record/names'
import type { PlaceColumn } from './PlaceList'

export const nameColumn = (path: string): PlaceColumn<{ _id: string } & NamedPlace> => ({
  key: 'name',
  title: 'suppliername',
  width: 220,
  cell: place => nameCell(path + place._id, placeText(place)),
})

/**
 * The key also types the row: `textColumn('phone', …)` fits only rows whose `phone` is a text or
 * left out.
 */
export const textColumn = <Key extends string>(
  key: Key,
  title: TextKey,
  width?: number,
): PlaceColumn<{ _id: string } & { [name in Key]?: string }> => ({
  key,
  title,
  width,
  cell: row => textCell(row[key]),
})

/** What a phone shows of a place. */
export const reachItem = ({ address = '', phone, ...place }: NamedPlace & { address?: string; phone?: string }) => ({
  title: placeText(place),
  about: address,
  phone,
})

/** Who looks after it, who can see it and since when it is there. */
export const lastColumns: PlaceColumn<AnyRow>[] = [
  { key: 'responsibleUser', title: 'contact.cavabdeh', cell: sharedCell('responsibleUser') },
  { key: 'groupId', title: 'lead.kimgorebiler', cell: sharedCell('groupId') },
  { key: 'createdAt', title: 'formsCreatedDate', cell: sharedCell('createdAtDate') },
]
