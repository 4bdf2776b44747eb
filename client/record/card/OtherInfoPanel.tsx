/*
 * Shows a record's own extra fields, its group, custom fields and tags, and swaps them for a form
 * when edited. `OtherInfoPanel` narrows the fields to those the person may see and hands that same
 * list to `OtherInfoForm`. The form keeps the record as it was when the form opened, turns stored
 * values into what the inputs hold, and on saving turns only the touched ones back. What is sent
 * is the id, these changes, and the changed lists as they stood at opening.
 */
import { can, canSee } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { CustomFieldInputs } from 'client/record/fields/CustomFieldInputs'
import { type Field, fieldInput, heldFor, meaningOf } from 'client/record/fields/field'
import { GroupSelect } from 'client/record/fields/selects'
import { TagInput } from 'client/record/fields/TagInput'
import { userGroupName } from 'client/record/names'
import { tagIdsOf, tagNames } from 'client/record/tags'
import { Properties, Property } from 'client/ui/Properties'
import { Tag } from 'client/ui/TagList'
import { useForm } from 'client/ui/useForm'
import { isSame } from 'live/merge'
import { observer } from 'mobx-react-lite'
import type { MethodTaking } from 'model/api'
import { type CustomFieldForm, customFieldForm, valuesForEdit } from 'model/record/customFieldValues'
import { recordKinds } from 'model/record/recordKinds'
import { Fragment, type ReactNode, useState } from 'react'
import { CustomFieldsView } from './CustomFieldsView'
import type { CardRecord, OpenCard } from './cardSpec'
import { EditForm, EditPanel } from './EditPanel'
import styles from './OtherInfoPanel.module.css'
import { seenLists } from './seenLists'

interface OtherInfoProps {
  card: OpenCard
  method: MethodTaking<
    [id: string, changes: Pick<CardRecord, 'groupId' | 'tagIds' | 'customFields'>, seen: Pick<CardRecord, 'tagIds'>]
  >
  /** What this kind of record has of its own; group, tags and the company's own fields follow. */
  fields: Field[]
  /**
   * `tags` and `group` become ids of inputs, while `save` is set as a class name on the button.
   */
  ids: Record<'tags' | 'group' | 'save', string>
}

/** Each field knows what it holds. */
const stored = ({ record }: OpenCard, name: string) => (record as unknown as Record<string, unknown>)[name] as never

export const OtherInfoPanel = observer(function OtherInfoPanel(props: OtherInfoProps) {
  const { card, fields } = props
  const { facts, record, definitions } = card
  const { module } = recordKinds[facts.kind]
  // The form gets this narrowed list in place of `fields`, so an own field that is hidden from the
  // person is neither drawn there nor looked at when changes are gathered.
  const seen = fields.filter(({ path }) => canSee(module, path))
  const tags = tagNames(record.tagIds)
  return (
    <EditPanel
      name="profile_other"
      title={t('contact.otherInfo')}
      canEdit={can(module, 'edit')}
      form={close => <OtherInfoForm {...props} fields={seen} onClose={close} />}
    >
      <Properties>
        {seen.map(({ path, label, view }) => {
          // Without a `view` the stored value is drawn as it is. Where the result is undefined,
          // null or an empty string, the whole row is left out, label included.
          const shown: ReactNode = view ? view(stored(card, path)) : stored(card, path)
          return (
            shown && (
              <Property key={path} label={t(label)} isLong>
                {shown}
              </Property>
            )
          )
        })}
        {canSee(module, 'groupId') && (
          <Property label={t('lead.kimgorebiler')} isLong>
            {userGroupName(record.groupId)}
          </Property>
        )}
        <CustomFieldsView definitions={definitions} values={record.customFields} />
        {canSee(module, 'tagIds') && tags.length > 0 && (
          <Property label={t('profile.tags')} isLong>
            <ul className={styles.tags}>
              {tags.map(name => (
                <Tag key={name} name={name} />
              ))}
            </ul>
          </Property>
        )}
      </Properties>
    </EditPanel>
  )
})

/**
 * Holds values in the shape of the inputs, not of the record: tags are names here and become ids
 * again in `changedFields`. The fields of the record's own kind stand under their `path`, which
 * must therefore differ from the three names below.
 */
interface InfoForm {
  groupId: string
  tags: string[]
  customFields: CustomFieldForm
  [own: string]: unknown
}

const OtherInfoForm = observer(function OtherInfoForm(props: OtherInfoProps & { onClose(): void }) {
  const { card, method, fields, ids, onClose } = props
  const { facts, record, definitions } = card
  const { module } = recordKinds[facts.kind]
  const { busy, save } = useSave()
  // Keeps the record from the first render, although `record` may be a newer one after each
  // update. Tag ids and seen lists are worked out against this one, since it is what the person
  // started from.
  const [opened] = useState(record)
  // The shared keys come after the own fields and would win over an own field of the same name. A
  // record without a group starts as 'none', so the select has a value to show.
  const form = useForm<InfoForm>({
    initialValues: {
      ...Object.fromEntries(fields.map(field => [field.path, heldFor(field, stored(card, field.path))])),
      groupId: record.groupId ?? 'none',
      tags: tagNames(record.tagIds),
      customFields: customFieldForm(record.customFields),
    },
  })

  function submit(finish: () => Promise<boolean>) {
    // `finish` has to settle first, because `changedFields` reads the form at the moment it is
    // called. If it resolves to false, nothing is gathered and undefined is given instead of
    // arguments.
    const prepare = async (): Promise<[string, object, object] | undefined> => {
      if (!(await finish())) return
      const changes = changedFields()
      // The third argument holds only lists that are among the changes. With `groupId` and
      // `tagIds` changed and `opened.tagIds` being ['a'], it is { tagIds: ['a'] }; the group is no
      // list and stays out.
      return [record._id, changes, seenLists(opened, changes)]
    }
    return save(method, prepare, { done: 'contact.melumat_redakte', after: onClose })
  }

  /** Only what was touched: the rest stays as it is stored, whoever changed it meanwhile. */
  function changedFields() {
    const values = form.getValues()
    const before = form.getInitialValues().customFields
    const own = fields.filter(({ path }) => form.isDirty(path))
    // Custom fields are compared one by one, so touching one does not send the others. A missing
    // value is read as an empty list on both sides, so a field that never had an entry is compared
    // as [] with [].
    const touched = definitions.filter(({ _id }) => !isSame(before[_id] ?? [], values.customFields[_id] ?? []))
    // Spreading false or undefined adds no key, so an untouched field is absent from the result
    // instead of being undefined. If only the group was changed, the result is just { groupId };
    // choosing no group sends 'none' as it stands in the form.
    return {
      ...Object.fromEntries(own.map(field => [field.path, meaningOf(field, values[field.path])])),
      ...(form.isDirty('groupId') && { groupId: values.groupId }),
      ...(form.isDirty('tags') && { tagIds: tagIdsOf(values.tags, opened.tagIds) }),
      ...(touched.length > 0 && { customFields: valuesForEdit(touched, values.customFields) }),
    }
  }

  // `value` comes last so that it replaces the one from `getInputProps`. The cast to never lets
  // the same helper feed inputs that hold different types.
  const field = (name: string) => ({ ...form.getInputProps(name), value: form.values[name] as never })
  return (
    <EditForm
      name="profile_other"
      busy={busy}
      onSave={submit}
      onCancel={onClose}
      isTyped={form.isDirty}
      button={{ className: ids.save }}
      isInLines
    >
      {fields.map(each => (
        <Fragment key={each.path}>{fieldInput(each, field(each.path))}</Fragment>
      ))}
      {canSee(module, 'tagIds') && <TagInput id={ids.tags} {...field('tags')} />}
      {canSee(module, 'groupId') && <GroupSelect id={ids.group} {...field('groupId')} />}
      <CustomFieldInputs definitions={definitions} mode="edit" {...field('customFields')} />
    </EditForm>
  )
})
