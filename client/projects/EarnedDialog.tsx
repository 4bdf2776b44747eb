/*
 * Opens an income dialog as soon as it is rendered, filled in with the project's name, the given
 * debt and a responsible person.
 */
import { MoneyDialog } from 'client/finance/MoneyDialog'
import { typedAmount } from 'client/platform/numbers'
import { personAfter } from 'client/record/names'
import { observer } from 'mobx-react-lite'
import type { OpenProject } from 'model/projects/projectCard'
import { useSearchParams } from 'react-router'

/** Whoever adds a completed project in such a pipeline goes on with what it has earned. */
export const EarnedDialog = observer(function EarnedDialog({ project, debt }: { project: OpenProject; debt: number }) {
  // Closing empties the query, on which the surrounding panel renders this dialog. Replacing the
  // history entry keeps the Back button from opening it again.
  const [, setQuery] = useSearchParams()
  return (
    <MoneyDialog
      id="incomeAddAsIncome"
      formName="addProjectIncome"
      kind="income"
      project={{ _id: project._id, currency: project.currency }}
      isPlainIncome
      start={{
        name: project.projectname,
        amount: typedAmount(debt),
        responsibleUser: personAfter(project.responsibleUser),
      }}
      opened
      onClose={() => setQuery({}, { replace: true })}
    />
  )
})
