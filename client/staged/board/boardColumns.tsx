/*
 * Turns the stages of a pipeline into the columns of a board. The lines give the names and the
 * order, the counted stages give the number of cards and the sums, and the two are matched by id.
 * Beyond `mostCards` cards, a column also ends with a note of how many are left over.
 */
import { amountText, numberText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import type { PlanningPipelineRecord } from 'model/deals/pipelines'
import { type BoardStage, mostCards } from 'model/staged/boards'
import type { BoardCard } from 'model/staged/rows'
import { byIndex } from 'model/staged/staged'
import type { BoardSpec } from './BoardPage'
import type { BoardColumn } from './KanbanColumn'

/** The stages in their order, each with what it holds and comes to. */
export const boardColumns = <Card extends BoardCard>(
  { counted, hasDebts }: BoardSpec<Card>,
  lines: PlanningPipelineRecord['lines'],
  stages: readonly BoardStage[],
  currency: string,
): BoardColumn[] =>
  lines.toSorted(byIndex).map(({ _id, name }) => {
    // A line without counted figures shows zero cards and zero sums, whereas an undefined budget
    // or debt of a found stage drops that sum from the summary.
    const { count, budget, debt } = stages.find(stage => stage._id === _id) ?? { count: 0, budget: 0, debt: 0 }
    const sum = budget !== undefined && `${amountText(budget)} ${currency}`
    return {
      _id,
      name,
      summary: (
        <>
          {[t(counted, { count }), sum].filter(Boolean).join(' · ')}
          {hasDebts && debt !== undefined && <div>{`${t('debt')} · ${amountText(debt)} ${currency}`}</div>}
        </>
      ),
      end: count > mostCards && t('board.more', { number: numberText(count - mostCards) }),
    }
  })
