import { Anchor } from '@mantine/core'
import { useAnswer } from 'client/platform/answer'
import { call } from 'client/platform/connection'
import { type TextKey, t, textOf } from 'client/platform/texts'
import { FormDialog } from 'client/record/add/FormDialog'
import { keyOf, useRecordForm } from 'client/record/add/useRecordForm'
import { AmountField } from 'client/ui/AmountField'
import { LimitedLines, LimitedText } from 'client/ui/LimitedText'
import { RichText, type RichTextActions } from 'client/ui/RichText'
import { required } from 'client/ui/required'
import { useDraft } from 'client/ui/useDraft'
import { type Document, valueAt } from 'live/selector'
import { observer } from 'mobx-react-lite'
import type { Methods, MethodTaking } from 'model/api'
import type { ArgsOf } from 'model/platform/contract'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { readPercent } from 'model/platform/prices'
import { type ComponentType, useRef, useState } from 'react'
import type { z } from 'zod'

type Mode = 'add' | 'edit'

interface EntryField {
  /** Where the entry keeps it: "name", "namei18n.az". */
  path: string
  label: TextKey | 'AZ' | 'EN' | 'RU'
  /** What the input is called in either dialog. */
  input: string | Record<Mode, string>
  max?: number
  isPercent?: true
  isOptional?: true
  /** It has several lines. */
  isLong?: true
  /** It is written with an editor and kept as HTML, as mails are. */
  isFormatted?: true
  className?: string
}

/** Fields that are seldom filled in stand behind a link. */
interface MoreFields {
  link: TextKey
  fields: EntryField[]
  /** Of the link, of what stands around it, and of what stands around the fields. */
  ids: Record<Mode, { link: string; closed: string; open: string }>
}

interface EntryDialog<Schema extends z.ZodObject, Name extends keyof Methods> {
  id: string
  title: TextKey
  done: TextKey
  saveText?: TextKey
  formClass?: string
  saveId?: string
  crossId?: string
  closeId?: string
  method: Name
  args(entry: z.output<Schema>): ArgsOf<Methods[Name]>
}

interface EntryFormFacts<Schema extends z.ZodObject, Add extends keyof Methods, Edit extends keyof Methods> {
  schema: Schema
  /** The first one is the name. */
  fields: EntryField[]
  more?: MoreFields
  /** Buttons below the fields, which put something into this one: where the cursor is, or at the end of plain text. */
  inserts?: { path: string; Buttons: ComponentType<{ onPick(text: string): void }> }
  /** Said under an empty name. */
  nameless?: TextKey
  /** Said under a name that another entry has. */
  exists?: TextKey
  /** Asked while the name is being typed: whether an entry has it. */
  taken?: MethodTaking<[name: string], boolean>
  add: EntryDialog<Schema, Add>
  /** Where it is left out, an entry is changed as it is added. */
  edit?: EntryDialog<Schema, Edit>
}

export interface EntryFormProps {
  opened: boolean
  onClose(): void
  /** Left out: a new one. For another one, or the same opened anew, give the form another `key`. */
  entry?: Document
  onAdded?(id: string, name: string): void
  /** What stands as the name of a new one at first. */
  called?: string
}

/** One form for a new entry and for one that is there. */
export const entryForm =
  <Schema extends z.ZodObject, Add extends keyof Methods, Edit extends keyof Methods>(
    facts: EntryFormFacts<Schema, Add, Edit>,
  ) =>
  (props: EntryFormProps) => <EntryForm {...facts} {...props} />

const EntryForm = observer(function EntryForm<
  Schema extends z.ZodObject,
  Add extends keyof Methods,
  Edit extends keyof Methods,
>(props: EntryFormFacts<Schema, Add, Edit> & EntryFormProps) {
  const {
    schema,
    fields,
    more,
    inserts,
    nameless,
    exists = 'nameExists',
    taken,
    entry,
    called,
    opened,
    onClose,
    onAdded,
  } = props
  const mode: Mode = entry ? 'edit' : 'add'
  const dialog: EntryDialog<Schema, Add | Edit> = props[mode] ?? props.add
  const { id, title, done, formClass, saveId, crossId, closeId, method, args } = dialog
  const all = [...fields, ...(more?.fields ?? [])]
  const [name] = fields as [EntryField]
  const start = Object.fromEntries(all.map(({ path }) => [keyOf(path), String(valueAt(entry, path) ?? '')]))
  if (called) start[name.path] = called
  const [showsMore, setShowsMore] = useState(() => !!more?.fields.some(({ path }) => start[keyOf(path)]))

  const form = useRecordForm({
    start,
    schema,
    means: typed => ({ ...entryOf(all, typed), ...(entry && { _id: entry._id }) }),
    wrong: Object.fromEntries(
      all.map(({ path, label }) => [
        keyOf(path),
        () => {
          const isEmpty = !form.form.getValues()[keyOf(path)]?.trim()
          if (isEmpty && path === name.path && nameless) return t(nameless)
          const called = textOf(label)
          return isEmpty ? required(called) : t('validationErrors.expectedType', { name: called })
        },
      ]),
    ),
    refused: ({ error }) => error === TolvanErrorReasons.nameExists && { [name.path]: t(exists) },
    method,
    nameField: name.path,
    args,
    done,
    onSaved({ record, answer }) {
      if (!entry) onAdded?.(String(answer), String(valueAt(record, name.path)))
      onClose()
    },
  })

  // A text that somebody writes is more than a name.
  const isFormatted = all.some(({ isFormatted }) => isFormatted)
  const hasText = isFormatted || all.some(({ isLong }) => isLong)
  const editor = useRef<RichTextActions>(null)
  useDraft(hasText && !entry ? id : undefined, form.form)

  const typedName = form.typed[name.path]!.trim()
  const [isTaken, setTaken] = useState(false)
  useAnswer(
    async () => !!taken && typedName !== '' && typedName !== valueAt(entry, name.path) && call(taken, typedName),
    setTaken,
    [typedName],
  )

  const field = ({
    path,
    label,
    input,
    max = 100,
    isPercent,
    isOptional,
    isLong,
    isFormatted,
    className,
  }: EntryField) => {
    const common = {
      ...form.field(keyOf(path)),
      name: typeof input === 'string' ? input : input[mode],
      value: form.typed[keyOf(path)]!,
      label: textOf(label),
      withAsterisk: !isOptional,
      classNames: { input: className },
      ...(path === name.path && isTaken && { error: t(exists) }),
    }
    if (isFormatted)
      return (
        <div key={path} className={className}>
          <RichText
            id={common.name}
            value={common.value}
            onChange={html => form.form.setFieldValue(keyOf(path), html)}
            label={textOf(label)}
            error={form.form.errors[keyOf(path)]}
            actions={editor}
          />
        </div>
      )
    if (isPercent) return <AmountField key={path} {...common} w={136} isPercent />
    if (isLong) return <LimitedLines key={path} {...common} maxLength={max} rows={4} />
    return <LimitedText key={path} {...common} maxLength={max} data-autofocus={path === name.path || undefined} />
  }
  return (
    <FormDialog
      id={id}
      form={form}
      opened={opened}
      onClose={onClose}
      title={t(title)}
      size={isFormatted ? 720 : undefined}
      save={t(dialog.saveText ?? (entry ? 'settings.edit' : 'settings.add'))}
      saveId={saveId}
      closeId={closeId}
      formClass={formClass}
      isEdit={!!entry}
      cross={crossId ? { id: crossId } : undefined}
      needsButton={isFormatted}
      guardsText={!!entry}
    >
      {fields.map(field)}
      {inserts && (
        <inserts.Buttons
          onPick={text =>
            editor.current
              ? editor.current.insert(text)
              : form.form.setFieldValue(inserts.path, form.form.getValues()[inserts.path] + text)
          }
        />
      )}
      {more &&
        (showsMore ? (
          <div id={more.ids[mode].open} style={{ display: 'contents' }}>
            {more.fields.map(field)}
          </div>
        ) : (
          <div id={more.ids[mode].closed}>
            <Anchor component="button" type="button" id={more.ids[mode].link} onClick={() => setShowsMore(true)}>
              {t(more.link)}
            </Anchor>
          </div>
        ))}
    </FormDialog>
  )
})

/** The entry that typed texts mean, each at its path. */
function entryOf(fields: EntryField[], typed: Record<string, string>) {
  const entry: Record<string, unknown> = {}
  for (const { path, isPercent } of fields) {
    const text = typed[keyOf(path)]!.trim()
    const [first, inner] = path.split('.') as [string, string?]
    if (inner && text) entry[first] = { ...(entry[first] as object), [inner]: text }
    else if (!inner) entry[first] = isPercent ? readPercent(text) : text
  }
  return entry
}
