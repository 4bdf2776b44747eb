/*
 * Sends one SMS to many records of a list, in a dialog. Two things decide who receives it: the ids
 * ticked in the list, and a switch that takes the list's search instead. `useFound` keeps that
 * switch and the chosen range and sets them afresh at each opening; `useSmsForm` gets both sources
 * and gives back the form, the cost and the sending. After sending, the ticks are cleared and the
 * dialog closes.
 */
import { Button, Switch } from '@mantine/core'
import { whyNobody } from 'client/messaging/listDialog'
import { NobodyReached } from 'client/messaging/Receivers'
import { Tenants } from 'client/platform/collections'
import { type TextKey, t } from 'client/platform/texts'
import { Form } from 'client/record/add/Form'
import type { ListSearch } from 'client/record/list/listSearch'
import type { OpenList } from 'client/record/list/listSpec'
import { useTicked } from 'client/record/list/selection'
import { Dialog } from 'client/ui/Dialog'
import { SelectField } from 'client/ui/SelectField'
import { hasDraft } from 'client/ui/useDraft'
import { observer } from 'mobx-react-lite'
import { SMSSettingsExist } from 'model/accounts/userHelpers'
import { smsRanges } from 'model/messaging/sms'
import { mergeCodes, type ReceiverType } from 'model/platform/mergeCodes'
import { type OwnerKind, recordKinds } from 'model/record/recordKinds'
import { useState } from 'react'
import styles from './SmsDialog.module.css'
import { Cost, NumbersField, SendButton, TemplateField, TextField } from './SmsFields'
import { NotSetUp } from './SmsForm'
import { useSmsForm } from './useSmsForm'

interface SmsDialogProps {
  list: OpenList
  opened: boolean
  onClose(): void
}

/**
 * The label of the range field for each kind; as a `Record`, it fails to compile when a new kind
 * has no label.
 */
const names: Record<OwnerKind, TextKey> = {
  contact: 'contactDataSize',
  company: 'companyDataSize',
  deal: '_leads',
  project: '_projects',
}

/**
 * Whether it is for all that the search finds, and for which part of them. Each opening decides anew: never over ticked
 * records, though they may have left the list, nor with a text that waits and was for others.
 */
function useFound(search: ListSearch, opened: boolean) {
  const [last, setLast] = useState({ opened: false, isToAll: false, range: '1' })
  // Merges into the state of this render, so of two calls within one render the second would undo
  // the first.
  const choose = (chosen: Partial<typeof last>) => setLast({ ...last, ...chosen })
  // The state is set while rendering, which React allows for a component's own state: it renders
  // again at once, before the children see the old choice. `choose` stores `opened` in both
  // branches, so the condition is false the next time and the loop ends.
  if (last.opened !== opened) {
    // A draft holds this back unless the switch was on last time. With nothing ticked and no
    // draft, the dialog opens for all; with nothing ticked, a draft and the switch off before, it
    // does not.
    const isForAll = last.isToAll || !hasDraft(`sms ${search.kind}`)
    // One ticked record is enough to turn the switch off. Closing changes `opened` alone, because
    // the next opening still has to read the last `isToAll`.
    choose(opened ? { opened, isToAll: search.selection.size === 0 && isForAll, range: '1' } : { opened })
  }
  return [last, choose] as const
}

/** Writes to the ticked records of a list, or to all that its search finds. */
export const SmsDialog = observer(function SmsDialog({ list, opened, onClose }: SmsDialogProps) {
  const { search, total } = list
  const kind = search.kind as OwnerKind
  const ids = useTicked(list, opened)
  const [{ isToAll, range }, choose] = useFound(search, opened)

  // `found` is given only while the dialog is open and the switch is on; otherwise it is undefined
  // and the ids stand alone. The range is a string for the select field and becomes a number here.
  const sms = useSmsForm({
    kind,
    ids,
    found: isToAll && opened ? { kind, search: search.criteria, range: Number(range) } : undefined,
    onSent() {
      search.untick()
      onClose()
    },
  })
  const { form, cost } = sms
  const isSetUp = SMSSettingsExist(Tenants.findOne())
  // The merge codes depend on the kind of record, through its `filterType`.
  const codes = mergeCodes[recordKinds[kind].filterType as ReceiverType]
  // Without an account the dialog keeps just its close button and the notice. The ranges are
  // numbered from 1 by their place, so the third label has the value '3', and '1' in `useFound`
  // means the first.
  return (
    <Dialog
      id="sendSmsModal"
      size="lg"
      title={t('sendSms')}
      opened={opened}
      onClose={onClose}
      // Closed in any other way, it keeps what was written.
      cross={{ id: 'smsModalClose', onClick: sms.reset }}
      foot={
        <>
          {isSetUp && <SendButton sms={sms} />}
          <Button
            id="smsModalImtina"
            variant="default"
            onClick={() => {
              // Reset comes with this button as with the cross, so the written text is dropped
              // before the dialog closes.
              sms.reset()
              onClose()
            }}
          >
            {t('settings.close')}
          </Button>
          {isSetUp && (
            <div className={styles.cost}>
              <Cost sms={sms} />
            </div>
          )}
        </>
      }
    >
      {!isSetUp && <NotSetUp />}
      {isSetUp && !isToAll && sms.isNobody && <NobodyReached>{whyNobody(kind, 'phones')}</NobodyReached>}
      {isSetUp && (
        <Form form={form} id="smsSendForm" className={styles.form}>
          <TemplateField sms={sms} />
          <Switch
            id="contactSendAll"
            label={t('sendToAll')}
            checked={isToAll}
            onChange={event => choose({ isToAll: event.currentTarget.checked })}
          />
          {isToAll ? (
            <div className={styles.found}>
              <SelectField
                id="sendSize"
                label={t(names[kind])}
                value={range}
                onChange={range => choose({ range })}
                choices={smsRanges(total).map((label, index) => ({ value: String(index + 1), label }))}
              />
              <p role="status">{cost && t('sms.cost', { people: cost.people, count: cost.count })}</p>
            </div>
          ) : (
            <NumbersField sms={sms} />
          )}
          <TextField sms={sms} codes={codes} />
        </Form>
      )}
    </Dialog>
  )
})
