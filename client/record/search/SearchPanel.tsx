/*
 * Draws the side panel in which a list's search is filled in. The filter is kept on the list's
 * search object, so what was entered does not depend on the panel staying drawn. Submitting, or a
 * change in certain controls, reads criteria and words from that filter and passes both to the
 * list. Reset goes to the search object, whose count of resets rebuilds the form.
 */
import { Button } from '@mantine/core'
import { IconArrowBackUp, IconSearch } from '@tabler/icons-react'
import { maySend } from 'client/platform/alerts'
import { t } from 'client/platform/texts'
import type { ListSearch } from 'client/record/list/listSearch'
import { SidePanel } from 'client/ui/SidePanel'
import { finishTyping } from 'client/ui/typing'
import { observer } from 'mobx-react-lite'
import { isMoney } from 'model/record/recordKinds'
import type { FormEvent } from 'react'
import type { Control } from './controls'
import { FilterForm } from './FilterForm'
import { filterOf } from './filterState'
import styles from './SearchPanel.module.css'
import { searchWords } from './searchWords'

interface SearchPanelProps {
  search: ListSearch
  formId: string | undefined
  opened: boolean
  onClose(): void
}

/** What a list looks for. A name and a picked record are looked for at once, all else with the button. */
export const SearchPanel = observer(function SearchPanel({ search, opened, onClose, ...names }: SearchPanelProps) {
  const { kind, resets } = search
  // A given id wins; otherwise the kind 'task' gives 'searchTask'. The button stands in the foot,
  // outside the form, and submits it through this id.
  const { formId = kind ? `search${kind[0]!.toUpperCase()}${kind.slice(1)}` : 'search-panel' } = names
  search.form ??= filterOf(search)
  const filter = search.form

  async function submit(event: FormEvent<HTMLFormElement>) {
    event.preventDefault()
    // The form is read from the event before the wait, since currentTarget is null once the event
    // has been handled. If maySend refuses, the panel stays open and the list keeps its search.
    if (!maySend(await finishTyping(event.currentTarget), t('accounts.zapolniteli_polya_korrektno'))) return
    search.search(filter.criteria(), searchWords(filter))
    onClose()
  }
  function follow({ isName, input }: Control) {
    // Picking a contact searches at once and leaves the panel open, while a range of days waits
    // for the button.
    if (isName || input === 'record' || input === 'owner') search.search(filter.criteria(), searchWords(filter))
  }

  return (
    <SidePanel
      opened={opened}
      onClose={onClose}
      title={t('table.searchHeader')}
      foot={
        <>
          <Button
            id="searchForm"
            className="searchTableButton"
            type="submit"
            form={formId}
            leftSection={<IconSearch />}
          >
            {t('table.axtar')}
          </Button>
          <Button
            id="resetForm"
            className="searchTableResetButton"
            variant="default"
            leftSection={<IconArrowBackUp />}
            onClick={() => search.reset()}
          >
            {t(isMoney(kind) ? 'clear' : 'table.reset')}
          </Button>
        </>
      }
    >
      {/* What stands half typed in a field goes with the field. */}
      <form key={resets} id={formId} className={styles.form} noValidate onSubmit={submit}>
        <h3 className={styles.heading}>{t('search.param')}:</h3>
        <FilterForm filter={filter} onChange={follow} />
      </form>
    </SidePanel>
  )
})
