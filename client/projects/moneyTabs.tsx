import { lazy } from 'client/platform/lazy'
import { can, canSee } from 'client/platform/rights'
import type { CardTab } from 'client/record/card/cardSpec'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import type { OpenProject } from 'model/projects/projectCard'
import { recordKinds } from 'model/record/recordKinds'

// Most people open a card for something else.
const MoneyTab = lazy(() => import('./MoneyTab'), 'MoneyTab')

const tabs = [
  { kind: 'income', paneId: 'tab-14', text: 'menu.incomes' },
  { kind: 'expense', paneId: 'tab-13', text: 'settings.expenses' },
] as const

/** What the project has earned and cost, as far as the person may see it, and that it belongs there. */
export const moneyTabs = (project: OpenProject): CardTab[] =>
  tabs
    .filter(({ kind }) => can(recordKinds[kind].module, 'show') && canSee(recordKinds[kind].module, 'project'))
    .map(({ kind, ...tab }) => ({
      ...tab,
      draw: () => <MoneyTab waiting={<SkeletonRows count={3} />} kind={kind} project={project} />,
    }))
