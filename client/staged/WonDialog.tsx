/*
 * Asks for the day on which a deal or project was won, saves that, and can create a project from a
 * deal in the same call. WonDialog only supplies a key, while WonForm holds the state. Whether a
 * project is offered depends on the record, the rights and the project stages. That decision
 * shapes the inputs, the values made from them and the arguments of the win method alike. After a
 * save with a project the browser goes on to that project.
 */
import { Input, Switch } from '@mantine/core'
import { useWidth } from 'client/platform/device'
import { can } from 'client/platform/rights'
import { go } from 'client/platform/route'
import { reasonOf } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { FormDialog } from 'client/record/add/FormDialog'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { openStages, usePipelines, withPipelineOf } from 'client/record/pipelines'
import { DateField } from 'client/ui/DateField'
import { dateText, dayOf } from 'client/ui/dateText'
import { Hint } from 'client/ui/Hint'
import { SelectField } from 'client/ui/SelectField'
import { useOpening } from 'client/ui/useOpening'
import { observer } from 'mobx-react-lite'
import { Id, OptionalId, record as schemaOf } from 'model/platform/schema'
import { nameOf, recordKinds, type StagedKind } from 'model/record/recordKinds'
import { useState } from 'react'
import { z } from 'zod'
import { type StagedRecord, stagedFacts } from './facts'
import { NoPipeline } from './NoPipeline'

interface OutcomeDialogProps {
  kind: StagedKind
  /** Left out while none is meant, as on a board. */
  record: StagedRecord | undefined
  opened: boolean
  onClose(): void
}

/**
 * Asks on which day it was won, and whether work begins with it. Each time it begins with today, or with the day before
 * it was reopened.
 */
export function WonDialog(props: OutcomeDialogProps) {
  // A changed key makes React drop the old form with its typed day, its switch and its refusal,
  // and build one from the start values.
  return <WonForm key={useOpening(props.opened)} {...props} />
}

/** The form's own id becomes that of the project. */
const Won = schemaOf({ _id: Id, endDay: z.date(), line: OptionalId })

const WonForm = observer(function WonForm({ kind, record, opened, onClose }: OutcomeDialogProps) {
  const { methods, texts, ids } = stagedFacts[kind]
  // Tells a missing pipeline from one that has not arrived; without it the hint below could flash
  // up while loading.
  const { ready } = usePipelines('project')
  const stages = openStages('project')
  const isPhone = useWidth() === 'narrow'
  // Projects never lead to further ones, and a deal that already has its project gets no second.
  const wantsProject = kind === 'deal' && !record?.hasProject && can('projects', 'add')
  // Implies at least one stage, which the non-null assertion on the first stage further down
  // relies on.
  const mayContinue = wantsProject && stages.length > 0
  const [refusal, setRefusal] = useState('')
  const form = useRecordForm({
    start: { endDay: dateText(record?.formerEndDay ?? new Date()), continues: true, line: '' },
    schema: Won,
    // A day that cannot be read becomes undefined, which the schema refuses, and the text under
    // wrong is shown. If the switch is on and no stage was picked, the first one is taken.
    means: ({ endDay, continues, line }) => ({
      endDay: dayOf(endDay) ?? undefined,
      line: mayContinue && continues ? line || stages[0]!.value : undefined,
    }),
    wrong: { endDay: () => t('validationErrors.invalidDate', { name: t('leadWonDate') }) },
    method: methods.win,
    // A line present means that a project is wanted. Then a third argument carries the form's id
    // and the stage, as in [deal, day, { _id, line }]; otherwise the call has just two arguments.
    args: ({ _id, endDay, line }): [string, Date] | [string, Date, { _id: string; line: string }] =>
      line ? [record!._id, endDay, { _id, line }] : [record!._id, endDay],
    done: texts.won,
    // Object() wraps whatever the error is, since the in operator throws on a string or on
    // undefined. Refusals that do not name a product clear a text left from an earlier attempt.
    refused(refusal) {
      // An alert is gone before somebody has looked for the goods elsewhere.
      setRefusal('product' in Object(refusal.error) ? reasonOf(refusal) : '')
      return false
    },
    // The id here is the form's own, thus that of the new project and not of the deal. Without a
    // line no project was asked for, and the person stays where he is.
    onSaved({ record: { _id, line } }) {
      onClose()
      if (line) void go(recordKinds.project.path + _id)
    },
  })
  const { continues } = form.typed
  // Follows the same rule as means, so the stage on the screen is the one that gets saved. The
  // empty string covers the time when there are no stages.
  const line = form.typed.line || (stages[0]?.value ?? '')
  return (
    <FormDialog
      id={ids.wonDialog}
      opened={opened}
      onClose={onClose}
      title={t('leadWithWonDate')}
      subject={record && nameOf(kind, record)}
      form={form}
      save={t('profile.bitir')}
      saveClass={ids.finish}
      isEdit
      needsButton
    >
      {refusal && <Input.Error role="alert">{refusal}</Input.Error>}
      <DateField id="createdAtDateInput" label={t('leadWonDate')} required {...form.field('endDay')} />
      {/* The deal can be won all the same; but what the customer pays could be booked nowhere. */}
      {wantsProject && ready && stages.length === 0 && (
        <Hint>
          <NoPipeline kind="project" text={t('lead.noProjectPipeline')} />
        </Hint>
      )}
      {mayContinue && (
        <Switch
          className="switch_checkbox_lead_project"
          label={t('lead_create_project')}
          checked={continues}
          onChange={event => form.form.setFieldValue('continues', event.currentTarget.checked)}
        />
      )}
      {mayContinue && continues && (
        <SelectField
          id="lead_project_pipeline"
          label={t('lead.qif_merhele')}
          {...form.field('line')}
          value={line}
          choices={withPipelineOf(line, stages, isPhone)}
        />
      )}
    </FormDialog>
  )
})
