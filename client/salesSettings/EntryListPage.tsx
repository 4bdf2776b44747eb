/*
 * Looks up a list by its name and hands it to `EntriesPage`.
 */
import { EntriesPage } from 'client/record/entries/EntriesPage'
import { type EntryListName, entryLists } from './entryLists'

export const EntryListPage = ({ of }: { of: EntryListName }) => <EntriesPage list={entryLists[of]} />
