/*
 * Shows a dialog for one saved filter, new or existing, and sends it to be stored. The form state
 * starts from the given filter and is changed by the inputs and the two lists of condition rows.
 * On submit, the typed values are awaited, checked and turned into stored conditions, and the
 * result becomes the arguments of the save. Closing by hand goes through useLeaving, which is
 * given the form's dirty state, while the save gets the plain onClose to run afterwards.
 */
import { Button, TextInput } from '@mantine/core'
import { maySend } from 'client/platform/alerts'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { GroupSelect } from 'client/record/fields/selects'
import { Dialog } from 'client/ui/Dialog'
import { required } from 'client/ui/required'
import { SaveButton } from 'client/ui/SaveButton'
import { finishTyping } from 'client/ui/typing'
import { useForm } from 'client/ui/useForm'
import { useLeaving } from 'client/ui/useLeaving'
import { observer } from 'mobx-react-lite'
import { newId } from 'model/platform/ids'
import type { SavedFilter } from 'model/record/filters'
import { type FilteredKind, recordKinds } from 'model/record/recordKinds'
import { type FormEvent, useId, useState } from 'react'
import { ConditionRows } from './ConditionRows'
import { useConditionFields } from './conditionFields'
import styles from './FilterEditor.module.css'
import { type ConditionRow, conditionsOf } from './typedConditions'

interface FilterEditorProps {
  kind: FilteredKind
  /** The one to change; without it, a new one. */
  filter?: SavedFilter
  opened: boolean
  onClose(): void
}

interface FilterForm {
  name: string
  groupId: string
  /**
   * Rows may be unfinished here. Those without a field or a value are dropped by conditionsOf when
   * the form is read, not while it is being edited.
   */
  allConditions: ConditionRow[]
  anyConditions: ConditionRow[]
}

const looks = {
  new: { id: 'addNewFilterModal', title: 'create_new_filter_template', name: 'filterName', group: 'filterGroupId' },
  edit: {
    id: 'editFilterModal',
    title: 'edit_new_filter_template',
    name: 'filterNameEdit',
    group: 'filterGroupIdEdit',
  },
} as const

/** Name, audience and conditions of a saved filter. Mount it anew for each one. */
export const FilterEditor = observer(function FilterEditor({ kind, filter, opened, onClose }: FilterEditorProps) {
  // The condition inputs choose from lists that are subscribed to here, so the lists are asked for
  // as soon as the editor is mounted.
  useConditionFields(kind)
  const look = looks[filter ? 'edit' : 'new']
  // The save button sits in the dialog's foot, outside the form element. This id ties the two
  // together, so that the button still submits the form.
  const formId = useId()
  // Kept until the filter is stored: one that is sent twice is stored once.
  const [_id] = useState(newId)
  const { busy, save } = useSave()
  const form = useForm<FilterForm>({
    initialValues: {
      name: filter?.name ?? '',
      groupId: filter?.groupId ?? 'none',
      allConditions: filter?.allConditions ?? [],
      anyConditions: filter?.anyConditions ?? [],
    },
  })

  /** The filter as it is to be stored, or nothing while it has no name or a field is wrong. */
  async function read(element: HTMLFormElement) {
    // Has to come before the values are read: an input that is still finishing its text may change
    // them.
    const isFine = await finishTyping(element)
    // Read through getValues after the wait, because form.values would be those of the render in
    // which submit was made.
    const { name, groupId, allConditions, anyConditions } = form.getValues()
    // A name of blanks alone counts as missing, but any other name is passed on as typed, with its
    // outer blanks.
    if (maySend(isFine && name.trim() !== '', t('accounts.zapolniteli_polya_korrektno')))
      return {
        name,
        groupId,
        type: recordKinds[kind].filterType,
        allConditions: conditionsOf(allConditions),
        anyConditions: conditionsOf(anyConditions),
      }
    // Reached only when the form was refused. The name gets its own message if it is the reason,
    // and the result is undefined either way.
    if (!name.trim()) form.setFieldError('name', required(t('filter_name')))
  }

  function submit(event: FormEvent<HTMLFormElement>) {
    event.preventDefault()
    // Taken before anything is awaited, as React sets currentTarget only while the handler runs.
    const element = event.currentTarget
    // A change sends the id and the new values as two arguments, a new filter sends one document
    // that includes its id. When read gives nothing, typed && passes undefined on in place of the
    // arguments.
    if (filter)
      void save('edit.filter', () => read(element).then(typed => typed && [filter._id, typed]), {
        done: 'contact.melumat_redakte',
        after: onClose,
      })
    else
      void save('add.filter', () => read(element).then(typed => typed && [{ _id, ...typed }]), {
        done: 'data_saved',
        after: onClose,
      })
  }

  const { leave, question } = useLeaving(form.isDirty, onClose)

  // With noValidate the browser does not block the submit with messages of its own, so the checks
  // in read are reached. Both condition lists also get their stored conditions, from which a row
  // can take its old value back when its old field is chosen again.
  return (
    <Dialog
      id={look.id}
      opened={opened}
      onClose={leave}
      title={t(look.title)}
      size="xl"
      foot={
        <>
          <SaveButton id="add_filter_form_button" type="submit" form={formId} busy={busy}>
            {t(filter ? 'settings.edit' : 'settings.add')}
          </SaveButton>
          <Button variant="default" onClick={leave}>
            {t('settings.close')}
          </Button>
        </>
      }
    >
      <form id={formId} className={styles.form} onSubmit={submit} noValidate>
        <TextInput
          id={look.name}
          label={t('filter_name')}
          placeholder={t('filter_name')}
          withAsterisk
          autoComplete="off"
          data-autofocus
          {...form.getInputProps('name')}
        />
        <GroupSelect
          id={look.group}
          value={form.values.groupId}
          onChange={groupId => form.setFieldValue('groupId', groupId)}
        />
        <ConditionRows
          kind={kind}
          title={`${t('all_condition_correct')} (${t('search.and')})`}
          addId="addMoreAllCondition"
          rows={form.values.allConditions}
          onChange={rows => form.setFieldValue('allConditions', rows)}
          stored={filter?.allConditions}
        />
        <ConditionRows
          kind={kind}
          title={`${t('any_condition_correct')} (${t('search.or')})`}
          addId="addMoreAnyCondition"
          rows={form.values.anyConditions}
          onChange={rows => form.setFieldValue('anyConditions', rows)}
          stored={filter?.anyConditions}
        />
      </form>
      {question}
    </Dialog>
  )
})
