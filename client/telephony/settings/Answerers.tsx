/*
 * Draws a required choice of several people and spreads the field props last, so that the form
 * using it decides value, change and error.
 */
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { people } from 'client/record/fields/choices'
import type { FieldProps } from 'client/record/fields/field'
import { SeveralField } from 'client/ui/SeveralField'
import { observer } from 'mobx-react-lite'

/** Who calls the visitors back. */
export const Answerers = observer(function Answerers(field: FieldProps) {
  // The result is not read here; the choices come from people().
  useSubscription('thisComaniesResponsibleUsers')
  return (
    <SeveralField id="selectAssignee" label={t('contact.responsibleUser')} required choices={people()} {...field} />
  )
})
