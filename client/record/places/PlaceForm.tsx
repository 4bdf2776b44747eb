/*
 * Lays out the panels of an open place form in two columns and draws the inputs of each. Values
 * and errors come from `form.field`, so nothing typed is kept here. A page goes through
 * `PlaceForm`; a dialog draws the single panels itself and so has no columns.
 */
import { t } from 'client/platform/texts'
import { Form } from 'client/record/add/Form'
import { placedInput, shownFields } from 'client/record/fields/field'
import columns from 'client/ui/columns.module.css'
import { EditableFields } from 'client/ui/EditableFields'
import { FieldGrid } from 'client/ui/FieldGrid'
import { FoldingPanel } from 'client/ui/FoldingPanel'
import { Panel } from 'client/ui/Panel'
import { observer } from 'mobx-react-lite'
import type { PlacePanel } from './placeSpec'
import type { OpenPlaceForm } from './usePlaceForm'

interface PlaceFormProps {
  form: OpenPlaceForm
  canEdit?: boolean
}

/** The fields of a place, in two columns. */
export const PlaceForm = ({ form, canEdit = true }: PlaceFormProps) => {
  const { panels, formId } = form
  // With an odd number the second column gets the extra one: of 5 panels, 2 stand in the first and
  // 3 in the second.
  const half = Math.floor(panels.length / 2)
  return (
    <Form form={form} id={formId}>
      <EditableFields canEdit={canEdit} className={columns.columns}>
        {[panels.slice(0, half), panels.slice(half)].map((column, index) => (
          <div key={index === 0 ? 'first' : 'second'} className={columns.column}>
            {column.map(panel => (
              <PlaceFields key={panel.title} form={form} panel={panel} />
            ))}
          </div>
        ))}
      </EditableFields>
    </Form>
  )
}

interface PlaceFieldsProps {
  form: Pick<OpenPlaceForm, 'field'>
  panel: PlacePanel
  /** Else in a dialog over another form, which is a panel already. */
  isPage?: boolean
}

export const PlaceFields = observer(function PlaceFields({ form, panel, isPage = true }: PlaceFieldsProps) {
  const { title, isFolded } = panel
  // Each field stays paired with its props, as the folded panel below looks at the same values and
  // errors that the inputs get.
  const fields = shownFields(panel.fields, isPage).map(field => ({ field, props: form.field(field) }))
  const grid = <FieldGrid>{fields.map(({ field, props }) => placedInput(field, props))}</FieldGrid>
  // Asked before `isPage`, so a folded panel can be folded in a dialog too. It starts open if a
  // field holds something; "none" is what selects hold for no choice.
  if (isFolded)
    return (
      <FoldingPanel
        title={t(title)}
        startsOpen={fields.some(({ props }) => props.value && props.value !== 'none')}
        isWrong={fields.some(({ props }) => props.error)}
      >
        {grid}
      </FoldingPanel>
    )
  return isPage ? <Panel title={t(title)}>{grid}</Panel> : grid
})
