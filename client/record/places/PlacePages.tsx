/*
 * Joins a place's spec with the form hook to make the page and the dialog for a new place and the
 * card of an existing one. The spec brings the texts, methods, rights and addresses, so one set of
 * components serves each kind of place. For a card, `PlacePage` first waits for the subscription
 * and holds the removal; only then does `PlaceCard` open the form on the loaded place.
 */
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { AddPage } from 'client/record/add/AddPage'
import { FormDialog } from 'client/record/add/FormDialog'
import { useRemoval } from 'client/record/card/useRemoval'
import type { AddingProps } from 'client/record/entries/addingTo'
import { AppNotFound } from 'client/ui/AppNotFound'
import { DeleteButton } from 'client/ui/DeleteButton'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Loading } from 'client/ui/Loading'
import { Page } from 'client/ui/Page'
import { SaveButton } from 'client/ui/SaveButton'
import type { Document } from 'live/selector'
import { observer } from 'mobx-react-lite'
import type { Methods } from 'model/api'
import { useParams } from 'react-router'
import type { z } from 'zod'
import { PlaceFields, PlaceForm } from './PlaceForm'
import { mayDo, type PlaceSpec } from './placeSpec'
import { usePlaceForm } from './usePlaceForm'

/**
 * Taken as a whole when a spec has no `classes`; the two are not merged.
 */
const usualClasses = { add: 'addData', edit: 'editData', remove: 'delData' }

/** A page for a new place. */
export const AddPlace = observer(function AddPlace<
  Schema extends z.ZodObject,
  Add extends keyof Methods,
  Edit extends keyof Methods,
>({ spec }: { spec: PlaceSpec<Schema, Add, Edit> }) {
  const form = usePlaceForm(spec, {
    // Runs after a save, when `form` has long been assigned. If the person stays to add another,
    // the focus returns to the first field; else the new place's page opens.
    onSaved(id, _name, staysOpen) {
      if (staysOpen) form.focusFirst()
      else go(spec.path + id)
    },
  })
  return (
    <AddPage
      title={t(spec.title)}
      module={spec.module}
      form={form}
      buttonClass={(spec.classes ?? usualClasses).add}
      onAdd={form.submit}
    >
      <PlaceForm form={form} />
    </AddPage>
  )
})

/** The same over another form, which chooses the new place then. */
export const AddPlaceDialog = observer(function AddPlaceDialog<
  Schema extends z.ZodObject,
  Add extends keyof Methods,
  Edit extends keyof Methods,
>({ spec, id, onAdded, ...dialog }: AddingProps & { spec: PlaceSpec<Schema, Add, Edit>; id: string }) {
  const form = usePlaceForm(spec, {
    // The outer form gets the id and name before the dialog closes.
    onSaved(id, name) {
      onAdded(id, name)
      dialog.onClose()
    },
  })
  return (
    <FormDialog id={id} form={form} title={t(spec.title)} save={t('users.add')} {...dialog}>
      {form.panels.map(panel => (
        <PlaceFields key={panel.title} form={form} panel={panel} isPage={false} />
      ))}
    </FormDialog>
  )
})

interface PlacePageProps<Schema extends z.ZodObject, Add extends keyof Methods, Edit extends keyof Methods> {
  spec: PlaceSpec<Schema, Add, Edit>
}

/** The card of the place that the address names. */
export const PlacePage = observer(function PlacePage<
  Schema extends z.ZodObject,
  Add extends keyof Methods,
  Edit extends keyof Methods,
>({ spec }: PlacePageProps<Schema, Add, Edit>) {
  const { id = '' } = useParams()
  const { ready, docs } = spec.usePlace(id)
  // Stands above the early returns, as hooks must run in the same order on each drawing, and so
  // that it outlives the card when the place disappears.
  const removal = useRemoval({
    method: spec.removeMethod,
    args: [id],
    done: 'deletedSuccessfully',
    listPath: spec.listPath,
  })
  const [place] = docs
  // A place that is gone because it was just removed here shows as loading until the page is left,
  // not as not found.
  if (!ready || (!place && removal.isLeaving)) return <Loading />
  if (!place) return <AppNotFound />
  // The key makes a new card when the address names another place, so nothing typed for the former
  // is carried over to it.
  return <PlaceCard key={id} spec={spec} place={place} removal={removal} />
})

interface PlaceCardProps<Schema extends z.ZodObject, Add extends keyof Methods, Edit extends keyof Methods>
  extends PlacePageProps<Schema, Add, Edit> {
  place: z.output<Schema> & Document
  removal: ReturnType<typeof useRemoval>
}

/**
 * Kept apart from `PlacePage` because `usePlaceForm` without a place means a new one: the form may
 * start only once the place is there. When the page is being left after a removal, the guard no
 * longer counts the form as typed in.
 */
const PlaceCard = observer(function PlaceCard<
  Schema extends z.ZodObject,
  Add extends keyof Methods,
  Edit extends keyof Methods,
>({ spec, place, removal: { isLeaving, remove } }: PlaceCardProps<Schema, Add, Edit>) {
  const { beforeRemoval, classes = usualClasses } = spec
  const form = usePlaceForm(spec, { place })
  // Deleting needs this right as well as its own; without it the save button is gone too.
  const canEdit = mayDo(spec.module, 'edit')
  const name = String(place[spec.nameField ?? 'name'])

  return (
    <Page
      title={name}
      tools={
        canEdit &&
        mayDo(spec.module, 'delete') && (
          <DeleteButton
            text={t('delete')}
            className={classes.remove}
            id="deleteModal"
            confirmId="deleteButton"
            title={t(spec.removalTitle)}
            name={name}
            onConfirm={remove}
          >
            {t('delete_title_content')}
            {beforeRemoval?.(place._id)}
          </DeleteButton>
        )
      }
      foot={
        canEdit && (
          <SaveButton className={classes.edit} busy={form.busy} onClick={() => form.submit(true)}>
            {t('accounts.save')}
          </SaveButton>
        )
      }
    >
      <LeaveGuard isTyped={() => !isLeaving && form.isTyped()} />
      <PlaceForm form={form} canEdit={canEdit} />
    </Page>
  )
})
