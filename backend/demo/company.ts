import { randomBytes } from 'node:crypto'
import type { Document } from 'live/selector'
import { defaultCurrencyId } from 'model/codes'
import { TenantRecord } from 'model/company'
import { clean } from 'model/schema'
import type { Backend } from '../backend'
import {
  ClientCompanies,
  ContactCategories,
  ContactSources,
  Contacts,
  Countries,
  Currencies,
  CustomFieldsOf,
  FailReasons,
  Industries,
  type Kind,
  Languages,
  Manufacturers,
  OwnCompanyCategories,
  OwnContactCategories,
  Pipelines,
  PlanningPipelines,
  ProductCategories,
  Tags,
  Taxes,
  Tenants,
} from '../kinds'
import { hashPassword } from '../secrets'
import { foundClients } from './contacts'
import { customFieldSettings } from './customFields'
import { foundNeighbours } from './neighbours'
import { addPeople, demoTenant, demoTenants, otherTenant } from './people'
import * as reference from './reference'
import * as settings from './settings'

/** Fills an empty back-end. Gives back the password when it had to make one. */
export async function foundDemoCompany(backend: Backend): Promise<string | undefined> {
  const given = backend.settings.demoPassword
  const password = given ?? randomBytes(9).toString('base64url')
  const hash = await hashPassword(password)
  const { store } = backend
  const addTo =
    (tenant: string) =>
    <Doc extends Document>(kind: Kind<Doc>, documents: Doc[]) => {
      const table = store.table(kind, tenant)
      for (const document of documents) store.database.put(table, document)
    }

  store.database.transaction(() => {
    const share = addTo('')
    share(Languages, reference.languages)
    share(Currencies, reference.currencies)
    share(Countries, reference.countries)
    share(Industries, reference.industries)
    share(ContactCategories, reference.contactCategories)
    share(
      Tenants,
      demoTenants(defaultCurrencyId).map(tenant => clean(TenantRecord, tenant)),
    )
    addPeople(backend, hash)

    const add = addTo(demoTenant)
    add(OwnContactCategories, settings.ownContactCategories)
    add(OwnCompanyCategories, settings.ownCompanyCategories)
    add(ContactSources, settings.contactSources)
    add(Tags, settings.tags)
    add(FailReasons, settings.failReasons)
    add(Taxes, settings.taxes)
    add(Manufacturers, settings.manufacturers)
    add(ProductCategories, settings.productCategories)
    add(Pipelines, settings.pipelines)
    add(PlanningPipelines, settings.planningPipelines)
    add(CustomFieldsOf, customFieldSettings)

    const { contacts, companies } = foundClients()
    add(Contacts, contacts)
    add(ClientCompanies, companies)

    const neighbours = foundNeighbours()
    const addNextDoor = addTo(otherTenant)
    addNextDoor(Contacts, neighbours.contacts)
    addNextDoor(ClientCompanies, neighbours.companies)
  })
  return given ? undefined : password
}
