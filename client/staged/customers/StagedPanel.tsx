/*
 * Shows on a customer's card how many deals or projects are open, won and lost, and lists the open
 * ones with their stage and budget. The two exported panels decide whether the person may see the
 * lines at all, then hand them to one shared panel. Within it, each entry checks the rights to
 * pipeline, stage, budget and currency one by one. The test for deals and the text of a budget are
 * exported because the tab of deals needs the same answers.
 */
import { amountText, centsText } from 'client/platform/numbers'
import { can, canSee, currentRights } from 'client/platform/rights'
import { type TextKey, t } from 'client/platform/texts'
import type { OpenCard, OpenedCustomer } from 'client/record/card/cardSpec'
import { currencyName } from 'client/record/names'
import { pipelineName, stageOf } from 'client/record/pipelines'
import { isOpen } from 'client/staged/facts'
import { Panel } from 'client/ui/Panel'
import { observer } from 'mobx-react-lite'
import { canSeeDealsOf } from 'model/accounts/rights'
import type { DealLine } from 'model/deals/dealMethods'
import type { ProjectLine } from 'model/projects/projectMethods'
import { nameOf, recordKinds, type StagedKind } from 'model/record/recordKinds'
import { Link } from 'react-router'
import styles from './StagedPanel.module.css'

type StagedLine = DealLine | ProjectLine

const titles: Record<StagedKind, TextKey> = { deal: 'contact.sozlesmeler', project: 'projectsAll' }

/**
 * The answer depends on the module of the card's own kind as well as on the person's rights. Panel
 * and tab both ask here, so they appear or stay away together.
 */
export const canSeeDeals = ({ facts }: OpenCard) => canSeeDealsOf(currentRights(), recordKinds[facts.kind].module)

export const DealsPanel = observer(function DealsPanel({ card }: { card: OpenCard<OpenedCustomer> }) {
  return canSeeDeals(card) && <StagedPanel kind="deal" lines={card.deals} />
})

export const ProjectsPanel = observer(function ProjectsPanel({ card }: { card: OpenCard<OpenedCustomer> }) {
  // Unlike deals, projects need just the right to their own module, whatever kind of customer the
  // card shows.
  return can('projects', 'show') && <StagedPanel kind="project" lines={card.projects} />
})

/** How many deals or projects a customer has, and where the open ones stand. */
const StagedPanel = observer(function StagedPanel({ kind, lines }: { kind: StagedKind; lines: StagedLine[] }) {
  // A missing status counts as open here, while `count` compares strictly with true and false. So
  // each line falls into exactly one of the three numbers.
  const open = lines.filter(isOpen)
  const count = (status: boolean) => lines.filter(line => line.status === status).length
  return (
    <Panel title={t(titles[kind])}>
      <CountLine text={t('contact.aciq')} count={open.length} />
      {open.length > 0 && (
        <ul className={`open_lead ${styles.open}`}>
          {open.map(line => (
            <StagedEntry key={line._id} kind={kind} line={line} />
          ))}
        </ul>
      )}
      <CountLine text={t('contact.ugurla_bitmis')} count={count(true)} />
      <CountLine text={t('contact.ugursuz_bitmis')} count={count(false)} />
    </Panel>
  )
})

const CountLine = ({ text, count }: { text: string; count: number }) => (
  <p className={styles.count}>
    {text}
    <span>{count}</span>
  </p>
)

const StagedEntry = observer(function StagedEntry({ kind, line }: { kind: StagedKind; line: StagedLine }) {
  const { module, path } = recordKinds[kind]
  // Without the right, or where no stage is found, this is undefined, and both the badge and the
  // bar are left out.
  const stage = canSee(module, 'line') ? stageOf(kind, line.line) : undefined
  const pipeline = canSee(module, 'pipe') && pipelineName(kind, line.pipe)
  return (
    <li className={styles.entry}>
      <Link to={path + line._id} className={styles.name}>
        {nameOf(kind, line)}
      </Link>
      <span className={styles.budget}>{budgetText(kind, line, centsText)}</span>
      {(pipeline || stage) && (
        <span className={styles.stage}>
          {pipeline}
          {stage && <span className={styles.badge}>{stage.name}</span>}
        </span>
      )}
      {stage && (
        <span className={styles.bar} aria-hidden>
          <span style={{ width: `${stage.percent}%` }} />
        </span>
      )}
    </li>
  )
})

/** "12,500 AZN", as far as the person may see it; below others `centsText` writes it. */
export function budgetText(
  kind: StagedKind,
  { budget, currency }: Pick<StagedLine, 'budget' | 'currency'>,
  written = amountText,
): string {
  // Amount and currency have a right each, so either can stand alone: who may see only the
  // currency reads "AZN", and who may see neither gets an empty text without a stray space.
  const { module } = recordKinds[kind]
  return [canSee(module, 'budget') && written(budget), canSee(module, 'currency') && currencyName(currency)]
    .filter(Boolean)
    .join(' ')
}
