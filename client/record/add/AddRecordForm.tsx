/*
 * Lays out the fields for a new contact or company in three panels: the name with the main fields,
 * the ways to reach it, and the rest. The panels keep no typed values themselves: they read from
 * the one `form` and hand changes back to it, and its `spec` gives the kind, the ids and the
 * texts. `isPage` tells a page of its own from a dialog over another form, and decides on the
 * columns, the fields shown, the frame of the last panel and whether new sources and categories
 * can be added.
 */
import { TextInput } from '@mantine/core'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { CustomFieldInputs } from 'client/record/fields/CustomFieldInputs'
import { NameHint, ReachHint } from 'client/record/fields/DuplicateHint'
import type { Reach } from 'client/record/fields/duplicates'
import { placedInput, shownFields } from 'client/record/fields/field'
import { MultiValueEditor } from 'client/record/fields/MultiValueEditor'
import { DictionarySelect, GroupSelect, PersonSelect } from 'client/record/fields/selects'
import { TagInput } from 'client/record/fields/TagInput'
import columns from 'client/ui/columns.module.css'
import { FieldGrid, WideField } from 'client/ui/FieldGrid'
import { FoldingPanel } from 'client/ui/FoldingPanel'
import { keyboardFor } from 'client/ui/keyboards'
import { Panel } from 'client/ui/Panel'
import { observer } from 'mobx-react-lite'
import { type CustomerKind, recordKinds } from 'model/record/recordKinds'
import { type ReactNode, useState } from 'react'
import { Form } from './Form'
import type { OpenAddForm } from './useAddForm'
import { markedField } from './useRecordForm'

interface AddRecordFormProps {
  form: OpenAddForm
  /** On a page of its own; else in a dialog over another form. */
  isPage?: boolean
  /** Opens the form for a record of the other kind, which this one links to. */
  addLinked?(name: string): void
}

/** The fields for a new contact or company. */
export const AddRecordForm = ({ form, isPage = false, addLinked }: AddRecordFormProps) => (
  <Form form={form} id={form.spec.ids.form} className={isPage ? columns.columns : undefined}>
    <div className={isPage ? columns.column : undefined}>
      <MainPanel form={form} isPage={isPage} addLinked={addLinked} />
      <ReachPanel form={form} />
    </div>
    <OtherPanel form={form} isPage={isPage} />
  </Form>
)

/**
 * The remaining fields come from the `spec`: `shownFields` picks those for a page or a dialog, and
 * each is tied to the form by its path. `addLinked` is handed through to them and may be missing.
 */
const MainPanel = observer(function MainPanel({ form, isPage, addLinked }: AddRecordFormProps) {
  const { kind, ids, texts, fields } = form.spec
  // The name is kept under another field for each kind, so its path is looked up. The same value
  // goes to the input and to the hint around it, which therefore follows each change of the name.
  const name = markedField(form, recordKinds[kind].nameField)
  return (
    <Panel title={t('product.esas_melumat')}>
      <FieldGrid>
        <WideField>
          <NameHint kind={kind} typed={name.value} isBeside>
            <TextInput
              id={ids.name}
              name={ids.nameAttribute}
              label={t(texts.name)}
              placeholder={t(texts.name)}
              required
              autoComplete="off"
              spellCheck={false}
              data-autofocus
              {...name}
            />
          </NameHint>
        </WideField>
        {shownFields(fields, isPage).map(field => placedInput(field, markedField(form, field.path), addLinked))}
      </FieldGrid>
    </Panel>
  )
})

/**
 * Takes the kind and the sort of reach once, and gives a function that wraps the input of a single
 * row. Each row is thus checked by its own text.
 */
const hint = (kind: CustomerKind, reach: Reach) => (row: { text: string }, input: ReactNode) => (
  <ReachHint kind={kind} reach={reach} typed={row.text} isBeside>
    {input}
  </ReachHint>
)

const ReachPanel = observer(function ReachPanel({ form }: AddRecordFormProps) {
  const { kind, ids } = form.spec
  // Ties one list of the form to an editor: its rows go in, and changes come back through the
  // `onChange` of the same field. For `phones` of a `contact`, the host is `contactForm`.
  const rows = (name: 'phones' | 'emails' | 'social') => ({
    kind: name,
    host: `${kind}Form` as const,
    rows: form.typed[name],
    onChange: form.field(name).onChange,
  })
  // Made once and kept, so that the editors get the same two functions at each drawing. The kind
  // is the one from the first drawing: a form for the other kind needs a panel of its own, not
  // this one with other props.
  const [hints] = useState(() => ({ phones: hint(kind, 'phone'), emails: hint(kind, 'email') }))
  return (
    <Panel title={t('contact_information')}>
      <FieldGrid isSingle>
        <MultiValueEditor {...rows('phones')} around={hints.phones} />
        <MultiValueEditor {...rows('emails')} around={hints.emails} />
        <MultiValueEditor {...rows('social')} />
        <TextInput
          id={ids.web}
          name="web"
          label={t('contact.web')}
          autoComplete="off"
          {...keyboardFor('web_site')}
          {...markedField(form, 'web_site')}
        />
      </FieldGrid>
    </Panel>
  )
})

/**
 * Holds the source and the category, which are required, beside fields that may stay as they are.
 */
const OtherPanel = observer(function OtherPanel({ form, isPage }: AddRecordFormProps) {
  const { kind, ids } = form.spec
  // Both are read here because they are used twice: in their selects, and in the frame, which has
  // to know of their errors.
  const source = markedField(form, 'contactSource')
  const category = markedField(form, 'contactCategory')
  // Adding a source or a category takes the right to see the settings, and is offered only on a
  // page, not in a dialog that already lies over another form.
  const canAdd = isPage && can('settings', 'show')
  // In a dialog the panel folds, and a folded one could hide a required field that is wrong;
  // `isWrong` tells the frame of it. `isPage` must not change while the form is open: with another
  // component as the frame, React would build the fields inside it anew.
  const Frame = isPage ? Panel : FoldingPanel
  return (
    <Frame title={t('contact.otherInfo')} isWrong={!!source.error || !!category.error}>
      <FieldGrid>
        <DictionarySelect of="source" id={ids.source} required canAdd={canAdd} {...source} />
        <DictionarySelect of={`${kind}Category`} id={ids.category} required canAdd={canAdd} {...category} />
        <PersonSelect id={ids.person} {...markedField(form, 'responsibleUser')} />
        <GroupSelect id={ids.group} name="visible" {...markedField(form, 'groupId')} />
        <WideField>
          <TagInput id={ids.tags} {...markedField(form, 'tags')} />
        </WideField>
        <CustomFieldInputs
          definitions={form.definitions}
          mode="add"
          value={form.customFields}
          onChange={form.field('customFields').onChange}
        />
      </FieldGrid>
    </Frame>
  )
})
