/*
 * Finds out which number a new chat goes to. The hook useReceiver holds the state and works out
 * one phone from it, whether typed or taken from a picked contact or company, and NewChat draws
 * the fields for it. The hook is called by OpenChat, not by NewChat, because the bar that sends
 * needs the phone as well.
 */
import { Input, TextInput } from '@mantine/core'
import { useSubscription } from 'client/platform/connection'
import { can, isHidden } from 'client/platform/rights'
import { type TextKey, t } from 'client/platform/texts'
import { type PickedRecord, RecordPicker } from 'client/record/fields/RecordPicker'
import { Segments } from 'client/ui/Segments'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { type CustomerKind, recordKinds } from 'model/record/recordKinds'
import { useState } from 'react'
import styles from './NewChat.module.css'

type Source = 'number' | CustomerKind

const sources: Record<Source, TextKey> = { number: 'number', contact: 'menu.contact', company: 'menu.company' }

/** Whom a new chat is with: a number that somebody types, or one of a customer's. */
export function useReceiver() {
  const [source, setSource] = useState<Source>('number')
  const [typed, setTyped] = useState('')
  const [picked, setPicked] = useState<PickedRecord | null>(null)
  const [chosen, setChosen] = useState<string>()
  // The subscription below is called in every render and needs a kind even while a number is
  // typed. 'contact' only fills that place: picked is null then, so false is passed instead of a
  // name.
  const kind = source === 'number' ? 'contact' : source
  const reach = useSubscription(picked ? 'reach' : false, kind, [picked?.id ?? ''])
  const numbers = reach.docs[0]?.phones ?? []
  // The phone is worked out anew in each render. A chosen number counts only while the picked
  // record has it, otherwise the first one does. If B was chosen from A and B, and the next record
  // has only C, the phone is C, so the old choice need not be cleared.
  return {
    source,
    typed,
    setTyped,
    picked,
    numbers,
    hasNone: !!picked && reach.ready && numbers.length === 0,
    setChosen,
    phone: source === 'number' ? typed : (numbers.find(number => number === chosen) ?? numbers[0] ?? ''),
    // The pick is cleared so that a contact does not stay behind as the value of the picker for
    // companies. The typed number is kept and is there again on the way back.
    setSource(next: Source) {
      setSource(next)
      setPicked(null)
    },
    setPicked,
  }
}

export const NewChat = observer(function NewChat({ receiver }: { receiver: ReturnType<typeof useReceiver> }) {
  const { source, typed, picked, numbers, phone } = receiver
  // Typing a number is open to everybody here. A contact or company is offered only to those who
  // may see its module and its phones, since without the phones there would be nothing to choose.
  const offered = (Object.keys(sources) as Source[]).filter(
    each =>
      each === 'number' || (can(recordKinds[each].module, 'show') && !isHidden(recordKinds[each].module, 'phones')),
  )
  return (
    <header className={styles.receiver}>
      <Input.Wrapper className={styles.source} label={t('chooseFieldWebType')} labelElement="div">
        <Segments
          label={t('chooseFieldWebType')}
          value={source}
          onChange={receiver.setSource}
          options={offered.map(value => ({
            value,
            label: t(sources[value]),
            className: 'numberSource',
            'data-value': value,
          }))}
        />
      </Input.Wrapper>
      {source === 'number' ? (
        <TextInput
          id="phoneNumber"
          name="phoneNumber"
          className={styles.field}
          label={t('number')}
          placeholder="994501234567"
          title={t('internationalNumber')}
          inputMode="numeric"
          autoComplete="off"
          value={typed}
          onChange={({ currentTarget }) => receiver.setTyped(currentTarget.value.replace(/\D/g, ''))}
        />
      ) : (
        <RecordPicker
          key={source}
          kind={source}
          className={styles.field}
          value={picked}
          onChange={receiver.setPicked}
          description={receiver.hasNone && t('whatsapp.noPhone')}
        />
      )}
      {picked && numbers.length > 0 && (
        <SelectField
          id="phoneNumber"
          className={styles.field}
          label={t('number')}
          value={phone}
          onChange={receiver.setChosen}
          choices={numbers.map(number => ({ value: number, label: number }))}
        />
      )}
    </header>
  )
})
