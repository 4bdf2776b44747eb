import { maySend, showAlert } from 'client/platform/alerts'
import { connection } from 'client/platform/connection'
import { numberText } from 'client/platform/numbers'
import { useSave } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import type { FieldProps } from 'client/record/fields/field'
import { required } from 'client/ui/required'
import { finishTyping, typedSince } from 'client/ui/typing'
import { useForm } from 'client/ui/useForm'
import { useHeld } from 'client/ui/useHeld'
import { useSteady } from 'client/ui/useSteady'
import type { CallError } from 'live/CallError'
import { isSame } from 'live/merge'
import { when } from 'mobx'
import type { Methods } from 'model/api'
import type { AnswerOf, ArgsOf } from 'model/platform/contract'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { newId } from 'model/platform/ids'
import { clean, type FieldError, validate } from 'model/platform/schema'
import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { z } from 'zod'
import { useFollowing, useToday } from './useFollowing'

/** How a record is sent. */
export interface RecordRequest<Typed extends object, Schema extends z.ZodObject, Name extends keyof Methods> {
  method: Name
  /** `touched` names the fields that somebody has changed, and `seen` is what stood in them before. */
  args(record: z.output<Schema>, touched: (field: keyof Typed & string) => boolean, seen: Typed): ArgsOf<Methods[Name]>
  /** Says that it is done. */
  done?: TextKey
}

/** A form for new records and for those that are there has a request for each; `edit` is missing for a new one. */
type RecordRequests<
  Typed extends object,
  Schema extends z.ZodObject,
  Add extends keyof Methods,
  Edit extends keyof Methods,
> =
  | RecordRequest<Typed, Schema, Add>
  | { add: RecordRequest<Typed, Schema, Add>; edit: RecordRequest<Typed, Schema, Edit> | undefined }

export interface RecordForm<Typed extends object, Schema extends z.ZodObject, Name extends keyof Methods> {
  /** What stands in the fields at first. */
  start: Typed
  /** For a record that is there: fields that nobody has touched follow `start`. Hears of those that did. */
  onFollow?(names: readonly (keyof Typed)[]): void
  /** What the record must be to be saved; left out, nothing is wrong. */
  schema: Schema
  /** What the fields mean to the record, where it is not the text itself. */
  means?(typed: Typed): object
  /** What fields are called, so that a wrong one can say what it lacks. */
  labels?: Partial<Record<string, TextKey>>
  /** Said under a wrong field in place of that; `type` is what the schema finds. */
  wrong?: Partial<Record<string, (type: string) => string>>
  /** Where the name of the record is typed; missing for what the back-end tells apart by itself. */
  nameField?: string
  /** That is a message, and one goes on with the next while it is on its way: only what was sent is taken away then. */
  goesOn?: boolean
  /** For whom that is, where the form outlives them: what got lost on its way to some is not sent to others. */
  whom?: string
  /** What a refusal says about fields, so that it stands under them. */
  refused?(refusal: CallError): Record<string, string> | false
  onSaved?(saved: {
    record: z.output<Schema>
    answer: AnswerOf<Methods[Name]>
    staysOpen: boolean
    /** What stood in the fields. */
    typed: Typed
  }): void
}

/**
 * What the form for a record holds and does: it marks wrong fields, is sent once a click, and keeps the id of a new record
 * until that is stored. It lives where this is called: a dialog keeps what was typed while it is closed.
 */
export function useRecordForm<
  Typed extends object,
  Schema extends z.ZodObject,
  Add extends keyof Methods,
  Edit extends keyof Methods = never,
>(facts: RecordForm<Typed, Schema, Add | Edit> & RecordRequests<Typed, Schema, Add, Edit>) {
  const { start, onFollow, schema, refused, onSaved } = facts
  const { means = typed => typed, labels = {}, wrong = {}, nameField = '', goesOn, whom } = facts
  const request: RecordRequest<Typed, Schema, Add | Edit> = 'add' in facts ? (facts.edit ?? facts.add) : facts
  const { method, args, done } = request
  const form = useForm<Typed>({ initialValues: start })
  const element = useRef<HTMLFormElement>(null)
  const id = useRef(newId())
  const sentName = useRef<unknown>(undefined)
  const unanswered = useRef<Typed>(undefined)
  const { isHeld, hold, release } = useHeld()
  const [turn, setTurn] = useState(0)
  const { busy, save } = useSave()
  useFollowing(form, start, onFollow)
  useToday(form, start, () => busy || !!unanswered.current)
  const whomNow = useSteady(() => whom)

  /** Says under each wrong field what is wrong with it. */
  function mark(record: object): boolean {
    const errors = validate(schema, record).map(error => {
      const { name, type, max } = error
      const field = fieldAt(name)
      const label = labels[field]
      if (type === 'maxString') return [field, t('longestText', { max })]
      if (type === 'maxNumber') return [field, t('largestNumber', { max: numberText(max!) })]
      return [field, wrong[field]?.(type) ?? (label ? problemOf(error, t(label)) : t('error'))]
    })
    form.setErrors(Object.fromEntries(errors))
    return errors.length === 0
  }

  const nameIn = (typed: Typed) => (typed as Record<string, unknown>)[nameField]

  /** What stands in the fields for the next record. */
  function nextAfter(sent: Typed): Typed {
    return goesOn
      ? { ...start, [nameField]: typedSince(String(nameIn(sent)), String(nameIn(form.getValues()))) }
      : start
  }

  /** `staysOpen`: the form is there for the next record. */
  const submit = (staysOpen = false) => send(staysOpen)

  /** `again`: what was sent before and may not have arrived, in place of what stands in the fields. */
  async function send(staysOpen: boolean, again?: Typed): Promise<boolean> {
    let record: z.output<Schema>
    let typed: Typed
    const prepare = async () => {
      // A record that was picked and whose name was changed then may be given up now.
      const isTyped = await finishTyping(element.current!)
      typed = again ?? form.getValues()
      const name = nameIn(typed)
      // The last answer may have got lost: under another name it is another record, and must not take its place.
      if (name !== sentName.current) id.current = newId()
      record = clean(schema, { _id: id.current, ...means(typed) })
      const isRight = flushSync(() => mark(record))
      if (maySend(isTyped && isRight, t('accounts.zapolniteli_polya_korrektno'))) {
        sentName.current = name
        if (!goesOn) hold()
        isSent = true
        return args(record, form.isDirty, form.getInitialValues())
      }
      focusWrong()
    }
    let isSent = false
    const isSaved = await save(method, prepare, {
      done,
      lost: 'savedOnceBack',
      refused(refusal) {
        const errors = refused?.(refusal) || goneChoice(refusal)
        if (errors) flushSync(() => form.setErrors(errors))
        return !!errors
      },
      after(answer) {
        release()
        id.current = newId()
        if (staysOpen) {
          empty(nextAfter(typed))
          setTurn(turn => turn + 1)
        }
        form.resetDirty(staysOpen ? start : undefined)
        onSaved?.({ record, answer, staysOpen, typed })
      },
    })
    release()
    if (isSent && !isSaved) focusWrong()
    if (isSent && connection.isLost) void sendAgain(staysOpen, typed!)
    return isSaved
  }

  /** The field that holds what the record keeps there: the whole of it, or one thing alone. */
  function fieldAt(path: string): string {
    const [first, ...inner] = path.split('.') as [string, ...string[]]
    return [keyOf(path), first, ...inner].find(name => name in form.getValues()) ?? first
  }

  /** Somebody has deleted what is chosen in one of the fields. */
  function goneChoice({ error, reason = '' }: CallError) {
    const field = fieldAt(reason)
    if (error !== TolvanErrorReasons.noObjectFound || !(field in form.getValues())) return false
    showAlert('danger', t('accounts.zapolniteli_polya_korrektno'))
    return { [field]: t('choiceIsGone') }
  }

  const focusWrong = () => element.current?.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()

  /**
   * Nobody has to find out whether it was stored: once the connection is back it is sent again, if it still says the
   * same.
   */
  async function sendAgain(staysOpen: boolean, sent: Typed) {
    unanswered.current = sent
    await when(() => connection.connected)
    // However often somebody has pressed meanwhile, it goes out once.
    if (unanswered.current !== sent) return
    unanswered.current = undefined
    const now = form.getValues()
    const saysIt = isSame(now, sent) || (goesOn && String(nameIn(now)).startsWith(String(nameIn(sent))))
    if (element.current && saysIt && whomNow() === whom) await send(staysOpen, sent)
  }

  function empty(values = start) {
    form.setValues(values)
    form.clearErrors()
  }

  return {
    form,
    element,
    field: form.getInputProps as (name: string) => FieldProps,
    typed: form.values,
    busy,
    /** Its fields are on the way. */
    isHeld,
    /** Another one for each record that is added here: dialogs that help with it begin anew, too. */
    turn,
    /** Something would be lost with the form. */
    isTyped: () => form.isDirty(),
    submit,
    empty,
    focusFirst: () => element.current?.querySelector('input')?.focus(),
  }
}
export type OpenRecordForm = Pick<
  ReturnType<typeof useRecordForm>,
  'element' | 'focusFirst' | 'busy' | 'isHeld' | 'isTyped' | 'submit'
>

function problemOf({ type, min }: FieldError, name: string): string {
  if (type === 'minNumber') return t('validationErrors.minNumber', { name, count: min })
  // What a select offers beside its choices is none of them.
  const isEmpty = type === 'required' || type === 'notAllowed' || type === 'minCount'
  return isEmpty ? required(name) : t('validationErrors.regEx', { name })
}

/** What a form calls the field for "contactPerson.phone": its library takes a dot for a field within a field. */
export const keyOf = (path: string) => path.replace('.', '_')

/** A wrong field says so in the class of its input too, by which styles and outside scripts know it. */
export function markedField(form: { field(name: string): FieldProps }, name: string): FieldProps {
  const props = form.field(name)
  return { ...props, classNames: { input: props.error ? 'error' : '' } }
}
