/*
 * Draws one list of entries together with its dialogs for adding, editing and deleting, all from
 * the description handed in as `list`. That description brings a hook for the rows, two components
 * for the dialogs and the classes of the buttons. The wanted page is kept here, goes into the
 * hook, and the hook answers with the rows and the page to show. A press on a line's button goes
 * up through `onOpen` to `useOpened`, and the deed noted there decides which dialog is drawn.
 * Adding has a flag of its own.
 */
import { ActionIcon, Button } from '@mantine/core'
import { IconPencil, IconPlus, IconTrash } from '@tabler/icons-react'
import { numberText } from 'client/platform/numbers'
import { type TextKey, t } from 'client/platform/texts'
import { Ellipsis } from 'client/ui/Ellipsis'
import { EmptyState } from 'client/ui/EmptyState'
import { Hint } from 'client/ui/Hint'
import { Page } from 'client/ui/Page'
import { Pager } from 'client/ui/Pager'
import { Panel } from 'client/ui/Panel'
import { RowTools } from 'client/ui/RowTools'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import type { Document } from 'live/selector'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useState } from 'react'
import type { EntryFormProps } from './EntryForm'
import type { RemovalProps } from './EntryRemoval'
import styles from './entries.module.css'
import { useOpened } from './useOpened'

interface EntryRow {
  entry: Document
  /**
   * Shown on the line, spoken in the labels of its buttons and handed to the removal dialog; the
   * edit form gets `entry` instead.
   */
  name: string
  /** What else is told of it. */
  about?: string
  /** The service itself has made it: it stays as it is. */
  isFixed?: boolean
}

export interface EntryRows {
  /**
   * Until this is true a skeleton stands for the rows and the total stays blank, so a list still
   * loading does not pass for an empty one.
   */
  ready: boolean
  /**
   * Those of the shown page. Their number serves as the total where `paging` is left out.
   */
  rows: EntryRow[]
  /** Where there are several pages: the one that is shown, and how many entries all have. */
  paging?: { page: number; pages: number; total: number }
}

export interface EntryList {
  title: TextKey
  /** They stand over the names, and over what else is told. */
  heads?: [TextKey, TextKey?]
  /** The same hooks each time; pages are counted from 1. */
  useRows(page: number): EntryRows
  /**
   * Drawn without an entry to add one, and a second time with an entry to edit it.
   */
  Form(props: EntryFormProps): ReactNode
  Removal(props: RemovalProps): ReactNode
  /** Classes of its buttons. Where one cannot change an entry, there is none for that. */
  buttons: { add?: string; edit?: string; remove: string }
  /** What to know of all of them. */
  hint?: TextKey
}

/** One of the lists that the company keeps: its entries, and the dialogs that add, edit and delete them. */
export const EntriesPage = observer(function EntriesPage({ list }: { list: EntryList }) {
  // The two components keep their capitals, since JSX takes a lower-case name for an HTML element.
  const { title, heads, buttons, hint, Form, Removal } = list
  // The page asked for. The pager shows `paging.page`, which the hook answers with, and a new
  // entry leads back to page 1.
  const [wanted, setWanted] = useState(1)
  const { ready, rows, paging } = list.useRows(wanted)
  // The form for adding stays mounted and has no key: closing it just turns this flag.
  const [isAdding, setAdding] = useState(false)
  // A closed dialog still leaves `opened` set, with `isOpen` false. So a line counts as open when
  // both `isOpen` and the `_id` agree.
  const { opened, open } = useOpened<EntryRow>()

  const add = (variant: 'filled' | 'default') => (
    <Button
      variant={variant}
      className={buttons.add}
      aria-label={t('users.add')}
      leftSection={<IconPlus />}
      onClick={() => setAdding(true)}
    >
      {t('users.add')}
    </Button>
  )

  return (
    <Page
      className={styles.page}
      title={t(title)}
      total={ready ? numberText(paging?.total ?? rows.length) : ''}
      actions={add('filled')}
    >
      {hint && (
        <div className={styles.hint}>
          <Hint>{t(hint)}</Hint>
        </div>
      )}
      <Panel isFlush>
        {heads && rows.length > 0 && (
          <div className={styles.heads} aria-hidden>
            <span>{t(heads[0])}</span>
            {heads[1] && <span className={styles.about}>{t(heads[1])}</span>}
            <span className={styles.buttons} />
          </div>
        )}
        {!ready && <SkeletonRows />}
        {ready && rows.length === 0 && <EmptyState text={t('noEntries')} action={add('default')} />}
        {ready && rows.length > 0 && (
          <ul aria-label={t(title)}>
            {rows.map(row => (
              <EntryLine
                key={row.entry._id}
                row={row}
                buttons={buttons}
                isOpen={!!opened?.isOpen && opened.entry?.entry._id === row.entry._id}
                onOpen={deed => open(deed, row)}
              />
            ))}
          </ul>
        )}
      </Panel>
      {paging && paging.pages > 1 && (
        <div className={styles.pager}>
          <Pager page={paging.page} pages={paging.pages} onTurn={setWanted} />
        </div>
      )}
      <Form opened={isAdding} onClose={() => setAdding(false)} onAdded={() => setWanted(1)} />
      {opened?.deed === 'edit' && <Form key={opened.opening} {...opened.dialog} entry={opened.entry.entry} />}
      {opened?.deed === 'remove' && (
        <Removal key={opened.opening} {...opened.dialog} id={opened.entry.entry._id} name={opened.entry.name} />
      )}
    </Page>
  )
})

interface EntryLineProps {
  row: EntryRow
  buttons: EntryList['buttons']
  /**
   * Keeps the line marked and its tools told while a dialog for this entry is open.
   */
  isOpen: boolean
  onOpen(deed: 'edit' | 'remove'): void
}

const EntryLine = observer(function EntryLine({ row, buttons, isOpen, onOpen }: EntryLineProps) {
  const { entry, name, about, isFixed = false } = row
  // The deed picks the id, the class and what `onOpen` is told: 'remove' on an entry with `_id`
  // "7" gives the id "delete_7". A fixed entry keeps its buttons, but disabled, and their title
  // says why.
  const button = (deed: 'edit' | 'remove', label: string, Icon: typeof IconPencil) => (
    <ActionIcon
      id={deed === 'edit' ? `edit_${entry._id}` : `delete_${entry._id}`}
      className={buttons[deed]}
      data-id={entry._id}
      data-name={name}
      disabled={isFixed}
      title={isFixed ? t('builtInEntry') : label}
      aria-label={`${label}: ${name}`}
      onClick={() => onOpen(deed)}
    >
      <Icon />
    </ActionIcon>
  )
  // `|| undefined` drops the attribute on a closed line; React would write a plain false as
  // data-open="false", which a `[data-open]` selector still matches.
  return (
    <li className={styles.entry} data-open={isOpen || undefined}>
      <Ellipsis className={styles.name}>{name}</Ellipsis>
      {about && <Ellipsis className={styles.about}>{about}</Ellipsis>}
      <RowTools isOpen={isOpen} className={styles.buttons}>
        {buttons.edit && button('edit', t('users.edit'), IconPencil)}
        {button('remove', t('users.delete'), IconTrash)}
      </RowTools>
    </li>
  )
})
