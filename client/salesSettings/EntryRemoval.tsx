/*
 * Holds the dialogs that ask before an entry of a list is removed. `removal` turns fixed facts
 * into a plain dialog, while `SourceRemoval` and `MerchantRemoval` also let one choose what takes
 * the entry's place. Each confirmation ends in `save`, whose outcome goes through `isThrough`: it
 * gives `true` when the entry is gone or the call failed with the connection up, and `false` when
 * the connection is lost.
 */
import { connection } from 'client/platform/connection'
import { useSave } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import { MerchantPicker } from 'client/record/fields/MerchantPicker'
import type { PickedRecord } from 'client/record/fields/RecordPicker'
import { DictionarySelect } from 'client/record/fields/selects'
import { ConfirmDialog } from 'client/ui/ConfirmDialog'
import { finishTyping } from 'client/ui/typing'
import { observer } from 'mobx-react-lite'
import type { MethodTaking } from 'model/api'
import { useRef, useState } from 'react'
import styles from './EntryRemoval.module.css'

/**
 * What changes from entry to entry, as opposed to `RemovalFacts`, which are set once for a list.
 */
export interface RemovalProps {
  /** The entry that shall go. Its dialog begins anew each time. */
  id: string
  name: string
  opened: boolean
  onClose(): void
}

interface RemovalFacts {
  dialog: string
  title: TextKey
  question: TextKey
  button: { id?: string; className?: string }
  /**
   * The id is the only argument, so this suits entries that need no replacement.
   */
  method: MethodTaking<[id: string], true>
  done: TextKey
}

/** Asks, and says why where an entry is still in use. */
export const removal = (facts: RemovalFacts) => (props: RemovalProps) => <Removal {...facts} {...props} />

/** A refusal closes the question; only where the back-end is away can it be pressed again. */
const isThrough = (isDone: boolean) => isDone || !connection.isLost

const Removal = observer(function Removal(props: RemovalFacts & RemovalProps) {
  const { dialog, title, question, button, method, done, id, name, opened, onClose } = props
  const { save } = useSave()
  return (
    <ConfirmDialog
      id={dialog}
      opened={opened}
      onClose={onClose}
      title={t(title)}
      confirmId={button.id}
      confirmClass={button.className}
      onConfirm={async () => isThrough(await save(method, [id], { done }))}
    >
      <p className={styles.name}>{name}</p>
      {t(question)}
    </ConfirmDialog>
  )
})

/** Contacts, companies and deals need a source, so another one takes its place. */
export const SourceRemoval = observer(function SourceRemoval({ id, name, opened, onClose }: RemovalProps) {
  const { save } = useSave()
  // '' stands for nothing chosen and matches the prompt given below. The prompt of the list itself
  // has the value 'none', which `remove` would take for a chosen source.
  const [target, setTarget] = useState('')
  const [isMissing, setMissing] = useState(false)

  async function remove() {
    // Set at each attempt, so the message appears when a source is missing and goes once there is
    // one.
    setMissing(!target)
    // Without a target this returns `false` before anything is sent, and the dialog can show the
    // message.
    return !!target && isThrough(await save('removeContactSources', [id, target], { done: 'settings.menbe_silindi' }))
  }
  return (
    <ConfirmDialog
      id="myModalDelete"
      opened={opened}
      onClose={onClose}
      title={t('sources.contact_sources_delete_title')}
      confirmClass="delete_user_group_button"
      onConfirm={remove}
    >
      <p className={styles.name}>{name}</p>
      <DictionarySelect
        of="source"
        id="contactSourceForDelete"
        label={t('transfer_source_delete')}
        description={t('silinen_menbeden_diger_menbeye')}
        withAsterisk
        prompt={{ value: '', label: t('contact.menbeyi_sec') }}
        without={id}
        value={target}
        onChange={chosen => {
          setTarget(chosen)
          // Takes the message away at the choice itself and not only at the next attempt.
          setMissing(false)
        }}
        error={isMissing && t('must_be_select_transfer_source')}
      />
    </ConfirmDialog>
  )
})

/** Expenses go to another merchant, or name none from then on. */
export const MerchantRemoval = observer(function MerchantRemoval({ id, name, opened, onClose }: RemovalProps) {
  const { save } = useSave()
  const [target, setTarget] = useState<PickedRecord | null>(null)
  // `remove` waits for `finishTyping`, and the choice may change meanwhile. Its own `target` would
  // still be the one from the draw in which the button was pressed; the ref, set at each draw,
  // gives the newest.
  const latest = useRef(target)
  latest.current = target
  // Marks the part of the dialog whose typing has to be finished before the merchant is removed.
  const form = useRef<HTMLDivElement>(null)

  async function remove() {
    // Half a name stands for nobody: the expenses would lose their merchant.
    if (!(await finishTyping(form.current!))) return false
    // An empty choice is allowed here, unlike in `SourceRemoval`: the second argument is then
    // `undefined`.
    return isThrough(await save('deleteMerchant', [id, latest.current?.id], { done: 'settings.melumat_silindi' }))
  }
  return (
    <ConfirmDialog
      id="merchantDelete"
      opened={opened}
      onClose={onClose}
      title={t('merchant.delete')}
      confirmClass="delete-expense-category"
      onConfirm={remove}
    >
      <p className={styles.name}>{name}</p>
      <div ref={form}>
        <MerchantPicker
          id="merchantForDelete"
          value={target}
          onChange={setTarget}
          withinId={id}
          description={t('silinen_satanterefden_diger_satanterefde')}
        />
      </div>
    </ConfirmDialog>
  )
})
