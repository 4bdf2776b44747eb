/*
 * The form for making or changing a widget, which counts deals or projects by pipeline and stage.
 * `startOf` turns a stored widget into plain form values, the form edits these, and `means` turns
 * them back into a record for the schema and the server. Whether a widget was passed decides
 * everything else: the method called, the texts and the ids of the fields. The conditions are rows
 * of a pipeline and a stage, and they hang on the chosen type, since this decides whose pipelines
 * are offered and whether a stage is required.
 */
import { ActionIcon, Checkbox } from '@mantine/core'
import { IconTrash } from '@tabler/icons-react'
import { type TextKey, t } from 'client/platform/texts'
import { FormDialog } from 'client/record/add/FormDialog'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { PipelineSelect } from 'client/record/fields/PipelineSelects'
import { stageChoices, usePipelines } from 'client/record/pipelines'
import { AddRowButton } from 'client/ui/AddRowButton'
import { FieldGrid } from 'client/ui/FieldGrid'
import { LimitedText } from 'client/ui/LimitedText'
import { SelectField } from 'client/ui/SelectField'
import { useRows } from 'client/ui/useRows'
import { observer } from 'mobx-react-lite'
import { hidesSum, WidgetRecord } from 'model/dashboards/widgets'
import { newId } from 'model/platform/ids'
import type { StagedKind } from 'model/record/recordKinds'
import { useState } from 'react'
import styles from './WidgetDialog.module.css'

interface Row {
  /**
   * Tells rows apart on the page only; it is dropped when the form is saved.
   */
  id: string
  pipe: string
  /**
   * Empty stands for all stages of the pipeline.
   */
  line: string
}

/**
 * A function, so that the texts are looked up on each render and not once when the module is
 * loaded.
 */
const types = (): Record<WidgetRecord['analyticType'], string> => ({
  lead: t('leadWidget'),
  leadSource: `${t('leadSourceWidget')} (${t('leadWidget')})`,
  leadOffer: `${t('leadOffer')} (${t('leadWidget')})`,
  project: t('projectWidget'),
})
/**
 * The keys are text, 'null', 'true' and 'false' included, since a select field deals in strings.
 * Their order is the order of the choices, and the texts are translated only when drawn.
 */
const statuses: Record<WidgetRecord['leadStatus'], TextKey> = {
  '': 'all_status',
  null: 'lead.status_aciq',
  true: 'lead.status_ugurlu',
  false: 'lead.status_ugursuz',
}

/**
 * Everything but 'project' counts deals: 'leadSource' and 'leadOffer' both give 'deal'.
 */
const kindOf = (analyticType: string): StagedKind => (analyticType === 'project' ? 'project' : 'deal')

interface WidgetDialogProps {
  /** Left out: a new one. */
  widget?: WidgetRecord
  opened: boolean
  onClose(): void
}

/** What a card of one's own counts. */
export const WidgetDialog = observer(function WidgetDialog({ widget, ...dialog }: WidgetDialogProps) {
  // Worked out once, as every call makes new row ids. A widget that changes later does not
  // overwrite what was typed, so another widget needs a new dialog.
  const [start] = useState(() => startOf(widget))
  const form = useRecordForm({
    start,
    schema: WidgetRecord,
    // Rows without a pipeline are dropped and the rest lose their id: a row with pipeline p and no
    // stage, followed by an empty row, is saved as the single condition p with an empty stage.
    // When all rows are empty, no condition is left for the schema to check.
    means: ({ conditions, ...typed }) => ({
      ...typed,
      ...(widget && { _id: widget._id }),
      conditions: conditions.filter(({ pipe }) => pipe).map(({ pipe, line }) => ({ pipe, line })),
    }),
    labels: { name: 'widgetName' },
    wrong: { conditions: type => t(type === 'required' ? 'line_is_required' : 'fieldRequired') },
    nameField: 'name',
    add: { method: 'add.widget', args: record => [record], done: 'settings.elave_edildi' },
    edit: widget && {
      method: 'edit.widget',
      // The id goes first and the whole record after it, unlike adding, which sends the record
      // alone.
      args: record => [widget._id, record],
      done: 'settings.redakte_edildi',
    },
    onSaved: dialog.onClose,
  })
  const { analyticType, conditions } = form.typed
  const kind = kindOf(analyticType)
  // For this type an empty stage does not mean all stages but a missing answer.
  const needsStage = analyticType === 'leadOffer'
  // Changing a widget gives the fields other ids than adding one: 'widgetName' becomes
  // 'widgetNameEdit'.
  const idOf = (name: string) => (widget ? `${name}Edit` : name)
  // The error belongs to the list as a whole, so any change of a row, as well as adding or
  // removing one, clears it.
  const changeRows = (rows: Row[]) => {
    form.form.setFieldValue('conditions', rows)
    form.form.clearFieldError('conditions')
  }
  const { lines, add, addButton } = useRows(conditions, changeRows)
  const error = form.form.errors.conditions

  return (
    <FormDialog
      {...dialog}
      id={widget ? 'editWidgetModal' : 'addWidgetModal'}
      form={form}
      size={560}
      title={t(widget ? 'edit_widget' : 'add_new_widget')}
      subject={widget?.name}
      save={t(widget ? 'users.edit' : 'settings.add')}
      saveId={widget ? 'editWidgetItem' : 'addNewWidget'}
      isEdit={!!widget}
      guardsText
    >
      <SelectField
        id={idOf('analyticType')}
        label={t('widgetAnalyticType')}
        choices={Object.entries(types()).map(([value, label]) => ({ value, label }))}
        value={analyticType}
        onChange={type => {
          // `kind` is still that of the type before the change. Going from 'lead' to 'leadSource'
          // keeps the rows, as both count deals; going from 'lead' to 'project' leaves one empty
          // row, because the old pipelines mean nothing there.
          form.form.setFieldValue('analyticType', type)
          // Deals and projects have pipelines of their own.
          if (kindOf(type) !== kind) changeRows([emptyRow()])
        }}
      />
      <FieldGrid isSingle={analyticType === 'leadSource'}>
        <LimitedText
          id={idOf('widgetName')}
          label={t('widgetName')}
          withAsterisk
          maxLength={100}
          data-autofocus
          {...form.field('name')}
        />
        {analyticType !== 'leadSource' && (
          <LimitedText
            id={idOf('subTitle')}
            label={t('widgetSubTitle')}
            maxLength={100}
            description={hidesSum(form.typed) && t('dashboard.shortSubTitle')}
            {...form.field('subTitle')}
          />
        )}
      </FieldGrid>
      <SelectField
        id={idOf('leadStatus')}
        label={t('widgetLeadStatus')}
        choices={Object.entries(statuses).map(([value, text]) => ({ value, label: t(text) }))}
        {...form.field('leadStatus')}
      />
      <div className={styles.conditions}>
        {lines.map(({ row, isNew, change, remove }, index) => (
          <Condition
            key={row.id}
            row={row}
            kind={kind}
            needsStage={needsStage}
            isFirst={index === 0}
            error={error}
            isNew={isNew}
            onChange={change}
            onRemove={lines.length > 1 ? remove : undefined}
          />
        ))}
        <AddRowButton
          ref={addButton}
          id="addMoreAnyCondition"
          what={t('dashboard.addCondition')}
          onClick={() => add(emptyRow())}
        />
      </div>
      <Checkbox
        id={widget ? 'widgetAllIntervalEdit' : 'widgetAllInterval'}
        label={t('widgetAllInterval')}
        description={t('ifChooseWidgetAllInterval')}
        {...form.form.getInputProps('allInterval', { type: 'checkbox' })}
      />
    </FormDialog>
  )
})

const emptyRow = (): Row => ({ id: newId(), pipe: '', line: '' })

/**
 * A new widget starts with the type 'lead' and one empty row to fill in. For a stored one, missing
 * texts become empty, so that the fields are controlled from the start, and each condition gets an
 * id for the page.
 */
function startOf(widget?: WidgetRecord) {
  const { analyticType = 'lead', name = '', subTitle = '', leadStatus = '', allInterval = false } = widget ?? {}
  const conditions = widget?.conditions.map(({ pipe, line = '' }) => ({ id: newId(), pipe, line })) ?? [emptyRow()]
  return {
    analyticType: analyticType as string,
    leadStatus: leadStatus as string,
    name,
    subTitle,
    allInterval,
    conditions,
  }
}

interface ConditionProps {
  row: Row
  kind: StagedKind
  needsStage: boolean
  isFirst: boolean
  /**
   * Puts the focus into the pipeline of a row that was just added.
   */
  isNew: boolean
  /** What is wrong with one of the rows. */
  error: unknown
  onChange(row: Row): void
  /**
   * Left out for the last remaining row, so the button cannot empty the list.
   */
  onRemove?(): void
}

/** A pipeline, or one of its stages. */
const Condition = observer(function Condition(props: ConditionProps) {
  const { row, kind, needsStage, isFirst, isNew, error, onChange, onRemove } = props
  const { id, pipe, line } = row
  usePipelines(kind)
  // Without a pipeline there are no stages to offer.
  const stagesOf = (pipeline: string) =>
    pipeline ? stageChoices(kind, pipeline).map(({ value, label }) => ({ value, label })) : []
  // An empty pipeline is marked in the first row alone; empty rows further down are simply not
  // saved.
  const lacksPipeline = !pipe && isFirst
  // Another pipeline has other stages, so the old one is never kept. Where a stage is needed the
  // first of the new pipeline is filled in, or nothing if it has none; elsewhere the choice goes
  // back to all stages. The visible labels stand above the first row only, which is why every
  // field names itself by `aria-label` too.
  return (
    <div className={styles.condition}>
      <PipelineSelect
        id={`widgetPipe_${id}`}
        className="pipeLine"
        kind={kind}
        label={isFirst ? t('lead.qif') : undefined}
        aria-label={t('lead.qif')}
        autoFocus={isNew}
        withAsterisk
        prompt={{ value: '', label: t('qif_sec') }}
        value={pipe}
        error={lacksPipeline && (error as string)}
        onChange={pipe => onChange({ id, pipe, line: needsStage ? (stagesOf(pipe)[0]?.value ?? '') : '' })}
      />
      <SelectField
        id={`widgetLine_${id}`}
        label={isFirst ? t('lead.merhele') : undefined}
        aria-label={t('lead.merhele')}
        withAsterisk={needsStage}
        prompt={{ value: '', label: t(needsStage ? 'line_is_required' : 'allLines') }}
        choices={stagesOf(pipe)}
        value={line}
        error={needsStage && !!pipe && !line && (error as string)}
        onChange={line => onChange({ id, pipe, line })}
      />
      {onRemove && (
        <ActionIcon
          className={`removeOptionAnyConditions ${styles.remove}`}
          data-id={id}
          title={t('delete')}
          aria-label={t('delete')}
          onClick={onRemove}
        >
          <IconTrash />
        </ActionIcon>
      )}
    </div>
  )
})
