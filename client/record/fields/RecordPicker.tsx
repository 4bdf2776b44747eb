import { CloseButton, Combobox, TextInput, type TextInputProps, useCombobox } from '@mantine/core'
import { IconExternalLink } from '@tabler/icons-react'
import { call, useStillRows, useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { Ellipsis } from 'client/ui/Ellipsis'
import { useTyping } from 'client/ui/typing'
import { CallError } from 'live/CallError'
import { observer } from 'mobx-react-lite'
import type { EmailEntry, PhoneEntry } from 'model/contacts/contacts'
import { fold } from 'model/platform/letters'
import { dialledNumbers } from 'model/platform/phones'
import { wordTest } from 'model/platform/words'
import { variantOf } from 'model/products/offerable'
import { useEffect, useRef, useState } from 'react'
import { nameOfPicked, type PickableKind, type PickerFacts, pathOfPicked, pickerKinds } from './pickerKinds'
import styles from './RecordPicker.module.css'
import { withTools } from './withTools'

export interface PickedRecord {
  id: string
  name: string
}

/** What a suggestion tells of its record, whatever its kind. */
export interface Suggestion {
  _id: string
  phones?: PhoneEntry[]
  emails?: EmailEntry[]
  voen?: string
  barcode?: string
  /** Products alone have them. */
  variants?: { name: string; barcode?: string }[]
  /** A contact may work for a company already, and for which, as far as the person may know. */
  connected?: boolean
  company?: string | null
}

/** A line of the suggestions. */
interface Entry extends PickedRecord {
  /** What else is told of it, in small letters. */
  about?: string
}

export interface RecordPickerProps extends Omit<TextInputProps, 'value' | 'onChange' | 'onBlur'> {
  kind: PickableKind
  value: PickedRecord | null
  /** Each choice with what was typed for it, and `null` for each one that was given up. Text alone changes nothing. */
  onChange(value: PickedRecord | null, suggestion?: Suggestion, typed?: string): void
  /** Contacts of this company only; companies with that of this contact first; merchants but this one. */
  withinId?: string
  /** Draws a "+" that opens the form for a new record, and gives it the name that was typed here. */
  onAddNew?(name: string): void
  /** Shows a record as linked: it cannot be picked. */
  isTaken?(suggestion: Suggestion): boolean
  /** What there is to pick of a record, where that is not the record itself: a product may have variants. */
  entriesOf?(suggestion: Suggestion, typed: string): Entry[]
  /** What this field is known by, where the kind's other pickers are known by something else. */
  names?: Partial<PickerFacts>
}

/** A field that refers to another record by its name: what one types only looks for it, what one picks counts. */
export const RecordPicker = observer(function RecordPicker({
  kind,
  value,
  onChange,
  withinId,
  onAddNew,
  isTaken = () => false,
  entriesOf = suggestion => [recordEntry(kind, suggestion)],
  names,
  error,
  ...field
}: RecordPickerProps) {
  const facts = { ...pickerKinds[kind], ...names }
  const input = useRef<HTMLInputElement>(null)
  const list = useCombobox()
  /** While it differs from the name of the picked record. */
  const [typed, setTyped] = useState<string>()
  /** Nothing is called as it stands there: the form cannot be saved until another name is picked, or none. */
  const [isUnknown, setUnknown] = useState(false)
  const isSearching = list.dropdownOpened && !!typed?.trim()

  const asked: [string, string?] = withinId ? [typed ?? '', withinId] : [typed ?? '']
  const found = useSubscription(isSearching && facts.names, ...asked)
  useStillRows(found.keepStill)
  // Until the answer to the last letter is there, the earlier one is narrowed down.
  const isMeant = wordTest(typed ?? '')
  const suggestions: Suggestion[] = found.isChanging
    ? found.docs.filter(suggestion => isMeant(foundBy(kind, suggestion)))
    : found.docs
  const lines = suggestions.flatMap(suggestion =>
    entriesOf(suggestion, typed ?? '').map(entry => ({ suggestion, entry })),
  )

  /** Nothing has this barcode, or this name: the next one takes its place. */
  const retype = () => input.current?.select()
  /** Enter was faster than the answer, as that of a scanner is. */
  const isAwaited = useRef(false)
  const isAnswered = found.ready && !found.isChanging

  // Enter picks the first one that can be picked. Once somebody may have read which that is, or has gone to another with an
  // arrow, it is the same one for as long as he types nothing, whatever comes before it.
  const offered = lines.map(({ entry }) => entry.id).join()
  const marked = useRef({ typed, isRead: false })
  useEffect(() => {
    const stays = marked.current.typed === typed && (marked.current.isRead || list.getSelectedOptionIndex() > 0)
    // Asked anew, as the question for this text has only just gone out.
    marked.current = { typed, isRead: !!offered && found.ready && !found.isChanging }
    if (!offered) return list.resetSelectedOption()
    const options = [...document.querySelectorAll(`#${list.listId} [data-combobox-option]`)]
    const index = options.findIndex(option => option.hasAttribute('data-combobox-selected'))
    // The list says so only after an arrow.
    const element = input.current
    if (stays && index < 0) return list.resetSelectedOption()
    element?.setAttribute('aria-activedescendant', (stays ? list.selectOption(index) : list.selectFirstOption()) ?? '')
    return () => element?.removeAttribute('aria-activedescendant')
  }, [offered, typed, isAnswered])

  useEffect(() => {
    if (!isAnswered || !isAwaited.current) return
    const first = lines.find(({ suggestion }) => !isTaken(suggestion))
    if (first) pick(first.entry.id)
    else retype()
  }, [isAnswered])

  const latest = useRef({ value, typed })
  latest.current = { value, typed }

  /** An edited name keeps the record only if the record is really called so. `false`: it stands for nothing. */
  async function leave(): Promise<boolean> {
    list.closeDropdown()
    const text = typed?.trim()
    if (text === undefined) return true
    const isSameName = !!value && fold(text) === fold(value.name)
    const isName = isSameName || (!!value && !!text && (await isNameOf(value.id, text)))
    if (latest.current.value?.id !== value?.id || latest.current.typed !== typed) return true
    if (!isName && value) onChange(null)
    setUnknown(!isName && !!text)
    if (!isName && text) return false
    setTyped(undefined)
    if (isName && !isSameName) onChange({ id: value.id, name: text })
    return true
  }
  const isNameOf = (id: string, text: string) =>
    call(facts.isNameOf, id, text).catch(failure => {
      if (failure instanceof CallError) return false
      throw failure
    })

  const leaving = useRef<Promise<boolean>>(undefined)
  // The form may have been given the missing record, which was just added.
  useEffect(() => {
    if (value) setTyped(undefined)
  }, [value?.id])
  useTyping(input, () => leaving.current ?? leave())

  function type(text: string) {
    setTyped(text)
    setUnknown(false)
    isAwaited.current = false
    if (text) return list.openDropdown()
    list.closeDropdown()
    if (value) onChange(null)
  }

  function pick(id: string) {
    const line = lines.find(({ entry }) => entry.id === id)
    if (!line) return
    onChange({ id, name: line.entry.name }, line.suggestion, typed)
    setTyped(undefined)
    list.closeDropdown()
  }

  return (
    <Combobox store={list} onOptionSubmit={pick} dropdownPadding={4}>
      <Combobox.Target withExpandedAttribute>
        <TextInput
          id={facts.id}
          name={facts.name}
          label={t(facts.label)}
          placeholder={t(facts.placeholder)}
          spellCheck={false}
          {...field}
          ref={input}
          classNames={{ input: facts.inputClass }}
          data-id={typed === undefined ? value?.id : undefined}
          inputContainer={withTools({
            label: field.label ?? t(facts.label),
            onAddNew: onAddNew && (() => onAddNew(typed?.trim() ?? '')),
          })}
          error={error ?? (isUnknown && typed !== undefined && t('chooseFromList'))}
          value={typed ?? value?.name ?? ''}
          onChange={event => type(event.currentTarget.value)}
          rightSection={
            value &&
            !field.disabled && (
              <CloseButton
                size="sm"
                tabIndex={-1}
                aria-label={`${t('delete')} ${value.name}`}
                onClick={() => {
                  type('')
                  input.current?.focus()
                }}
              />
            )
          }
          onBlur={() => {
            leaving.current = leave().finally(() => {
              leaving.current = undefined
            })
          }}
          onKeyDown={event => {
            // Enter picks; it does not send a form whose name is still being typed.
            if (event.key !== 'Enter' || !typed) return
            event.preventDefault()
            // Of what was found for the letters before, only what somebody went to with an arrow is meant.
            if (isAnswered && lines.length === 0) retype()
            if (isAnswered || list.getSelectedOptionIndex() > 0) return
            list.resetSelectedOption()
            isAwaited.current = true
          }}
        />
      </Combobox.Target>
      <Combobox.Dropdown
        id={facts.listId}
        className={`${styles.layer} ${facts.listClass}`}
        hidden={!isSearching || !found.ready}
      >
        <Combobox.Header className={styles.title}>{t(facts.title)}</Combobox.Header>
        <Combobox.Options className={styles.list} aria-label={t(facts.title)}>
          {lines.map(({ suggestion, entry }) => (
            <SuggestionLine
              key={entry.id}
              entry={entry}
              page={pathOfPicked(kind, suggestion._id)}
              isTaken={isTaken(suggestion)}
              className={facts.itemClass}
            />
          ))}
          {lines.length === 0 && !found.isChanging && (
            <Combobox.Empty className={styles.none} onClick={() => list.closeDropdown()}>
              {t(onAddNew ? facts.noneButAdd : facts.none)}
            </Combobox.Empty>
          )}
        </Combobox.Options>
      </Combobox.Dropdown>
    </Combobox>
  )
})

const foundBy = (kind: PickableKind, suggestion: Suggestion) => {
  const { phones = [], emails = [], voen, barcode, variants = [] } = suggestion
  const own = nameOfPicked(kind, suggestion)
  const numbers = phones.flatMap(({ number }) => dialledNumbers(number))
  const ofVariants = variants.flatMap(({ name, barcode }) => [variantOf(own, name), barcode])
  return [own, ...numbers, ...emails.map(({ value }) => value), voen, barcode, ...ofVariants].join(' ')
}

function recordEntry(kind: PickableKind, suggestion: Suggestion): Entry {
  const { _id, phones, emails } = suggestion
  const about = [phones?.[0]?.number, emails?.[0]?.value].filter(Boolean).join(' · ')
  return { id: _id, name: nameOfPicked(kind, suggestion), about }
}

interface SuggestionLineProps {
  entry: Entry
  page: string | undefined
  isTaken: boolean
  className: string
}

function SuggestionLine({ entry: { id, name, about }, page, isTaken, className }: SuggestionLineProps) {
  return (
    <Combobox.Option
      value={id}
      disabled={isTaken}
      data-id={id}
      data-name={name}
      className={`${styles.line} ${className}`}
    >
      <span className={styles.text}>
        <span className={`name_search_li ${styles.name}`}>
          {name}
          {isTaken && <span className={styles.linked}> ({t('contact.qosulu')})</span>}
        </span>
        {about && <Ellipsis className={`other_search_li ${styles.about}`}>{about}</Ellipsis>}
      </span>
      {page && (
        // For the pointer alone: an option holds nothing else that can be pressed.
        <span
          aria-hidden
          title={t('openInNewTab')}
          className={styles.link}
          onClick={event => {
            event.stopPropagation()
            window.open(page, '_blank', 'noopener')
          }}
        >
          <IconExternalLink />
        </span>
      )}
    </Combobox.Option>
  )
}
