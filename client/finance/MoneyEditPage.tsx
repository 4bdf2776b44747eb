/*
 * Turns the id in the address into a record that can be edited. The outer component subscribes and
 * waits; the inner one is mounted once the record is there, because the form hook takes the record
 * as its starting point and hooks cannot follow an early return. The same record then supplies the
 * tab title, the project link and the id to delete.
 */
import { useSubscription } from 'client/platform/connection'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { useRemoval } from 'client/record/card/useRemoval'
import { AppNotFound } from 'client/ui/AppNotFound'
import { DeleteButton } from 'client/ui/DeleteButton'
import { Loading } from 'client/ui/Loading'
import { observer } from 'mobx-react-lite'
import type { OpenExpense, OpenIncome } from 'model/finance/financeMethods'
import type { MoneyKind } from 'model/finance/money'
import { recordKinds } from 'model/record/recordKinds'
import { Link, useParams } from 'react-router'
import { EditPage } from './EditPage'
import styles from './MoneyEditPage.module.css'
import { MoneyForm } from './MoneyForm'
import { useMoneyForm } from './useMoneyForm'

interface MoneyEditProps {
  kind: MoneyKind
}

/** The page of one expense or income, where all that the person sees of it can be changed. */
export const MoneyEditPage = observer(function MoneyEditPage({ kind }: MoneyEditProps) {
  const { _id = '' } = useParams()
  const { docs, ready, isChanging } = useSubscription(`this.${kind}`, _id)
  // The names of its tags stand in the form from the start.
  const tags = useSubscription('tags')
  const [record] = docs
  // This has to come before the test for a record: while something is still on its way, empty
  // `docs` would be taken for a record that does not exist.
  if (!tags.ready || !ready || isChanging) return <Loading />
  // The key mounts a new form when the id in the address changes, so what was typed for one record
  // does not end up in the next.
  return record ? <EditForm key={_id} kind={kind} record={record} /> : <AppNotFound />
})

interface EditFormProps extends MoneyEditProps {
  record: OpenExpense | OpenIncome
}

const EditForm = observer(function EditForm({ kind, record }: EditFormProps) {
  const form = useMoneyForm({ kind, record })
  const { project, projectName } = record
  const { module, listPath } = recordKinds[kind]
  // The outer array is the list of arguments, the inner one the list of ids: the method takes
  // several records and gets one here.
  const { isLeaving, remove } = useRemoval({
    method: kind === 'expense' ? 'deleteExpenses' : 'deleteIncomes',
    args: [[record._id]],
    done: 'deletedSuccessfully',
    listPath,
  })
  const title = t(`report.${kind}`)
  return (
    <EditPage
      form={form}
      saveClass={form.facts.edit}
      tabTitle={record.name}
      isLeaving={isLeaving}
      tools={
        can(module, 'delete') && (
          <DeleteButton
            text={t('delete')}
            disabled={form.busy}
            id="deleteModal"
            confirmId="deleteButton"
            title={t(`${kind}.deleteTitle`)}
            name={record.name}
            onConfirm={remove}
          >
            {t('delete_title_content')}
          </DeleteButton>
        )
      }
      title={
        projectName ? (
          <>
            {title}{' '}
            <span className={styles.project}>
              (
              {can('projects', 'show') ? (
                <Link to={recordKinds.project.path + project}>{projectName}</Link>
              ) : (
                projectName
              )}
              )
            </span>
          </>
        ) : (
          title
        )
      }
    >
      <MoneyForm form={form} place="page" />
    </EditPage>
  )
})
