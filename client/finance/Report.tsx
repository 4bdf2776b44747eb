/*
 * Draws the page of one report: the balance and the tables of what it holds, with its details
 * beside them. It waits until the report and the supporting data have arrived, then works out from
 * the person's rights which kinds of money to show. That one list feeds both the tables and the
 * add buttons. Booking happens in dialogs on the page, and deleting runs through `useRemoval`,
 * which also leads back to the list.
 */
import { Button } from '@mantine/core'
import { IconFileInvoice, IconPencil, IconPlus } from '@tabler/icons-react'
import { useSubscription } from 'client/platform/connection'
import { useWidth } from 'client/platform/device'
import { can, canSee } from 'client/platform/rights'
import { language, t } from 'client/platform/texts'
import { useRemoval } from 'client/record/card/useRemoval'
import { personName, userGroupName } from 'client/record/names'
import { Portrait } from 'client/record/people'
import { tagNames } from 'client/record/tags'
import { AppNotFound } from 'client/ui/AppNotFound'
import { DeleteButton } from 'client/ui/DeleteButton'
import { Halves, HalvesLoading } from 'client/ui/Halves'
import { Page } from 'client/ui/Page'
import { Panel } from 'client/ui/Panel'
import { Properties, Property } from 'client/ui/Properties'
import { Tag } from 'client/ui/TagList'
import { observer } from 'mobx-react-lite'
import type { OpenReport } from 'model/finance/financeMethods'
import type { MoneyKind } from 'model/finance/money'
import { displayBirthday } from 'model/platform/dates'
import { recordKinds } from 'model/record/recordKinds'
import { Fragment, useState } from 'react'
import { Link, useParams } from 'react-router'
import { BalancePanel } from './BalancePanel'
import { MoneyDialog } from './MoneyDialog'
import { MoneyTable } from './MoneyTable'
import styles from './Report.module.css'

/** One expense report: what it comes to, and all that it holds. */
export const Report = observer(function Report() {
  const { _id = '' } = useParams()
  // With the id as key, another report starts with fresh state: no open dialog, first pages, no
  // ticks and no dates.
  return <OpenedReport key={_id} id={_id} />
})

const OpenedReport = observer(function OpenedReport({ id }: { id: string }) {
  const { docs, ready } = useSubscription('this.report', id)
  // These hooks run before the early returns below, since React needs the same hooks in the same
  // order at each render. Here their readiness is what counts; the rows themselves are not read
  // from `lists`.
  const lists = [
    useSubscription('thisComaniesResponsibleUsers'),
    useSubscription('user_group_settings'),
    useSubscription('tags'),
    // What it comes to stands above all else.
    useSubscription('reportBalance', id),
  ]
  const { isLeaving, remove } = useRemoval({
    method: 'deleteReports',
    args: [[id]],
    done: 'deletedReport',
    listPath: recordKinds.report.listPath,
  })
  // On a narrow screen the add buttons move from the head of the page into its body. They are one
  // element placed in one of two spots, so a dialog is not mounted twice.
  const isPhone = useWidth() === 'narrow'
  const [report] = docs
  // A report that is missing because it was just deleted here shows the loading state until the
  // page is left. One that is missing for another reason goes on to the next line and is reported
  // as not found.
  if (!ready || !lists.every(({ ready }) => ready) || (!report && isLeaving)) return <HalvesLoading />
  if (!report) return <AppNotFound />

  // What the report holds, as far as the person sees it, and that it belongs there.
  const kinds = (['income', 'expense'] as const).filter(kind => {
    const { module } = recordKinds[kind]
    // Three rights must hold together: to see this field of reports, to see records of the kind at
    // all, and to see which report they belong to. Lacking the last one, a person gets neither the
    // table nor the add button.
    return canSee('reports', kind) && can(module, 'show') && canSee(module, 'report')
  })
  // The buttons come in the order of `kinds`, income first, and the tables the other way round.
  // `toReversed` makes a copy; reversing in place would turn the array that the buttons use as
  // well.
  const add = <AddMoney report={id} kinds={kinds} />
  return (
    <Page
      form="columns"
      tab={report.title}
      title={
        <span className={styles.title}>
          <IconFileInvoice size={20} aria-hidden />
          {report.title}
        </span>
      }
      tools={
        <>
          <ReportActions report={report} onDelete={remove} />
          {!isPhone && add}
        </>
      }
    >
      <Halves className={styles.report} about={<About report={report} />}>
        {isPhone && <div className={styles.add}>{add}</div>}
        <div className={styles.balance}>
          <BalancePanel report={id} />
        </div>
        {kinds.toReversed().map(kind => (
          <MoneyTable key={kind} kind={kind} report={id} />
        ))}
      </Halves>
    </Page>
  )
})

interface ReportActionsProps {
  report: OpenReport
  /** `false` when the report is still there. */
  onDelete(): Promise<boolean>
}

/**
 * The two actions depend on separate rights, so a person may get both, one or neither.
 */
const ReportActions = observer(function ReportActions({ report, onDelete }: ReportActionsProps) {
  return (
    <>
      {can('reports', 'delete') && (
        <DeleteButton
          text={t('settings.delete')}
          id="deleteReportModal"
          confirmId="deleteReport"
          title={t('report.deleteTitle')}
          name={report.title}
          confirm={t('delete')}
          onConfirm={onDelete}
        >
          {t('areYouSure')} {t('cannotRevert')} {t('report.deleteQuestion')}
        </DeleteButton>
      )}
      {can('reports', 'edit') && (
        <Button
          component={Link}
          to={`/report/edit/${report._id}`}
          variant="subtle"
          color="gray"
          leftSection={<IconPencil />}
        >
          {t('edit')}
        </Button>
      )}
    </>
  )
})

interface AddMoneyProps {
  report: string
  kinds: MoneyKind[]
}

/** Books something that the report holds from the start. */
const AddMoney = observer(function AddMoney({ report, kinds }: AddMoneyProps) {
  // One value for both dialogs, so opening one closes the other. A dialog takes back its own kind
  // alone: if an income is still being saved when the expense dialog is opened, the late `onClose`
  // of the first finds `expense` here and leaves it.
  const [adding, setAdding] = useState<MoneyKind>()
  // A dialog is mounted with its button and merely told whether it is open. Mounting it on demand
  // would lose what was typed when it closes.
  return kinds
    .filter(kind => can(recordKinds[kind].module, 'add'))
    .map(kind => (
      <Fragment key={kind}>
        <Button
          variant={kind === 'expense' ? 'filled' : 'default'}
          leftSection={<IconPlus />}
          // Two signs alike would not say which is which.
          data-fills
          onClick={() => setAdding(kind)}
        >
          {t(`report.${kind}`)}
        </Button>
        <MoneyDialog
          id={`${kind}Add`}
          kind={kind}
          report={report}
          opened={adding === kind}
          onClose={() => setAdding(now => (now === kind ? undefined : now))}
        />
      </Fragment>
    ))
})

const About = observer(function About({ report }: { report: OpenReport }) {
  // Empty values leave out their rows, and the duration panel appears when at least one of its
  // dates is set. The group row follows a right instead of the value, so it stands even for a
  // report without a group.
  const { number, startDate, endDate, responsibleUser, description, groupId, tags } = report
  // An empty name leaves out the whole row. The `!` on the id further down relies on this: where
  // there is a name, there was an id to look it up by.
  const person = personName(responsibleUser)
  // Looked up first, so that the row depends on names found and not on ids being present.
  const names = tagNames(tags)
  return (
    <>
      {number && (
        <Panel>
          <div className={styles.number}>
            <h2>{t('report.number')}</h2>
            <span>{number}</span>
          </div>
        </Panel>
      )}
      {(startDate || endDate) && (
        <Panel title={t('report.duration')}>
          <Properties>
            {startDate && (
              <Property label={t('report.startDate')}>{displayBirthday(startDate, language.ofDates)}</Property>
            )}
            {endDate && <Property label={t('report.endDate')}>{displayBirthday(endDate, language.ofDates)}</Property>}
          </Properties>
        </Panel>
      )}
      <Panel title={t('contact.otherInfo')}>
        <Properties>
          {person && (
            <Property label={t('contact.responsibleUser')}>
              <span className={styles.person}>
                <Portrait id={responsibleUser!} name={person} />
                {person}
              </span>
            </Property>
          )}
          {description && (
            <Property label={t('report.description')} isLong>
              {description}
            </Property>
          )}
          {canSee('reports', 'groupId') && (
            <Property label={t('company.kimgorebiler')} isLong>
              {userGroupName(groupId)}
            </Property>
          )}
          {names.length > 0 && (
            <Property label={t('profile.tags')} isLong>
              <ul className={styles.tags}>
                {names.map(name => (
                  <Tag key={name} name={name} />
                ))}
              </ul>
            </Property>
          )}
        </Properties>
      </Panel>
    </>
  )
})
