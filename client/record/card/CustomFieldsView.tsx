import { Property } from 'client/ui/Properties'
import type { CustomFieldDefinition, CustomFieldValues } from 'model/record/customFields'
import { customFieldLines } from 'model/record/customFieldValues'

interface CustomFieldsViewProps {
  definitions: readonly CustomFieldDefinition[]
  values: CustomFieldValues | undefined
}

/** The company's own fields of one record, for the list of its properties; empty ones have no line. */
export const CustomFieldsView = ({ definitions, values }: CustomFieldsViewProps) =>
  customFieldLines(definitions, values).map(({ field, text }) => (
    <Property key={field._id} label={field.name} isLong={field.type === 'textarea'}>
      {text}
    </Property>
  ))
