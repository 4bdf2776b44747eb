/*
 * Builds the dialogs that delete an entry, all of them on `DeletingDialog`. `removal` makes one
 * from fixed facts, for lists where the id is all the method needs. The other two also ask which
 * entry takes over, check that choice in `isReady`, and send it as the second argument after the
 * id of the entry that goes.
 */
import { type TextKey, t } from 'client/platform/texts'
import { MerchantPicker } from 'client/record/fields/MerchantPicker'
import type { PickedRecord } from 'client/record/fields/RecordPicker'
import { DictionarySelect } from 'client/record/fields/selects'
import { finishTyping } from 'client/ui/typing'
import { observer } from 'mobx-react-lite'
import type { MethodTaking } from 'model/api'
import { useRef, useState } from 'react'
import { DeletingDialog } from './DeletingDialog'

export interface RemovalProps {
  /** The entry that shall go. Its dialog begins anew each time. */
  id: string
  /**
   * Reaches `DeletingDialog` untouched, through the spread props.
   */
  name: string
  opened: boolean
  onClose(): void
}

/**
 * What is the same for each entry of a list; `RemovalProps` holds what changes with each opening.
 */
interface RemovalFacts {
  dialog: string
  title: TextKey
  question: TextKey
  button: { id?: string; className?: string }
  method: MethodTaking<[id: string], true>
  done: TextKey
}

/** Asks, and says why where an entry is still in use. */
export const removal = (facts: RemovalFacts) => (props: RemovalProps) => <Removal {...facts} {...props} />

/**
 * `id` is taken out of the props because the dialog's own `id` is the one of its element, from
 * `dialog`; the entry's id goes into the call alone.
 */
const Removal = ({ dialog, title, question, button, method, done, id, ...props }: RemovalFacts & RemovalProps) => (
  <DeletingDialog
    {...props}
    id={dialog}
    title={t(title)}
    question={t(question)}
    confirmId={button.id}
    confirmClass={button.className}
    remove={save => save(method, [id], { done })}
  />
)

/** Contacts, companies and deals need a source, so another one takes its place. */
export const SourceRemoval = observer(function SourceRemoval({ id, ...props }: RemovalProps) {
  // An empty string means that nothing is chosen yet, and is also the value of the prompt.
  const [target, setTarget] = useState('')
  const [isMissing, setMissing] = useState(false)
  return (
    <DeletingDialog
      {...props}
      id="myModalDelete"
      title={t('sources.contact_sources_delete_title')}
      confirmClass="delete_user_group_button"
      isReady={() => {
        // Sets the flag both ways, so a second try with a source chosen clears the error as well.
        setMissing(!target)
        return !!target
      }}
      remove={save => save('removeContactSources', [id, target], { done: 'settings.menbe_silindi' })}
    >
      <DictionarySelect
        of="source"
        id="contactSourceForDelete"
        label={t('transfer_source_delete')}
        description={t('silinen_menbeden_diger_menbeye')}
        required
        prompt={{ value: '', label: t('contact.menbeyi_sec') }}
        without={id}
        value={target}
        onChange={chosen => {
          setTarget(chosen)
          // The error goes as soon as somebody chooses, without waiting for the next try.
          setMissing(false)
        }}
        error={isMissing && t('must_be_select_transfer_source')}
      />
    </DeletingDialog>
  )
})

/** Expenses go to another merchant, or name none from then on. */
export const MerchantRemoval = observer(function MerchantRemoval({ id, ...props }: RemovalProps) {
  // Null is allowed here: the method then gets undefined in place of a second id.
  const [target, setTarget] = useState<PickedRecord | null>(null)
  // Finishing the typed name may change the target after `remove` was made in an earlier drawing.
  // The ref lets `remove` read the target of the latest drawing, not the one it closed over.
  const latest = useRef(target)
  latest.current = target
  // Marks off the part of the dialog in which `finishTyping` has to finish a name.
  const form = useRef<HTMLDivElement>(null)
  return (
    <DeletingDialog
      {...props}
      id="merchantDelete"
      title={t('merchant.delete')}
      confirmClass="delete-expense-category"
      // Half a name stands for nobody: the expenses would lose their merchant.
      isReady={() => finishTyping(form.current!)}
      remove={save => save('deleteMerchant', [id, latest.current?.id], { done: 'settings.melumat_silindi' })}
    >
      <div ref={form}>
        <MerchantPicker
          id="merchantForDelete"
          value={target}
          onChange={setTarget}
          withinId={id}
          description={t('silinen_satanterefden_diger_satanterefde')}
        />
      </div>
    </DeletingDialog>
  )
})
