import { Button } from '@mantine/core'
import { t } from 'client/platform/texts'
import type { ListSearch } from 'client/record/list/listSearch'
import { filterOf } from 'client/record/search/filterState'
import { searchWords } from 'client/record/search/searchWords'
import { Ellipsis } from 'client/ui/Ellipsis'
import { observer } from 'mobx-react-lite'
import styles from './AppliedFilter.module.css'

/** Says which saved filter or what search leaves records out of a list, and brings them back. */
export const AppliedFilter = observer(function AppliedFilter({ search }: { search: ListSearch }) {
  const { appliedFilter, isNarrowed, words } = search
  // A link has led to certain records, and nobody has said which.
  const name = appliedFilter?.name ?? (isNarrowed && (words || searchWords(filterOf(search))))
  return (
    name && (
      <div className={styles.line}>
        <Ellipsis>{name}</Ellipsis>
        <Button variant="default" onClick={() => search.reset()}>
          {t('table.reset')}
        </Button>
      </div>
    )
  )
})
