import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import { Expenses, Incomes, Reports } from 'backend/finance/kinds'
import { Products } from 'backend/products/kinds'
import { Projects } from 'backend/projects/kinds'
import { Pipelines, PlanningPipelines } from 'backend/staged/kinds'
import { Tasks } from 'backend/tasks/kinds'
import type { Document } from 'live/selector'
import type { PlanningPipelineRecord } from 'model/deals/pipelines'
import { type RecordKind, recordKinds, type StagedKind } from 'model/record/recordKinds'
import type { Kind } from './kinds'
import type { Me } from './me'

/** Where the records lie that have lists, searches and cards. */
const tables = {
  company: ClientCompanies,
  contact: Contacts,
  deal: Deals,
  expense: Expenses,
  income: Incomes,
  product: Products,
  project: Projects,
  report: Reports,
  task: Tasks,
}

type Tables = typeof tables

/** A kind without a table is one error below, not one wherever records are read. */
export type RecordOf = {
  [Name in RecordKind]: Name extends keyof Tables ? NonNullable<Tables[Name]['record']> : Document
}

export const recordTables: { [Name in RecordKind]: Kind<RecordOf[Name]> } = tables

/** What deals and projects go through. */
export const pipelineTables: Record<StagedKind, Kind<PlanningPipelineRecord>> = {
  deal: Pipelines,
  project: PlanningPipelines,
}

/** The record, if the person sees it at all. */
export const seenRecord = <Name extends RecordKind>(me: Me, kind: Name, id: string): RecordOf[Name] | undefined =>
  me.can(recordKinds[kind].module, 'show') ? me.get(recordTables[kind], id) : undefined
