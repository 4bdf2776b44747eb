import { TextInput } from '@mantine/core'
import { IconCheck } from '@tabler/icons-react'
import { CustomersPanel } from 'client/deals/CustomersPanel'
import { currentUser } from 'client/platform/account'
import { isDesktop } from 'client/platform/device'
import { canEdit } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { CustomFieldInputs } from 'client/record/fields/CustomFieldInputs'
import { currencies } from 'client/record/fields/choices'
import { GroupSelect, PersonSelect } from 'client/record/fields/selects'
import { TagInput } from 'client/record/fields/TagInput'
import { NewPaymentPanel } from 'client/record/payment/NewPaymentPanel'
import { openStages, pipelineOfStage, usePipelines } from 'client/record/pipelines'
import { AmountField } from 'client/ui/AmountField'
import { DateField } from 'client/ui/DateField'
import { FieldGrid, WideField } from 'client/ui/FieldGrid'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { Panel } from 'client/ui/Panel'
import { SaveButton } from 'client/ui/SaveButton'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import styles from './ProjectAdd.module.css'
import { useProjectForm } from './useProjectForm'

/** The page for a new project. */
export const ProjectAdd = observer(function ProjectAdd() {
  const pipelines = usePipelines('project')
  const stages = openStages('project')
  const own = currentUser()?.settings.projectsTable.selectedPipeId
  const first = stages.find(({ value }) => pipelineOfStage('project', value)?._id === own) ?? stages[0]
  const form = useProjectForm(first?.value ?? '')
  const button = { busy: form.busy, disabled: !form.ready || !pipelines.ready, className: 'projectAdd' }
  return (
    <Page
      title={t('new_project')}
      foot={
        <>
          <SaveButton {...button} id="submit_form" onClick={() => form.add('open')}>
            {t('users.add')}
          </SaveButton>
          <SaveButton {...button} variant="default" data-continue="true" onClick={() => form.add('continue')}>
            {t('users.addAndContinue')}
          </SaveButton>
          {canEdit('projects', 'status') && (
            <SaveButton
              {...button}
              variant="default"
              data-won="true"
              leftSection={<IconCheck size={16} stroke={1.75} />}
              onClick={() => form.add('complete')}
            >
              {t('project.addCompleted')}
            </SaveButton>
          )}
        </>
      }
    >
      <LeaveGuard isTyped={form.isTyped} />
      <form
        ref={form.element}
        id="projectAddForm"
        className={styles.form}
        inert={form.isHeld}
        noValidate
        // Enter sends nothing: somebody who types a long form has not finished with one field.
        onSubmit={event => event.preventDefault()}
      >
        <div className={styles.column}>
          <Panel title={t('product.esas_melumat')}>
            <FieldGrid>
              <WideField>
                <TextInput
                  id="project_name"
                  label={t('projectname')}
                  required
                  autoComplete="off"
                  spellCheck={false}
                  autoFocus={isDesktop()}
                  {...form.field('projectname')}
                />
              </WideField>
              <WideField>
                <SelectField
                  id="sector_select_project"
                  label={t('lead.qif_merhele')}
                  {...form.field('line')}
                  value={form.line}
                  choices={stages}
                />
              </WideField>
              <AmountField id="budget" label={t('lead.budce')} {...form.field('budget')} />
              <SelectField
                id="currency"
                label={t('product.currency')}
                {...form.field('currency')}
                value={form.currency}
                choices={currencies()}
              />
            </FieldGrid>
          </Panel>
          <CustomersPanel kind="project" form={form} />
          <NewPaymentPanel form={form} currency={form.currency} />
        </div>
        <Panel title={t('add_page_other')}>
          <FieldGrid>
            <PersonSelect id="responsibleUserForProjectAdd" {...form.field('responsibleUser')} />
            <GroupSelect id="groupId" {...form.field('groupId')} />
            {currentUser()?.profile.isRoot && (
              <DateField id="createdAtDateInput" label={t('formsCreatedDate')} {...form.field('createdAt')} />
            )}
            <WideField>
              <TagInput id="projectAddTags" {...form.field('tags')} />
            </WideField>
            <CustomFieldInputs
              definitions={form.definitions}
              mode="add"
              value={form.customFields}
              onChange={form.field('customFields').onChange}
            />
          </FieldGrid>
        </Panel>
      </form>
    </Page>
  )
})
