/*
 * Lists the saved filters for one kind of records in a popover, and lets people apply, add, change
 * or remove them. The rows come from a subscription and are narrowed by the text in the search
 * field. Each choice is wrapped so that the popover closes before the action runs. Editing and
 * removing happen in dialogs that are rendered beside the popover and driven by useOpened, so they
 * stay when it closes. The applied filter is read from the search, which gives the button its
 * label and marks the current row.
 */
import { ActionIcon, Popover, UnstyledButton } from '@mantine/core'
import { IconArrowBackUp, IconBookmark, IconPencil, IconPlus, IconTrash } from '@tabler/icons-react'
import { showAlert } from 'client/platform/alerts'
import { useSubscription } from 'client/platform/connection'
import { lazy } from 'client/platform/lazy'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { useOpened } from 'client/record/entries/useOpened'
import type { ListSearch } from 'client/record/list/listSearch'
import { ToolButton } from 'client/record/list/ToolButton'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { Ellipsis } from 'client/ui/Ellipsis'
import { SearchField } from 'client/ui/SearchField'
import { useStepBack } from 'client/ui/useStepBack'
import { observer } from 'mobx-react-lite'
import { wordTest } from 'model/platform/words'
import type { FilterRow } from 'model/record/filterMethods'
import type { SavedFilter } from 'model/record/filters'
import { type FilteredKind, recordKinds } from 'model/record/recordKinds'
import { useRef, useState } from 'react'
import styles from './SavedFilterMenu.module.css'

/**
 * Imported dynamically, so the editor's module is not loaded along with the menu.
 */
const FilterEditor = lazy(() => import('./FilterEditor'), 'FilterEditor')

/** The searches that people keep: one click looks for the same again. */
export const SavedFilterMenu = observer(function SavedFilterMenu({ search }: { search: ListSearch }) {
  // The cast checks nothing at run time: the menu is meant for lists whose kind is a FilteredKind,
  // since the next line looks up its filterType.
  const kind = search.kind as FilteredKind
  const filters = useSubscription('all.filters', recordKinds[kind].filterType).docs
  const [isOpen, setOpen] = useState(false)
  useStepBack(isOpen, () => setOpen(false))
  // This state belongs to the menu and not to the popover's content, so the text outlives a
  // closing until toggle clears it.
  const [wanted, setWanted] = useState('')
  // What is opened holds the deed, the filter concerned, a key for this opening and the props for
  // the dialog. One state serves both dialogs, so they cannot be open at once.
  const { opened, add, open } = useOpened<SavedFilter>()
  const opener = useRef<HTMLButtonElement>(null)
  const { save } = useSave()
  const { appliedFilter } = search
  const isMeant = wordTest(wanted)
  // Empty when no name matches as well as when there are no filters at all; the same message is
  // shown for both.
  const found = filters.filter(({ name }) => isMeant(name))

  function toggle() {
    // Cleared on opening rather than on closing, because choices, the step back and the popover
    // itself close the menu without passing through here.
    if (!isOpen) setWanted('')
    setOpen(!isOpen)
  }
  /** All that one chooses in the menu closes it. Its button has the focus then, also when a dialog has been closed. */
  const choice = (action: () => void) => () => {
    // The focus moves while the clicked entry is still there, and before the action, so that a
    // dialog opened by it finds the focus on a button that remains.
    opener.current?.focus()
    setOpen(false)
    action()
  }
  /** One that is outdated has to be mended first. */
  const apply = (filter: FilterRow) =>
    choice(() => {
      // Only a filter that is not outdated reaches the search. For an outdated one the alert is
      // shown and its editor opens, and the current search stays as it was.
      if (!filter.isOutdated) return search.apply(filter)
      showAlert('danger', t('search.filterOutdated'))
      open('edit', filter)
    })

  // The editor reads its filter into the form only when it is mounted, so the key makes each
  // opening start from the filter given then. Without it, a second opening could show the values
  // of the first. When no filter is applied, the entry for resetting is left out and no row is
  // marked as current.
  return (
    <>
      <Popover
        width={300}
        position="bottom-end"
        trapFocus
        returnFocus
        withRoles={false}
        opened={isOpen}
        onChange={setOpen}
      >
        <Popover.Target>
          <ToolButton
            ref={opener}
            id="dropdownMenuFilter"
            className={styles.opener}
            icon={IconBookmark}
            label={appliedFilter?.name ?? t('table_filter')}
            isMenu
            isOpen={isOpen}
            isNarrowing={!!appliedFilter}
            onClick={toggle}
          />
        </Popover.Target>
        <Popover.Dropdown className={styles.layer}>
          <SearchField id="searchFilterTemplateInput" label={t('filter_search')} value={wanted} onChange={setWanted} />
          <p className={styles.title}>{t('filter_templates')}</p>
          <ul className={styles.list}>
            {found.map(filter => (
              <li key={filter._id} className={styles.entry}>
                <UnstyledButton
                  className={styles.name}
                  aria-current={filter._id === appliedFilter?._id || undefined}
                  onClick={apply(filter)}
                >
                  <Ellipsis>{filter.name}</Ellipsis>
                  {filter.isOutdated && <span className={styles.outdated}>{t('search.notValid')}</span>}
                </UnstyledButton>
                <ActionIcon
                  aria-label={`${t('settings.edit')} ${filter.name}`}
                  title={t('settings.edit')}
                  onClick={choice(() => open('edit', filter))}
                >
                  <IconPencil />
                </ActionIcon>
                <ActionIcon
                  aria-label={`${t('delete')} ${filter.name}`}
                  title={t('delete')}
                  onClick={choice(() => open('remove', filter))}
                >
                  <IconTrash />
                </ActionIcon>
              </li>
            ))}
          </ul>
          {found.length === 0 && <p className={styles.none}>{t('not_yet_has_filter')}</p>}
          {appliedFilter && (
            <UnstyledButton className={styles.reset} onClick={choice(() => search.reset())}>
              <IconArrowBackUp aria-hidden />
              {t('table.reset')}
            </UnstyledButton>
          )}
          <UnstyledButton className={styles.add} onClick={choice(add)}>
            <IconPlus aria-hidden />
            {t('create_new_filter_template')}
          </UnstyledButton>
        </Popover.Dropdown>
      </Popover>
      {opened && opened.deed !== 'remove' && (
        <FilterEditor key={opened.opening} kind={kind} filter={opened.entry} {...opened.dialog} />
      )}
      {opened?.deed === 'remove' && (
        <ConfirmDialog
          {...opened.dialog}
          id="deleteFilterModal"
          title={t('delete_search_filter_header')}
          onConfirm={() => save('delete.filter', [opened.entry._id], { done: 'deleted' })}
        >
          {t('are_you_sure_delete_search_filter', { name: opened.entry.name })}
        </ConfirmDialog>
      )}
    </>
  )
})
