/*
 * Lets somebody upload, replace or delete the company's logo inside the settings form. A stored
 * upload hands its id to the form through `onChange`. Once the form is saved and the tenant's
 * `profile.logo` equals that id, the upload is marked as taken. Deleting the saved logo goes
 * another way: it is asked about first and then done at once, without the form.
 */
import { Input } from '@mantine/core'
import { Tenants } from 'client/platform/collections'
import { call } from 'client/platform/connection'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import type { FieldProps } from 'client/record/fields/field'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { PictureField } from 'client/ui/PictureField'
import { useUploads } from 'client/ui/useUploads'
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'

/** An uploaded logo shows at once, and becomes the company's when its form is saved. */
export const LogoField = observer(function LogoField({ error, onChange }: FieldProps) {
  const { name = '', profile } = Tenants.findOne() ?? {}
  const logo = profile?.logo
  const [isAsking, setAsking] = useState(false)
  const { save } = useSave()
  const uploads = useUploads({
    collection: 'profile_images',
    single: true,
    onStored: ({ _id }) => onChange(_id),
    // The form lets go of the id first, then the temporary pictures are removed. A failed removal
    // is ignored, so it doesn't disturb whoever is typing.
    forget(files) {
      onChange(undefined)
      for (const { _id } of files) void call('removeTemporaryProfileImg', _id).catch(() => undefined)
    },
  })
  const isSaved = uploads.files.some(({ _id }) => _id === logo)
  // Runs when `isSaved` changes, not at each render, so `taken` is called once per saved logo.
  useEffect(() => {
    if (isSaved) uploads.taken()
  }, [isSaved])
  const refused = uploads.rows.find(({ state }) => state === 'refused')

  return (
    <Input.Wrapper label={t('companyLogo')} labelElement="div" error={error || refused?.reason}>
      <PictureField
        uploads={uploads}
        isWhole
        stored={logo ? { _id: logo, collection: 'profile_images', name } : undefined}
        onRemove={async () => setAsking(true)}
        ids={{ field: 'companyLogo', deleteStored: 'deleteCompanyLogo' }}
      />
      <ConfirmDialog
        opened={isAsking}
        onClose={() => setAsking(false)}
        title={t('companyLogoDelete')}
        onConfirm={() => save('deleteCompanyLogo', [], { done: 'deletedSuccessfully' })}
      />
    </Input.Wrapper>
  )
})
