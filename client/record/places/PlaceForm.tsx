import { Textarea, TextInput } from '@mantine/core'
import { t } from 'client/platform/texts'
import { LongForm } from 'client/record/add/LongForm'
import columns from 'client/ui/columns.module.css'
import { EditableFields } from 'client/ui/EditableFields'
import { FieldGrid } from 'client/ui/FieldGrid'
import { Panel } from 'client/ui/Panel'
import { observer } from 'mobx-react-lite'
import { Fragment } from 'react'

import type { PlacePanel } from './placeSpec'
import type { OpenPlaceForm } from './usePlaceForm'

interface PlaceFormProps {
  form: OpenPlaceForm
  canEdit?: boolean
}

/** The fields of a place, in two columns. */
export const PlaceForm = ({ form, canEdit = true }: PlaceFormProps) => {
  const { panels } = form.spec
  const half = Math.ceil(panels.length / 2)
  return (
    <LongForm form={form}>
      <EditableFields canEdit={canEdit} className={columns.columns}>
        {[panels.slice(0, half), panels.slice(half)].map((column, place) => (
          <div key={place === 0 ? 'first' : 'second'} className={columns.column}>
            {column.map(panel => (
              <Panel key={panel.title} title={t(panel.title)}>
                <FieldGrid isSingle>
                  <PlaceFields form={form} panel={panel} />
                </FieldGrid>
              </Panel>
            ))}
          </div>
        ))}
      </EditableFields>
    </LongForm>
  )
}

/** The same for a dialog over another form: `isPage` is false there. */
export const PlaceFields = observer(function PlaceFields({
  form,
  panel,
  isPage = true,
}: {
  form: Pick<OpenPlaceForm, 'field'>
  panel: PlacePanel
  isPage?: boolean
}) {
  return panel.fields
    .filter(({ isPageOnly }) => isPage || !isPageOnly)
    .map(field => {
      const { path, id, label, isRequired, isLong, input } = field
      const props = form.field(field)
      if (input) return <Fragment key={path}>{input({ id, ...props })}</Fragment>
      const Input = isLong ? Textarea : TextInput
      return (
        <Input
          key={path}
          id={id}
          label={t(label)}
          required={isRequired}
          autoComplete="off"
          data-autofocus={isRequired}
          {...(isLong && { rows: 2, resize: 'vertical' })}
          {...props}
          value={String(props.value)}
        />
      )
    })
})
