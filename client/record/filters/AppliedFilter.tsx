import { Button } from '@mantine/core'
import { t } from 'client/platform/texts'
import type { ListSearch } from 'client/record/list/listSearch'
import { Ellipsis } from 'client/ui/Ellipsis'
import { observer } from 'mobx-react-lite'
import styles from './AppliedFilter.module.css'

/** Says which saved filter or what search leaves records out of a list, and brings them back. */
export const AppliedFilter = observer(function AppliedFilter({ search }: { search: ListSearch }) {
  const name = search.appliedFilter?.name ?? (search.isNarrowed && search.words)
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
