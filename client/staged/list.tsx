import { IconLayoutKanban } from '@tabler/icons-react'
import { isDesktop } from 'client/platform/device'
import { centsText } from 'client/platform/numbers'
import { can, canSee } from 'client/platform/rights'
import { language, t } from 'client/platform/texts'
import { phoneLink, textCell, withOthers } from 'client/record/list/cells'
import type { ListCriteria } from 'client/record/list/listSearch'
import type { ListSpec } from 'client/record/list/listSpec'
import { StatePill } from 'client/ui/StatePill'
import { displayBirthday, displayTableDateTime } from 'model/platform/dates'
import { recordKinds, type StagedKind } from 'model/record/recordKinds'
import type { StagedRow } from 'model/staged/rows'
import { taskCriteria } from './search'

const states = {
  null: { state: 'open', key: 'lead.status_aciq' },
  true: { state: 'good', key: 'lead.status_ugurlu' },
  false: { state: 'bad', key: 'lead.status_ugursuz' },
} as const

export const stateText = (status: boolean | null) => t(states[`${status}`].key)
const stateCell = (status: boolean | null) => <StatePill state={states[`${status}`].state} text={stateText(status)} />

const amountCell = (amount: number | undefined, { currency }: StagedRow) =>
  amount !== undefined && textCell([centsText(amount), currency].filter(Boolean).join(' '))

const dayCell = ({ date }: StagedRow) => textCell(displayBirthday(date, language.ofDates))

/**
 * The cells that the lists of deals and projects have of their own. Wherever somebody presses, the record itself opens,
 * but numbers dial.
 */
export const stagedCells: ListSpec<StagedRow>['cells'] = {
  contactPhone: ({ contactPhone = [] }) => withOthers(contactPhone, phoneLink),
  companyPhone: ({ companyPhone = [] }) => withOthers(companyPhone, phoneLink),
  budget: row => amountCell(row.budget, row),
  paid: row => amountCell(row.paid, row),
  debt: row => amountCell(row.debt, row),
  status: ({ status }) => status !== undefined && stateCell(status),
  leadDate: dayCell,
  projectDate: dayCell,
  endDay: ({ endDay }) => textCell(displayTableDateTime(endDay)),
}

export const stagedAmounts = ['budget', 'paid', 'debt']

/** What a row says on a phone: whom it is made with, for how much, and how it stands: its stage or how it has ended. */
export const stagedItem = (row: StagedRow) => {
  const { contacts, company, contactPhone = [], companyPhone = [], budget, currency, status = null } = row
  const amount = budget !== undefined && [centsText(budget), currency].filter(Boolean).join(' ')
  const isClosed = status !== null
  return {
    about: [company ?? contacts, amount, !isClosed && row.line].filter(Boolean).join(' · '),
    date: isClosed && stateCell(status),
    phone: contactPhone[0] ?? companyPhone[0],
  }
}

/** What a dashboard has counted, as its link says it: open ones, perhaps of one person, pipeline or currency. */
export function countedOn(kind: StagedKind, query: URLSearchParams): ListCriteria | undefined {
  if (!query.has('type')) return undefined
  const [percent, pipeline] = kind === 'deal' ? ['lead_perc', 'lead_pipeline'] : ['project_perc', 'project_pipeline']
  const criteria = {
    status: 'null',
    [`${percent}_start`]: 0,
    [`${percent}_end`]: 100,
    ...(query.has('user') && { responsibleUser: query.get('user') }),
    ...(query.has('pipe') && { [pipeline]: query.get('pipe') }),
    ...(query.has('curr') && { currency: query.get('curr') }),
    ...(query.has('task') && taskCriteria.false),
  }
  return criteria as ListCriteria
}

/** The board needs a pointer and the right to all that it shows. */
export const boardView = (kind: StagedKind) => ({
  buttonId: 'pipeline',
  label: 'lead.pipeline' as const,
  icon: IconLayoutKanban,
  isOffered(isNarrow: boolean) {
    const { module } = recordKinds[kind]
    return (
      !isNarrow &&
      isDesktop() &&
      can(module, 'board') === true &&
      ['pipe', 'line', 'status'].every(field => canSee(module, field))
    )
  },
})
export const tableView = { buttonId: 'table', label: 'lead.list' as const }
