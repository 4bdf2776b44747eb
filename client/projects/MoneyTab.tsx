/*
 * Lists the incomes or the expenses of one project, page by page, with dialogs to add and to
 * delete one. The kind chooses the subscriptions, texts, rights and the delete method, so both
 * tabs share this code. A count subscription gives the number of pages, and a second subscription
 * brings the rows of the current page. The dialogs are driven by local state, while the total
 * below the list comes with the project.
 */
import { ActionIcon, Button, Switch } from '@mantine/core'
import { IconPencil, IconPlus, IconTrash } from '@tabler/icons-react'
import { MoneyDialog } from 'client/finance/MoneyDialog'
import { useStillRows, useSubscription } from 'client/platform/connection'
import { centsText } from 'client/platform/numbers'
import { can, canEdit } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { ownCurrency } from 'client/record/names'
import { canGoOn } from 'client/staged/facts'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { EmptyState } from 'client/ui/EmptyState'
import { Pager } from 'client/ui/Pager'
import { PictureGallery } from 'client/ui/PictureGallery'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import type { ExpenseRow, IncomeRow } from 'model/finance/financeMethods'
import type { MoneyKind } from 'model/finance/money'
import { journalPaginationLimit } from 'model/platform/codes'
import { displaySimpleDate } from 'model/platform/dates'
import type { OpenProject } from 'model/projects/projectCard'
import { pageCount } from 'model/record/listTables'
import { recordKinds } from 'model/record/recordKinds'
import { useState } from 'react'
import { Link } from 'react-router'
import styles from './MoneyTab.module.css'
import { sumsText } from './sumsText'

/**
 * What differs by kind: the text for an empty list, the server method that deletes and the label
 * of the total. The keys have to match the values of MoneyKind, as the component looks its entry
 * up by kind.
 */
const lists = {
  income: { none: 'project.noIncomes', remove: 'deleteIncomes', total: 'paidAmount' },
  expense: { none: 'project.noExpenses', remove: 'deleteExpenses', total: 'report.totalAmount' },
} as const

interface MoneyTabProps {
  kind: MoneyKind
  project: OpenProject
}

/** What the project has earned, or what it has cost. */
export const MoneyTab = observer(function MoneyTab({ kind, project }: MoneyTabProps) {
  const { none, remove, total } = lists[kind]
  const { module, path } = recordKinds[kind]
  // The page somebody turned to last. It may lie beyond the end once rows are deleted, so the page
  // shown is worked out from it below.
  const [asked, setPage] = useState(1)
  const [isAdding, setAdding] = useState(false)
  // Whether the payment being added is said to be the last one, which completes the project. It is
  // kept here because the switch and the dialog's completes both need it.
  const [isLast, setLast] = useState(false)
  // The row somebody wants to delete. It also opens the question, so undefined means closed, and
  // the confirming code may rely on a row being there.
  const [leaving, setLeaving] = useState<ExpenseRow | IncomeRow>()
  const { save } = useSave()
  const search = { project: project._id }
  const [totals] = useSubscription(`${kind}Count`, search).docs
  // Until the count has arrived it is taken as 0, which leaves the pager hidden.
  const pages = pageCount(totals?.count ?? 0, journalPaginationLimit)
  // Keeps the page within what exists: with page 3 asked for and 2 pages left, min(3, max(1, 2))
  // gives 2. With no pages at all it gives 1, so the offset never becomes negative.
  const page = Math.min(asked, Math.max(1, pages))
  // Pages count from 1 but the offset from 0: with a limit of 10, page 3 would skip 20 rows.
  const offset = (page - 1) * journalPaginationLimit
  // Asks for one page only, the newest dates first. The name is put together from the kind, as in
  // all.incomes.
  const { docs, ready, keepStill } = useSubscription(`all.${kind}s`, search, journalPaginationLimit, offset, {
    date: -1,
  })
  useStillRows(keepStill)
  // One list draws both kinds, so it may only read fields that incomes and expenses share.
  const rows: (ExpenseRow | IncomeRow)[] = docs
  const { _id, currency, payments, expenses } = project
  // These sums belong to the project and not to the rows at hand, so they stay the same on every
  // page. If they are missing, the total is left out.
  const sums = kind === 'income' ? payments : expenses
  // Only an income can complete a project, only while the project can still go on, and only for
  // somebody who may edit its status. Otherwise the switch is not drawn and completes stays false,
  // whatever isLast holds.
  const mayComplete = kind === 'income' && canGoOn('project', project) && canEdit('projects', 'status')
  return (
    <>
      {can(module, 'add') && (
        <Button variant="default" className={styles.add} leftSection={<IconPlus />} onClick={() => setAdding(true)}>
          {t('menu.new')}
        </Button>
      )}
      {rows.length > 0 ? (
        <ul>
          {rows.map(row => (
            <li key={row._id}>
              <div className={styles.row}>
                {row.amount !== undefined && (
                  <span className={styles.amount}>{`${centsText(row.amount)} ${row.currency ?? ''}`}</span>
                )}
                <span className={styles.name}>{row.name}</span>
                <span className={styles.date}>{displaySimpleDate(row.date)}</span>
                {can(module, 'edit') && (
                  <ActionIcon
                    component={Link}
                    to={path + row._id}
                    title={t('edit')}
                    aria-label={`${t('edit')}: ${row.name}`}
                  >
                    <IconPencil />
                  </ActionIcon>
                )}
                {can(module, 'delete') && (
                  <ActionIcon
                    id={row._id}
                    className="removeExp"
                    title={t('delete')}
                    aria-label={`${t('delete')}: ${row.name}`}
                    onClick={() => setLeaving(row)}
                  >
                    <IconTrash />
                  </ActionIcon>
                )}
              </div>
              {(row.description || row.photo) && (
                <div className={styles.more}>
                  {row.description && <p>{row.description}</p>}
                  <PictureGallery pictures={row.photo ? [row.photo] : []} />
                </div>
              )}
            </li>
          ))}
        </ul>
      ) : ready ? (
        <EmptyState text={t(none)} />
      ) : (
        <SkeletonRows count={3} />
      )}
      {pages > 1 && <Pager page={page} pages={pages} onTurn={setPage} className={`${kind}_list_pagination`} />}
      {sums && (
        <p className={styles.total}>
          {t(total)} <b>{sumsText(sums, currency ?? ownCurrency())}</b>
        </p>
      )}
      <MoneyDialog
        kind={kind}
        id={`${kind}Add`}
        project={{ _id, currency }}
        completes={mayComplete && isLast}
        opened={isAdding}
        onClose={() => {
          setAdding(false)
          // The next payment is asked anew whether it is the last one.
          setLast(false)
        }}
      >
        {mayComplete && (
          <Switch
            id="completesProject"
            className={styles.last}
            label={t('project.completesWithPayment')}
            checked={isLast}
            onChange={event => setLast(event.currentTarget.checked)}
          />
        )}
      </MoneyDialog>
      <ConfirmDialog
        id="removeMoney"
        confirmId="confirmRemoveMoney"
        opened={!!leaving}
        onClose={() => setLeaving(undefined)}
        title={t(`${kind}.deleteTitle`)}
        name={leaving?.name}
        confirm={t('delete')}
        onConfirm={() => save(remove, [[leaving!._id]], { done: 'project.moneyDeleted' })}
      >
        {t('areYouSure')} {t('cannotRevert')}
      </ConfirmDialog>
    </>
  )
})
