/*
 * Declares the guarded kind for company records, stored as `'companies'` and keyed by `addresses`.
 */
import { kind } from 'backend/platform/kinds'
import { addresses } from 'backend/record/kinds'
import type { CompanyRecord } from 'model/companies/companies'

export const ClientCompanies = kind<CompanyRecord>('companies', { guarded: true, keys: { addresses } })
