/*
 * Holds the state and rules of the expense report form. Stored values become text in start, the
 * person changes them, and means turns them back into what the schema checks and the server gets.
 * An edit sends only touched fields, along with the tags and advances as the form last took them
 * over. Which fields are visible also decides how the days are filled in.
 */
import { login } from 'client/platform/login'
import { readAmount, typedCents } from 'client/platform/numbers'
import { canSee } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { ownCurrency } from 'client/record/names'
import { tagIdsOf, tagNames } from 'client/record/tags'
import { dateText, dayOf } from 'client/ui/dateText'
import { NewReport, type OpenReport } from 'model/finance/financeMethods'
import { newId } from 'model/platform/ids'
import { useRef, useState } from 'react'

/**
 * An advance as it is typed: the value stays text until means reads it, so a half-written amount
 * can stand in the field.
 */
export interface AdvanceRow {
  id: string
  value: string
  /** An empty one stands for that of the company. */
  currency: string
}

/**
 * The id serves the form only; means leaves it out of what is sent.
 */
export const newAdvance = (): AdvanceRow => ({ id: newId(), value: '', currency: '' })

/**
 * Days are text here, and a groupId of 'none' stands for no group.
 */
interface TypedReport {
  title: string
  advances: AdvanceRow[]
  startDate: string
  endDate: string
  responsibleUser: string
  tags: string[]
  groupId: string
  description: string
}

/** What the form for an expense report holds and does: of a new one, or of one that is there. */
export function useReportForm(report: OpenReport | undefined, onSaved: (id: string) => void) {
  /** As the fields took them over: what others change in these lists meanwhile stays. */
  const seen = useRef({ tags: report?.tags ?? [], advances: report?.advances ?? [] })
  // Passed uncalled, so that it runs once. Calling newAdvance in start would make a new id on each
  // render, and the empty row would lose its identity.
  const [firstAdvance] = useState(newAdvance)
  // Worked out on each render, so the ids of stored advances come from their position: two
  // advances are always advance0 and advance1. An existing report without advances gets the one
  // empty row too.
  const start: TypedReport = {
    title: report?.title ?? '',
    advances: report?.advances?.length
      ? report.advances.map(({ value, currency = '' }, index) => ({
          id: `advance${index}`,
          value: typedCents(value),
          currency,
        }))
      : [firstAdvance],
    startDate: dateText(report ? report.startDate : new Date()),
    endDate: dateText(report ? report.endDate : new Date()),
    responsibleUser: report ? (report.responsibleUser ?? '') : (login.userId ?? ''),
    tags: tagNames(report?.tags),
    groupId: report?.groupId || 'none',
    description: report?.description ?? '',
  }
  // The right for the field advances is named 'advance'; the other names are the same on both
  // sides.
  const shows = (field: keyof TypedReport) => !report || !!canSee('reports', field === 'advances' ? 'advance' : field)

  const form = useRecordForm({
    start,
    onFollow:
      report &&
      (names => {
        // Each list moves on by itself: if names holds only tags, the advances seen earlier stay.
        if (names.includes('tags')) seen.current.tags = report.tags ?? []
        if (names.includes('advances')) seen.current.advances = report.advances ?? []
      }),
    schema: NewReport,
    labels: { title: 'report.title' },
    wrong: {
      advances: () => t('validationErrors.invalidAmount'),
      startDate: () => t('dateMissing'),
      // The type tells two mistakes apart: 'invalid' reads as an end before the start, anything
      // else as a missing day.
      endDate: type => t(type === 'invalid' ? 'report.endsBeforeStart' : 'dateMissing'),
    },
    nameField: 'title',
    means({ advances, startDate, endDate, tags, ...typed }) {
      // One that the person does not see keeps the other from being refused.
      const first = shows('startDate') ? neededDay(startDate) : undefined
      const last = shows('endDate') ? neededDay(endDate) : undefined
      // A hidden day takes the other's value: if only the end is visible and says 5 May, both are
      // 5 May; if both are hidden, both are today. A visible day that cannot be read is an invalid
      // Date, not undefined, so ?? does not cover it up. An advance with a blank amount is dropped
      // even if its currency was chosen.
      return {
        ...typed,
        advances: advances
          .filter(({ value }) => value.trim())
          .map(({ value, currency }) => ({ value: readAmount(value), currency: currency || ownCurrency() })),
        startDate: first ?? last ?? new Date(),
        endDate: last ?? first ?? new Date(),
        tags: tagIdsOf(tags, seen.current.tags),
      }
    },
    add: { method: 'addReport', args: sent => [sent, [], []], done: 'settings.elave_edildi' },
    edit: report && {
      method: 'editReport',
      // Untouched fields stay out, so a day that means merely filled in does not overwrite the
      // stored one. The lists in seen go along as the last argument, to show what the changes to
      // tags and advances started from.
      args(sent, isTouched) {
        const { title, advances, startDate, endDate, responsibleUser, tags, groupId, description } = sent
        const all = { title, advances, startDate, endDate, responsibleUser, tags, groupId, description }
        const changes = Object.entries(all).filter(([field]) => isTouched(field as keyof TypedReport))
        return [report._id, Object.fromEntries(changes), [], [], seen.current]
      },
      done: 'report.updated',
    },
    onSaved: ({ record }) => onSaved(record._id),
  })
  return { ...form, shows }
}
/**
 * Derived from the hook, so what it returns and what ReportForm may use cannot drift apart.
 */
export type OpenReportForm = ReturnType<typeof useReportForm>

/** No day at all is as wrong as a text that is none. */
const neededDay = (text: string) => dayOf(text) ?? new Date(Number.NaN)
