import { call, useSubscription } from 'client/platform/connection'
import { login } from 'client/platform/login'
import { readAmount, typedAmount } from 'client/platform/numbers'
import { can, canSee } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import type { PickedRecord } from 'client/record/fields/RecordPicker'
import { ownCurrency } from 'client/record/names'
import { tagIdsOf, tagNames } from 'client/record/tags'
import { dateText, dayOf } from 'client/ui/dateText'
import { useUploads } from 'client/ui/useUploads'
import { NewExpense, NewIncome, type OpenExpense, type OpenIncome } from 'model/finance/financeMethods'
import type { MoneyKind } from 'model/finance/money'
import { partOfSchema } from 'model/platform/schema'
import { recordKinds } from 'model/record/recordKinds'
import { useEffect, useRef } from 'react'
import type { z } from 'zod'

/** All in which the forms for expenses and incomes differ. */
const moneyForms = {
  expense: {
    schema: NewExpense,
    add: 'addExpense',
    edit: 'editExpense',
    edited: 'expense.edited',
    names: 'expensesByName',
    categories: 'expenseCategory',
    photos: 'expense_images',
    forget: 'removeImageExp',
    photoIds: { holder: 'imageHolder', field: 'image' },
    tagsId: 'expenseTags',
  },
  income: {
    schema: NewIncome,
    add: 'addIncome',
    edit: 'editIncome',
    edited: 'income.edited',
    names: 'incomesByName',
    categories: 'incomeCategory',
    photos: 'income_images',
    forget: 'removeImageInc',
    photoIds: { holder: 'incomeImageHolder', field: 'incomeImage' },
    tagsId: 'incomeTags',
  },
} as const

interface TypedMoney {
  name: string
  date: string
  amount: string
  /** An empty one stands for that of the company. */
  currency: string
  description: string
  report: string[]
  merchant: PickedRecord | null
  category: string
  responsibleUser: string
  groupId: string
  tags: string[]
}
type MoneyField = keyof TypedMoney | 'image'

export interface MoneyFormOptions {
  kind: MoneyKind
  /** One that is there already, to be edited. */
  record?: OpenExpense | OpenIncome
  /** Books it on this project, in its currency. */
  project?: { _id: string; currency?: string }
  /** An income of a project is no payment then. */
  isPlainIncome?: boolean
  /** The payment completes its project; neither happens without the other. */
  completes?: boolean
  /** The report that holds it. */
  report?: string
  /** What stands in the fields at first. */
  start?: Partial<TypedMoney>
  onSaved?(id: string, staysOpen: boolean): void
}

/** What the form for an expense or an income holds and does, wherever it stands. */
export function useMoneyForm({
  kind,
  record,
  project,
  isPlainIncome,
  completes,
  report,
  start,
  onSaved,
}: MoneyFormOptions) {
  const facts = moneyForms[kind]
  const { module } = recordKinds[kind]
  const tags = useSubscription('tags')
  /** The lists as they were when the fields took them over: what others add meanwhile stays. */
  const seen = useRef({ report: record?.report ?? [], tags: record?.tags ?? [] })
  const storedPhoto = useRef(record?.photo?._id)

  const photos = useUploads(
    {
      collection: facts.photos,
      single: true,
      forget: files => {
        // Also one that the record has: only a stored edit takes it away from there.
        for (const { _id } of files) void call(facts.forget, _id).catch(() => {})
      },
    },
    photoOf(record),
  )
  const photo = () => photos.files[0]?._id
  const isPhotoTouched = () => photos.busy || photo() !== storedPhoto.current
  useEffect(() => {
    // A colleague has put another one there, or none.
    if (!record || isPhotoTouched() || record.photo?._id === storedPhoto.current) return
    storedPhoto.current = record.photo?._id
    photos.show(photoOf(record))
  }, [record?.photo?._id])

  const isPayment = kind === 'income' && !!(project ?? record?.isOfProject)
  /** Whether the form has this field: a new record has all, another one those that the person may see. */
  function shows(field: MoneyField): boolean {
    if (field === 'merchant' && kind === 'income') return false
    if (field === 'groupId' && isPayment) return false
    if (field === 'report' && (report || !can('reports', 'show'))) return false
    if (field === 'currency' && record?.isOfProject) return false
    return !record || !!canSee(module, field)
  }

  const open = useRecordForm({
    start: {
      name: record?.name ?? '',
      date: dateText(record ? record.date : new Date()),
      amount: typedAmount(record?.amount),
      currency: record?.currency ?? project?.currency ?? '',
      description: record?.description ?? '',
      report: record?.report ?? [],
      merchant: merchantOf(record),
      category: record?.category ?? '',
      responsibleUser: record ? (record.responsibleUser ?? '') : (login.userId ?? ''),
      groupId: record?.groupId || 'none',
      tags: tagNames(record?.tags),
      ...start,
    } as TypedMoney,
    onFollow:
      record &&
      (names => {
        if (names.includes('report')) seen.current.report = record.report ?? []
        if (names.includes('tags')) seen.current.tags = record.tags ?? []
      }),
    schema: (record
      ? partOfSchema<z.ZodObject>(facts.schema, field => shows(field as MoneyField))
      : facts.schema) as typeof NewExpense,
    labels: { name: `${kind}.name` },
    wrong: {
      date: () => t('dateMissing'),
      amount: () => t('amountMissing'),
      category: () => t('expense.categoryMissing'),
    },
    nameField: 'name',
    means({ date, amount, currency, merchant, tags, ...typed }) {
      return {
        ...typed,
        date: dayOf(date) ?? undefined,
        amount: readAmount(amount),
        currency: project?.currency || currency || ownCurrency(),
        merchant: merchant?.id,
        tags: tagIdsOf(tags, seen.current.tags),
        image: photo(),
        ...(project && { project: project._id }),
        ...(kind === 'income' && { type: isPayment && !isPlainIncome ? 'payment' : 'income' }),
        ...(completes && { complete: true }),
        ...(report && { report: [report] }),
      }
    },
    add: {
      method: facts.add,
      args: sent => [sent],
      done: completes ? 'project.sozlesme_ugurla_yetirildi' : 'settings.elave_edildi',
    },
    edit: record && {
      method: facts.edit,
      args(sent, isTouched) {
        const { name, date, amount, currency, description, merchant, category, responsibleUser, groupId } = sent
        const all = { name, date, amount, currency, description, merchant, category, responsibleUser, groupId }
        const changes = Object.fromEntries(
          Object.entries({ ...all, report: sent.report, tags: sent.tags }).filter(
            ([field]) => shows(field as MoneyField) && isTouched(field as keyof TypedMoney),
          ),
        )
        const photoChange = shows('image') && photo() !== storedPhoto.current && { image: photo() }
        return [record._id, { ...changes, ...photoChange }, seen.current]
      },
      done: facts.edited,
    },
    onSaved({ record: sent, staysOpen }) {
      if (record) storedPhoto.current = photo()
      else photos.taken()
      onSaved?.(sent._id, staysOpen)
    },
  })

  return {
    ...open,
    kind,
    facts,
    photos,
    shows,
    isEdit: !!record,
    /** Money of a project is in its currency. */
    hasOwnCurrency: !project?.currency,
    busy: open.busy || photos.busy,
    /** Before, known tags would be made twice. */
    ready: tags.ready,
    isTyped: () => open.isTyped() || isPhotoTouched(),
  }
}
export type OpenMoneyForm = ReturnType<typeof useMoneyForm>

const photoOf = (record: OpenExpense | OpenIncome | undefined) => (record?.photo ? [record.photo] : [])

const merchantOf = (record: OpenExpense | OpenIncome | undefined): PickedRecord | null =>
  record && 'merchant' in record && record.merchant ? { id: record.merchant, name: record.merchantName ?? '' } : null
