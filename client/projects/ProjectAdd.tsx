/*
 * Shows the page for a new project and sends it with addProject. Once it is added, the browser
 * goes to its card, with a query that opens the income dialog there if a payment is still to be
 * entered.
 */
import { CustomersPanel } from 'client/deals/CustomersPanel'
import { PlanningPipelines } from 'client/platform/collections'
import { call } from 'client/platform/connection'
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { pipelineOfStage } from 'client/record/pipelines'
import { NewStagedPage } from 'client/staged/NewStagedPage'
import { PaymentForm } from 'client/staged/payment/paymentForm'
import { useNewStaged } from 'client/staged/useNewStaged'
import { observer } from 'mobx-react-lite'
import { clean } from 'model/platform/schema'
import { NewProject } from 'model/projects/newProject'
import { recordKinds } from 'model/record/recordKinds'

/**
 * The form is checked together with its payment fields, while the method gets the project cleaned
 * by the narrower NewProject.
 */
const NewProjectForm = NewProject.extend(PaymentForm.shape)

/** The page for a new project. */
export const ProjectAdd = observer(function ProjectAdd() {
  const form = useNewStaged({
    kind: 'project',
    schema: NewProjectForm,
    own: () => ({ projectname: '' }),
    wrong: { projectname: () => t('project.ad_bos_ola_bilmez') },
    method: 'addProject',
    args: project => [clean(NewProject, project)],
    done: 'project.added',
    async onAdded({ _id, line, status }) {
      // In some pipelines a completed project goes on with what it has earned.
      const asksForIncome = status && PlanningPipelines.get(pipelineOfStage('project', line)?._id ?? '')?.income
      // The server is asked only if the pipeline wants an income. A failed call counts as 0, so
      // the card then opens without the question.
      const isOwed = asksForIncome && (await call('checkPaymentStatus', _id).catch(() => 0)) === 1
      void go(`${recordKinds.project.path}${_id}${isOwed ? '?income' : ''}`)
    },
  })
  return <NewStagedPage kind="project" form={form} customers={<CustomersPanel kind="project" form={form} />} />
})
