/*
 * Draws the working parts at the head of a card: the name that turns into a rename form, and the
 * buttons that delete, follow and start a deal. The parts take the open card and read name, record
 * and `facts` from it, so one set of components serves several kinds of record. Renaming and
 * following send the methods they are given through `useSave`, while deleting is left to the
 * caller's `onDelete`. No part writes a result back into the card: what is shown changes when the
 * card does.
 */
import { ActionIcon, Button, TextInput } from '@mantine/core'
import { IconCheck, IconEye, IconEyeOff, IconPlus, IconX } from '@tabler/icons-react'
import { maySend } from 'client/platform/alerts'
import { login } from 'client/platform/login'
import { can } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { type TextKey, t } from 'client/platform/texts'
import { NameHint } from 'client/record/fields/DuplicateHint'
import { DeleteButton } from 'client/ui/DeleteButton'
import { leavesByEscape } from 'client/ui/escape'
import { BusyIcon, SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import type { MethodTaking } from 'model/api'
import { type CustomerKind, recordKinds } from 'model/record/recordKinds'
import { type FormEvent, useRef, useState } from 'react'
import { Link } from 'react-router'
import styles from './CardHeader.module.css'
import type { DealCustomers, OpenCard } from './cardSpec'
import { EditableName } from './EditableName'
import { useOpenEditor } from './openEditors'

interface CardNameProps {
  card: OpenCard
  /** Whose names are looked through for one like the new one. */
  kind: CustomerKind
  method: MethodTaking<[id: string, name: string]>
  /** Says that there must be a name. */
  emptyName: TextKey
}

/** The name of the record; who may edit the record renames it in place. */
export const CardName = observer(function CardName(props: CardNameProps) {
  const { card, kind } = props
  return (
    <EditableName
      name={card.name}
      canEdit={can(recordKinds[kind].module, 'edit')}
      form={close => <RenameForm {...props} onClose={close} />}
    />
  )
})

const RenameForm = observer(function RenameForm(props: CardNameProps & { onClose(): void }) {
  const { card, kind, method, emptyName, onClose } = props
  const { record, name } = card
  // The name as it stood when the form opened. `useState` without its setter holds it, so a rename
  // by somebody else in the meantime changes `name` but not what the typing is compared with.
  const [before] = useState(name)
  const [typed, setTyped] = useState(name)
  // Set by the first failed attempt and not taken back. The field is marked only while it is also
  // blank, so the mark goes with the first letter and returns if the field is emptied again.
  const [isWrong, setWrong] = useState(false)
  const field = useRef<HTMLInputElement>(null)
  const { busy, save } = useSave()
  // Handed on as a question and not as a value, both to `useOpenEditor` and to the handler for
  // Escape. Typing something and then restoring the old text counts as nothing typed.
  const isTyped = () => typed !== before
  useOpenEditor(isTyped)

  async function rename(event: FormEvent) {
    event.preventDefault()
    // A name of spaces alone trims to nothing and is refused. Nothing is sent then, and the focus
    // goes back to the field.
    if (!maySend(typed.trim() !== '', t(emptyName))) {
      setWrong(true)
      return field.current?.focus()
    }
    // Closes only after a save that succeeded; otherwise the form stays open with what was typed.
    if (await save(method, [record._id, typed], { done: 'contact.melumat_redakte' })) onClose()
  }

  // `noValidate` leaves the check to `rename`. The hint gets an empty text as long as the name is
  // the old one, so opening the form does not look up the record's present name as if it were new.
  return (
    <form className={styles.rename} noValidate onSubmit={rename} onKeyDown={leavesByEscape(isTyped, onClose)}>
      <div className={styles.field}>
        <NameHint kind={kind} typed={typed === before ? '' : typed} exceptId={record._id}>
          <TextInput
            ref={field}
            id="contact_name_edit"
            data-id={record._id}
            aria-label={t('edit')}
            autoComplete="off"
            spellCheck={false}
            autoFocus
            value={typed}
            error={isWrong && !typed.trim()}
            onChange={event => setTyped(event.currentTarget.value)}
          />
        </NameHint>
      </div>
      <BusyIcon
        type="submit"
        variant="filled"
        color="accent"
        size="var(--control-medium)"
        className="editable-submit"
        aria-label={t('accounts.save')}
        busy={busy}
      >
        <IconCheck />
      </BusyIcon>
      <ActionIcon
        size="var(--control-medium)"
        className="editable-cancel"
        aria-label={t('cancel')}
        disabled={busy}
        onClick={onClose}
      >
        <IconX />
      </ActionIcon>
    </form>
  )
})

interface CardActionsProps {
  card: OpenCard
  /**
   * Travels as router state to the page that adds a deal. Without it there is no button for a new
   * deal.
   */
  customers: DealCustomers | undefined
  /** `false` when the record is still there. */
  onDelete(): Promise<boolean>
}

/**
 * Deleting needs the right to delete in the module of the record's kind, and a new deal the right
 * to add deals; the follow button asks for no right here. `Remains` is drawn in the question only
 * for kinds that bring one, and takes a list of ids, so a single card passes a list of one.
 */
export const CardActions = observer(function CardActions({ card, customers, onDelete }: CardActionsProps) {
  const { facts } = card
  return (
    <>
      {can(recordKinds[facts.kind].module, 'delete') && (
        <DeleteButton
          className={styles.delete}
          text={t('contact.delete')}
          id={facts.ids.deleteDialog}
          confirmClass={facts.ids.confirmDelete}
          title={t(facts.texts.deleteTitle)}
          name={card.name}
          onConfirm={onDelete}
        >
          {t(facts.texts.deleteQuestion)}
          {facts.Remains && <facts.Remains ids={[card.record._id]} />}
        </DeleteButton>
      )}
      <FollowButton card={card} />
      {customers && can('deals', 'add') && (
        <Button
          component={Link}
          to={recordKinds.deal.addPath}
          state={customers}
          className="this_add_new_lead"
          leftSection={<IconPlus />}
          data-fills="first"
        >
          {t('contact.newLead')}
        </Button>
      )}
    </>
  )
})

/**
 * Keeps no state of its own about following. Text, icon, class and method all come from one look
 * at `record.followers`, so they turn together once the record changes. A record without that list
 * counts as not followed.
 */
const FollowButton = observer(function FollowButton({ card: { facts, record } }: { card: OpenCard }) {
  const { busy, save } = useSave()
  const follows = record.followers?.includes(login.userId ?? '')
  const text = t(follows ? 'company.unfollow' : 'contact.follow')
  const Icon = follows ? IconEyeOff : IconEye
  return (
    <SaveButton
      variant="default"
      className={follows ? 'unFollowThis' : 'followThis'}
      busy={busy}
      leftSection={<Icon />}
      title={text}
      onClick={() => save(follows ? facts.methods.unfollow : facts.methods.follow, [record._id])}
    >
      {text}
    </SaveButton>
  )
})
