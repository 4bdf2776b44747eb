/*
 * Lays out the page on which a deal or a project is added; the state and the saving belong to the
 * form it is given. NewStagedPage takes texts and element ids from facts by kind, and wraps two
 * columns in AddPage, whose buttons end in form.add with 'continue', 'open' or 'close'. MainPanel
 * and OtherPanel get all the props of the page and bind their inputs to the same form, so what is
 * typed in one, such as the currency, is at hand in the payment panel too. Customers and offer
 * come as finished nodes and are only put in their places.
 */
import { TextInput } from '@mantine/core'
import { IconCheck } from '@tabler/icons-react'
import { isRoot } from 'client/platform/account'
import { useWidth } from 'client/platform/device'
import { canEdit } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { AddPage } from 'client/record/add/AddPage'
import { Form } from 'client/record/add/Form'
import { CustomFieldInputs } from 'client/record/fields/CustomFieldInputs'
import { currencies } from 'client/record/fields/choices'
import { GroupSelect, PersonSelect } from 'client/record/fields/selects'
import { TagInput } from 'client/record/fields/TagInput'
import { openStages, withPipelineOf } from 'client/record/pipelines'
import { AmountField } from 'client/ui/AmountField'
import columns from 'client/ui/columns.module.css'
import { DateField } from 'client/ui/DateField'
import { FieldGrid, WideField } from 'client/ui/FieldGrid'
import { Panel } from 'client/ui/Panel'
import { SaveButton } from 'client/ui/SaveButton'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { recordKinds, type StagedKind } from 'model/record/recordKinds'
import { Fragment, type ReactNode } from 'react'
import { NoPipeline } from './NoPipeline'
import { NewPaymentPanel } from './payment/NewPaymentPanel'
import type { useNewStaged } from './useNewStaged'

/**
 * Both kinds need the same keys here, because the components read them without asking which kind
 * they have. The const assertion keeps each text key a literal type, which t can check, where a
 * plain string would be too wide.
 */
const facts = {
  deal: {
    texts: {
      title: 'lead.yeni_sozlesme_yaratmag',
      name: 'lead.sozlesme_ad',
      addClosed: 'add_and_won_lead',
    },
    /** Styles, tests and outside scripts know the elements by these. */
    ids: {
      form: 'leadAddForm',
      button: 'leadAdd',
      name: 'lead_name',
      stage: 'sector_select_lead',
      person: 'responsibleUserForLeadAdd',
      tags: 'leadAddTags',
    },
  },
  project: {
    texts: {
      title: 'new_project',
      name: 'projectname',
      addClosed: 'project.addCompleted',
    },
    ids: {
      form: 'projectAddForm',
      button: 'projectAdd',
      name: 'project_name',
      stage: 'sector_select_project',
      person: 'responsibleUserForProjectAdd',
      tags: 'projectAddTags',
    },
  },
} as const

interface NewStagedPageProps {
  kind: StagedKind
  /**
   * Taken from the return type of useNewStaged, so a change of a member there shows up here as a
   * type error. A member that the page or its panels newly need has to be added to this list
   * first.
   */
  form: Pick<
    ReturnType<typeof useNewStaged>,
    | 'typed'
    | 'field'
    | 'set'
    | 'element'
    | 'focusFirst'
    | 'busy'
    | 'isHeld'
    | 'isTyped'
    | 'turn'
    | 'ready'
    | 'definitions'
    | 'add'
  >
  /** Whom it is made with. */
  customers: ReactNode
  /** Stands beside the stage, which else has the whole width. */
  besideStage?: ReactNode
  /** Fields that only this kind has. */
  ownFields?: ReactNode
  /** It is worth what its offer says. */
  hasOffer?: boolean
  /** Stands below both columns; on a phone right behind the switch that asks for it. */
  offer?: ReactNode
  /** Why it cannot be added as it stands. */
  obstacle?: string
}

/** The page for a new deal or project. */
export const NewStagedPage = observer(function NewStagedPage(props: NewStagedPageProps) {
  const { kind, form, customers, offer, obstacle } = props
  const { texts, ids } = facts[kind]
  // Width decides where the offer stands, in the first column or after both, and the two
  // conditions below exclude each other, so it is mounted only once. Crossing the limit moves it
  // to another parent, which makes React mount it anew.
  const isNarrow = useWidth() === 'narrow'
  // The extra button adds the record as already closed, which is why it asks for the right to edit
  // the status. The key on the customers makes React mount them afresh when form.turn changes;
  // whatever state they hold themselves would otherwise survive into the next turn.
  return (
    <AddPage
      title={t(texts.title)}
      module={recordKinds[kind].module}
      form={form}
      ready={form.ready}
      buttonClass={ids.button}
      obstacle={obstacle}
      onAdd={staysOpen => form.add(staysOpen ? 'continue' : 'open')}
      moreButtons={common =>
        canEdit(recordKinds[kind].module, 'status') && (
          <SaveButton
            {...common}
            variant="default"
            data-won="true"
            leftSection={!isNarrow && <IconCheck aria-hidden />}
            onClick={() => form.add('close')}
          >
            {t(texts.addClosed)}
          </SaveButton>
        )
      }
    >
      <Form form={form} id={ids.form} className={columns.columns}>
        <div className={columns.column}>
          <MainPanel {...props} />
          {isNarrow && offer}
          <Fragment key={form.turn}>{customers}</Fragment>
        </div>
        <div className={columns.column}>
          <OtherPanel {...props} />
          <NewPaymentPanel form={form} currency={form.typed.currency} />
        </div>
        {!isNarrow && offer}
      </Form>
    </AddPage>
  )
})

const MainPanel = observer(function MainPanel({ kind, form, besideStage, ownFields, hasOffer }: NewStagedPageProps) {
  const { texts, ids } = facts[kind]
  const isPhone = useWidth() === 'narrow'
  // The stage typed so far goes into the making of the choices, so the list is built again on each
  // rendering and not kept from the first.
  const stages = withPipelineOf(form.typed.line, openStages(kind), isPhone)
  // Built ahead because it goes to one of two places: beside besideStage, or alone in a wide
  // field. The order of the props counts. The value after the spread replaces the one from
  // form.field, and so does the error, if there is one. The error waits for form.ready, since
  // until then an empty list may only mean that the pipelines have not arrived.
  const stage = (
    <SelectField
      id={ids.stage}
      label={t('lead.qif_merhele')}
      {...form.field('line')}
      value={form.typed.line}
      choices={stages}
      {...(form.ready && stages.length === 0 && { error: <NoPipeline kind={kind} /> })}
    />
  )
  // The key of the name differs between the kinds, hence nameField instead of a fixed one. With an
  // offer both amount and currency fall away, as the worth comes from there.
  return (
    <Panel title={t('product.esas_melumat')}>
      <FieldGrid>
        <WideField>
          <TextInput
            id={ids.name}
            label={t(texts.name)}
            required
            autoComplete="off"
            spellCheck={false}
            {...form.field(recordKinds[kind].nameField)}
          />
        </WideField>
        {besideStage ? stage : <WideField>{stage}</WideField>}
        {besideStage}
        {ownFields}
        {!hasOffer && (
          <>
            <AmountField id="budget" label={t('lead.budce')} {...form.field('budget')} />
            <SelectField
              id="currency"
              label={t('product.currency')}
              {...form.field('currency')}
              value={form.typed.currency}
              choices={currencies()}
            />
          </>
        )}
      </FieldGrid>
    </Panel>
  )
})

/**
 * The date of creation is offered to root alone. CustomFieldInputs gets its value straight from
 * form.typed and takes only onChange from form.field, because it handles all custom fields as one
 * value and not as a single input.
 */
const OtherPanel = observer(function OtherPanel({ kind, form }: NewStagedPageProps) {
  const { ids } = facts[kind]
  return (
    <Panel title={t('add_page_other')}>
      <FieldGrid>
        <PersonSelect id={ids.person} {...form.field('responsibleUser')} />
        <GroupSelect id="groupId" {...form.field('groupId')} />
        {isRoot() && (
          <DateField
            id="createdAtDateInput"
            className="dataLeadCreatedAt"
            label={t('formsCreatedDate')}
            {...form.field('createdAt')}
          />
        )}
        <WideField>
          <TagInput id={ids.tags} {...form.field('tags')} />
        </WideField>
        <CustomFieldInputs
          definitions={form.definitions}
          mode="add"
          value={form.typed.customFields}
          onChange={form.field('customFields').onChange}
        />
      </FieldGrid>
    </Panel>
  )
})
