import { Button, TextInput } from '@mantine/core'
import { showAlert } from 'client/platform/alerts'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { Dialog } from 'client/ui/Dialog'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import { type FormEvent, useId, useState } from 'react'
import type { AddingFacts } from './choices'

interface DictionaryDialogProps {
  adding: AddingFacts
  opened: boolean
  onClose(): void
  /** Told the id of the new entry, so that the form chooses it. */
  onAdded(id: string): void
}

/** Adds a category or a source without leaving the form that needs it. */
export const DictionaryDialog = observer(function DictionaryDialog({
  adding,
  opened,
  onClose,
  onAdded,
}: DictionaryDialogProps) {
  const { id, title, label, method, added } = adding
  const formId = useId()
  const [name, setName] = useState('')
  const [isWrong, setWrong] = useState(false)
  const { busy, save } = useSave()

  function add(event: FormEvent) {
    event.preventDefault()
    setWrong(!name.trim())
    if (!name.trim()) return showAlert('danger', t('settings.bolmeni_duzgun_doldurun'))
    void save(method, [name], {
      done: added,
      after(newId) {
        setName('')
        onAdded(newId)
        onClose()
      },
    })
  }

  return (
    <Dialog
      id={id}
      opened={opened}
      onClose={onClose}
      title={t(title)}
      size="sm"
      foot={
        <>
          <SaveButton type="submit" form={formId} busy={busy}>
            {t('settings.add')}
          </SaveButton>
          <Button variant="default" onClick={onClose}>
            {t('settings.close')}
          </Button>
        </>
      }
    >
      <form id={formId} onSubmit={add} noValidate>
        <TextInput
          name="groupname"
          label={t(label)}
          maxLength={100}
          data-autofocus
          value={name}
          error={isWrong && !name.trim() && t('settings.bolmeni_duzgun_doldurun')}
          onChange={event => setName(event.currentTarget.value)}
        />
      </form>
    </Dialog>
  )
})
