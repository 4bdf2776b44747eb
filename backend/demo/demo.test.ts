import type { Document } from 'live/selector'
import { CompanyRecord } from 'model/companies'
import { TenantRecord } from 'model/company'
import { ContactRecord } from 'model/contacts'
import { CustomFieldSettings } from 'model/customFields'
import { PipelineRecord, PlanningPipelineRecord } from 'model/pipelines'
import { validate } from 'model/schema'
import { expect, test } from 'vitest'
import type { z } from 'zod'
import { Backend } from '../backend'
import { ClientCompanies, Contacts, CustomFieldsOf, type Kind, Pipelines, PlanningPipelines, Tenants } from '../kinds'
import { foundDemoCompany } from './company'
import { demoTenant, otherTenant } from './people'

const backend = new Backend({ port: 0, host: '', clientDir: '', demoPassword: 'unused', mailFrom: '' })
await foundDemoCompany(backend)

const all = <Doc extends Document>(kind: Kind<Doc>, tenant = demoTenant) => backend.store.table(kind, tenant).find()

test.each<{ kind: Kind<Document>; schema: z.ZodType }>([
  { kind: Tenants, schema: TenantRecord },
  { kind: Contacts, schema: ContactRecord },
  { kind: ClientCompanies, schema: CompanyRecord },
  { kind: Pipelines, schema: PipelineRecord },
  { kind: PlanningPipelines, schema: PlanningPipelineRecord },
  { kind: CustomFieldsOf, schema: CustomFieldSettings },
])('$kind.name: every record is one that a form could have saved', ({ kind, schema }) => {
  const records = [...all(kind), ...all(kind, otherTenant)]
  expect(records.length).toBeGreaterThan(0)
  expect(records.flatMap(record => validate(schema, record))).toEqual([])
})

test('contacts and companies name each other', () => {
  const employers = all(Contacts).flatMap(({ _id, company }) => (company ? [`${_id} at ${company}`] : []))
  const staff = all(ClientCompanies).flatMap(({ _id, contacts }) => contacts.map(contact => `${contact} at ${_id}`))
  expect(employers.length).toBeGreaterThan(200)
  expect(staff.sort()).toEqual(employers.sort())
})
