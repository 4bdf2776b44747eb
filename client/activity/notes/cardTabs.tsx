/*
 * Describes the two card tabs for notes, one to write and one to read them, and gives both the
 * kind and id of the open record. NoteAdd and NoteList are created when `draw` is called.
 */
import { IconPencil } from '@tabler/icons-react'
import type { CardTab, OpenCard } from 'client/record/card/cardSpec'
import { NoteAdd } from './NoteAdd'
import { NoteList } from './NoteList'

export const noteAction = ({ facts, record }: OpenCard): CardTab => ({
  paneId: 'tab-4',
  text: 'contact.serh_elave',
  icon: IconPencil,
  draw: () => <NoteAdd kind={facts.kind} id={record._id} />,
})

export const notesTab = ({ facts, record, noteCount }: OpenCard): CardTab => ({
  paneId: 'tab-8',
  tabId: 'tab-8-note',
  text: 'contact.serhler',
  count: noteCount,
  draw: () => <NoteList kind={facts.kind} id={record._id} />,
})
