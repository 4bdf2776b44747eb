/*
 * Narrows a task search to one assignee. The choice is read from the criteria of the search and
 * written back through it, so nothing is kept here.
 */
import { t } from 'client/platform/texts'
import { PersonSelect } from 'client/record/fields/selects'
import type { ListSearch } from 'client/record/list/listSearch'
import { observer } from 'mobx-react-lite'
import type { SearchCriteria } from 'model/record/criteria'
import { deletedPerson } from 'model/record/criterion'
import styles from './AssigneeFilter.module.css'

/** Whose tasks are shown. The rest of the search stays as it is. */
export const AssigneeFilter = observer(function AssigneeFilter({ search }: { search: ListSearch }) {
  const criteria = (search.criteria ?? {}) as SearchCriteria<'task'>
  return (
    <PersonSelect
      id="responsibleUserTasks"
      className={styles.filter}
      label={undefined}
      aria-label={t('contact.tapsiriq_verilen_sexs')}
      entries={[{ value: deletedPerson, label: t('deleted_user') }]}
      prompt={{ value: '', label: t('contact.tapsiriq_verilen_sexs') }}
      value={criteria.responsibleUser ?? ''}
      onChange={person => {
        // The prompt has the value '', which becomes undefined: choosing it drops the condition
        // instead of asking for a person with an empty id. Empty words are dropped in the same
        // way.
        const wanted: SearchCriteria<'task'> = { ...criteria, responsibleUser: person || undefined }
        search.search(wanted, search.words || undefined)
      }}
    />
  )
})
