import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { named } from 'client/record/fields/choices'
import type { Choice } from 'client/ui/SelectField'
import { ownFieldKinds } from 'model/integrations/questions'
import type { WebFormField } from 'model/integrations/webForms'

type Type = WebFormField['type']

/** The records that an answer can go to. */
export const types = [
  { value: 'contact', label: 'webFormContact' },
  { value: 'company', label: 'webFormCompany' },
  { value: 'lead', label: 'webFormLead' },
] as const satisfies { value: Type; label: string }[]

const ofCustomer = ['name', 'mobile', 'formEmail', 'note'] as const
const builtIn = { contact: ofCustomer, company: ofCustomer, lead: ['note'] } as const

/** What a question can ask for, by the record that the answer goes to: its usual fields and the company's own. */
export function useContents(): (type: Type) => Choice[] {
  const { docs } = useSubscription('customFieldsForGroup')
  return type => [
    ...builtIn[type].map(value => ({ value, label: t(value) })),
    ...docs.filter(settings => settings.type === ownFieldKinds[type]).flatMap(({ settings }) => settings.map(named)),
  ]
}
