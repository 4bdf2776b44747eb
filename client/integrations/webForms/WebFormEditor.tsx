/*
 * Shows the page on which a web form is made or changed. Both entry components wait until the tags
 * and the deal pipelines have arrived and then mount one shared editor, which gets a stored record
 * only when an existing form is opened. The editor calls useWebForm once and hands the resulting
 * open form to its panels, so typed values, errors and saving are shared between them. A panel
 * binds its inputs by spreading what markedField gives for a field's name. The pipeline input is
 * special, since choosing there also rewrites the stage.
 */
import { TextInput } from '@mantine/core'
import { useSubscription } from 'client/platform/connection'
import { isDesktop } from 'client/platform/device'
import { t } from 'client/platform/texts'
import { Form } from 'client/record/add/Form'
import { markedField } from 'client/record/add/useRecordForm'
import { currencies } from 'client/record/fields/choices'
import { DictionarySelect, GroupSelect, PersonSelect } from 'client/record/fields/selects'
import { TagInput } from 'client/record/fields/TagInput'
import { currencyName } from 'client/record/names'
import { openPipelines, openStages, pipelineName, stageOf, usePipelines } from 'client/record/pipelines'
import { NoPipeline } from 'client/staged/NoPipeline'
import { NewPaymentPanel } from 'client/staged/payment/NewPaymentPanel'
import { AmountField } from 'client/ui/AmountField'
import { AppNotFound } from 'client/ui/AppNotFound'
import columns from 'client/ui/columns.module.css'
import { DateField } from 'client/ui/DateField'
import { FieldGrid, WideField } from 'client/ui/FieldGrid'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { LimitedLines } from 'client/ui/LimitedText'
import { Loading } from 'client/ui/Loading'
import { Page } from 'client/ui/Page'
import { Panel } from 'client/ui/Panel'
import { SaveButton } from 'client/ui/SaveButton'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import type { WebFormRecord } from 'model/integrations/webForms'
import { longest } from 'model/platform/schema'
import { useParams } from 'react-router'
import { Questions } from './Questions'
import { firstStages } from './stages'
import { type OpenWebForm, useWebForm } from './useWebForm'
import styles from './WebFormEditor.module.css'

/**
 * No record is passed, so the editor starts from defaults: the first open pipeline, its first
 * stage and a single question for the name.
 */
export const WebFormAdd = observer(function WebFormAdd() {
  return useLists() ? <WebFormEditor /> : <Loading />
})

export const WebFormEdit = observer(function WebFormEdit() {
  // A route without an id gives an empty string, which keeps the type a plain string for the
  // subscription below.
  const { id = '' } = useParams()
  const { ready, docs } = useSubscription('thisForm', id)
  // Called before the early return below, because React needs the same hooks in the same order on
  // each render.
  const hasLists = useLists()
  const [form] = docs
  // An empty result means a missing form only once the subscription is ready. Without this wait,
  // the not-found page would appear while the record is still on its way.
  if (!ready || !hasLists) return <Loading />
  // The key remounts the editor when the route moves to another id. Otherwise React would keep the
  // same instance, and the state held for the previous form would stay with it.
  return form ? <WebFormEditor key={id} form={form} /> : <AppNotFound />
})

/** What the fields begin with comes from them. */
const useLists = () => {
  // Both hooks run while the array is built, so the two loads start together. Calling the second
  // only after the first is ready would delay it and break the order of hooks.
  const lists = [useSubscription('tags'), usePipelines('deal')]
  return lists.every(({ ready }) => ready)
}

/**
 * Whether a stored record was given decides between the two modes: it sets the title, the label of
 * the button and whether the name takes the focus.
 */
const WebFormEditor = observer(function WebFormEditor({ form: stored }: { form?: WebFormRecord }) {
  const form = useWebForm(stored)
  // The button sits in the foot of the page, outside Form, so it calls submit on the open form by
  // itself. The payment panel gets the currency that is typed for the deal, so changing it in the
  // deal panel reaches the payment at once.
  return (
    <Page
      title={stored?.name ?? t('webForm.new')}
      foot={
        <SaveButton id="addWebForm" className="button_add" busy={form.busy} onClick={() => form.submit()}>
          {t(stored ? 'accounts.save' : 'users.add')}
        </SaveButton>
      }
    >
      <LeaveGuard isTyped={form.isTyped} />
      <Form form={form} className={`${columns.columns} ${styles.editor}`}>
        <div className={columns.column}>
          <FormPanel form={form} isNew={!stored} />
          <Panel title={t('webForm.questions')}>
            <Questions {...form.field('fields')} value={form.typed.fields} />
          </Panel>
        </div>
        <div className={columns.column}>
          <DealPanel form={form} />
          <NewPaymentPanel form={form} currency={form.typed.currency} />
        </div>
      </Form>
    </Page>
  )
})

interface PanelProps {
  form: OpenWebForm
}

const FormPanel = observer(function FormPanel({ form, isNew }: PanelProps & { isNew: boolean }) {
  // Names are limited to the keys of the typed values, so a misspelt field fails to compile. The
  // result is spread after the other props and therefore wins over any prop of the same name
  // written before it.
  const field = (name: keyof OpenWebForm['typed']) => markedField(form, name)
  const languages = useSubscription('languages').docs
  // The name takes the focus only for a new form and only on a desktop, so opening an existing one
  // leaves the focus alone.
  return (
    <Panel title={t('webForm.form')}>
      <FieldGrid>
        <TextInput
          id="webFormName"
          name="webFormName"
          label={t('webForm.name')}
          required
          autoComplete="off"
          autoFocus={isNew && isDesktop()}
          {...field('name')}
        />
        <SelectField
          name="webFormLanguage"
          label={t('webForm.language')}
          choices={languages.map(({ attr, name }) => ({ value: attr, label: name }))}
          {...field('language')}
        />
        <LimitedLines
          name="introductionMessage"
          label={t('webForm.introduction')}
          maxLength={longest.note}
          rows={2}
          resize="vertical"
          {...field('inMessage')}
        />
        <LimitedLines
          name="successMessageWebForm"
          label={t('webForm.success')}
          maxLength={longest.note}
          rows={2}
          resize="vertical"
          {...field('sMessage')}
        />
      </FieldGrid>
    </Panel>
  )
})

const DealPanel = observer(function DealPanel({ form }: PanelProps) {
  const field = (name: keyof OpenWebForm['typed']) => markedField(form, name)
  // Read from the typed values, not from the stored record, so the stage choices and the names of
  // missing entries follow what is chosen right now.
  const { pipe, line, currency } = form.typed
  // Counts the open stages of all deal pipelines, not just of the chosen one. The notice about a
  // missing pipeline therefore appears only when there is no open stage at all, and it then
  // replaces the stage field's own error because it is spread later.
  const hasStages = openStages('deal').length > 0
  return (
    <Panel title={t('webForm.newRecords')}>
      <FieldGrid>
        <SelectField
          id="webFormPipeline"
          name="webFormPipeline"
          label={t('lead.qif')}
          choices={openPipelines('deal').map(({ _id, pipe }) => ({ value: _id, label: pipe }))}
          nameOfMissing={pipelineName('deal', pipe)}
          {...field('pipe')}
          onChange={chosen => {
            // This handler stands after the spread and so replaces the one from markedField, which
            // is why it has to store the pipeline itself.
            form.set('pipe', chosen)
            // A stage belongs to one pipeline, so the old one cannot stay. Moving from pipeline A
            // to B with stages B1 and B2 sets B1, and a pipeline without any open stage leaves the
            // field empty.
            form.set('line', firstStages(chosen)[0]?.value ?? '')
          }}
        />
        <SelectField
          name="webFormLine"
          label={t('lead.merhele')}
          choices={firstStages(pipe, line)}
          nameOfMissing={stageOf('deal', line)?.name}
          {...field('line')}
          {...(!hasStages && { error: <NoPipeline kind="deal" /> })}
        />
        <WideField>
          <TextInput name="webFormPrefix" label={t('webForm.prefix')} autoComplete="off" {...field('prefix')} />
        </WideField>
        <AmountField name="lead_budget" label={t('webForm.budget')} {...field('lead_budget')} />
        <SelectField
          name="currency"
          label={t('product.currency')}
          choices={currencies()}
          nameOfMissing={currencyName(currency)}
          {...field('currency')}
        />
        <DateField id="lead_date" label={t('webForm.endDate')} {...field('lead_date')} />
        <DictionarySelect of="source" name="formSource" {...field('source')} />
        <PersonSelect
          name="webFormRespon"
          prompt={{ value: '', label: t('contact.cavabdeh_sec') }}
          {...field('respon')}
        />
        <PersonSelect
          name="webFormSendNotifyUser"
          label={t('webForm.notifyUser')}
          prompt={{ value: '', label: t('webForm.nobody') }}
          {...field('notifyUser')}
        />
        <WideField>
          <GroupSelect name="groupId" {...field('groupId')} />
        </WideField>
        <DictionarySelect
          of="contactCategory"
          name="contactCategory"
          label={t('webForm.contactCategory')}
          {...field('contactCategory')}
        />
        <DictionarySelect
          of="companyCategory"
          name="companyCategory"
          label={t('webForm.companyCategory')}
          {...field('companyCategory')}
        />
        <WideField>
          <TagInput id="tags_web_form" {...field('tags')} />
        </WideField>
      </FieldGrid>
    </Panel>
  )
})
