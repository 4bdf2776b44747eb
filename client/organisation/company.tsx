/*
 * Describes the form of the company's own settings: its name, type, currency, logo and bank
 * details. It can only be edited, so there is no method for adding or removing. On saving, the
 * nested record is taken apart into the three arguments of `companyEdit`.
 */
import { DictionarySelect } from 'client/record/fields/selects'
import { bankFields } from 'client/record/places/panels'
import type { PlaceFormSpec } from 'client/record/places/placeSpec'
import { TenantRecord } from 'model/accounts/tenant'
import { LogoField } from './LogoField'

/**
 * Just the parts of the tenant that this form edits.
 */
const CompanyRecord = TenantRecord.pick({ name: true, currency: true, profile: true, bankRequisite: true })

/** The form of the company that works with this system. */
export const companySpec: PlaceFormSpec<typeof CompanyRecord, never, 'companyEdit'> = {
  schema: CompanyRecord,
  panels: [
    {
      title: 'product.esas_melumat',
      fields: [
        { path: 'name', id: 'companyname', label: 'profile.CompanyName', isRequired: true, isWide: true },
        {
          path: 'profile.type',
          id: 'companytype',
          label: 'profile.companyType',
          input: field => <DictionarySelect of="industry" {...field} />,
        },
        {
          path: 'currency',
          id: 'currency',
          label: 'product.currency',
          // `prompt` stands after the spread to override one that comes with `field`.
          input: field => <DictionarySelect of="currency" {...field} prompt={undefined} />,
        },
        {
          path: 'profile.logo',
          label: 'companyLogo',
          isWide: true,
          input: field => <LogoField {...field} />,
        },
      ],
    },
    {
      title: 'bankProperties',
      // Offers name this tax number as the company's own.
      fields: bankFields(['bankname', 'bankvoen', 'bankcode', 'hhAcount', 'mAccount', 'swift']).map(field =>
        field.id === 'bankvoen' ? { ...field, label: 'sms.company_voen' } : field,
      ),
    },
  ],
  edit: {
    method: 'companyEdit',
    // The id isn't sent on. Missing bank details become an empty object and a missing logo becomes
    // `null`, so both arguments keep their places.
    args: (_id, { name, currency, profile, bankRequisite = {} }) => [
      { companyname: name, companytype: profile?.type, currency },
      bankRequisite,
      profile?.logo ?? null,
    ],
  },
}
