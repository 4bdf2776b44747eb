import { IconSearch } from '@tabler/icons-react'
import { lazy } from 'client/platform/lazy'
import { t } from 'client/platform/texts'
import { DialogButton } from 'client/record/list/DialogButton'
import type { ListSearch } from 'client/record/list/listSearch'
import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'

const SearchPanel = lazy(() => import('./SearchPanel'), 'SearchPanel')

/** Opens the search panel of a list. */
export const SearchTool = observer(function SearchTool({
  search,
  formId,
  className = '',
}: {
  search: ListSearch
  /** Where the list has no kind of record to name the form after. */
  formId?: string
  className?: string
}) {
  // It comes after the list, but before the first press.
  useEffect(() => void SearchPanel.load(), [])
  return (
    <div id="o-wrapper" className="o-wrapper">
      <DialogButton
        id="c-button--slide-right"
        className={`c-button ${className}`}
        icon={IconSearch}
        label={t('table.axtar')}
        isNarrowing={search.isNarrowed}
        dialog={(opened, close) => <SearchPanel search={search} formId={formId} opened={opened} onClose={close} />}
      />
    </div>
  )
})
