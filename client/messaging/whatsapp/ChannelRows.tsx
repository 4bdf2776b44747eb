/*
 * Edits the list of WhatsApp numbers inside the settings form, one row for each, with the users
 * who belong to it. The rows are owned by the caller: useRows gets them together with onChange,
 * and each line it returns carries its own functions to change or remove that row.
 */
import { ActionIcon, TextInput } from '@mantine/core'
import { IconX } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { people } from 'client/record/fields/choices'
import { AddRowButton } from 'client/ui/AddRowButton'
import { SeveralField } from 'client/ui/SeveralField'
import { useRows } from 'client/ui/useRows'
import { observer } from 'mobx-react-lite'
import { isDouble, type WhatsappAccount } from 'model/messaging/whatsappMethods'
import { newId } from 'model/platform/ids'
import type { ReactNode } from 'react'
import styles from './ChannelRows.module.css'

/**
 * Taken from the account's own type, so that a change to its channels there reaches these rows
 * too.
 */
type Channel = WhatsappAccount['channels'][number]

/**
 * The id is made before anything is saved, because a row needs it at once as its React key and as
 * the start of its field ids. WhatsappSettings also uses this for the first row of an account
 * without channels.
 */
export const newChannel = (): Channel => ({ _id: newId(), from: '', users: [] })

interface ChannelRowsProps {
  rows: Channel[]
  onChange(rows: Channel[]): void
  /** Said of those without a number. */
  error?: ReactNode
}

/** The company's numbers, each with the people who write and read there. */
export const ChannelRows = observer(function ChannelRows({ rows, onChange, error }: ChannelRowsProps) {
  // Typing keeps only digits and dots, so "+994 50 123" becomes "99450123". A double number is
  // reported before the caller's error, which shows only where the number is empty. The button
  // that removes a row is drawn only while there are at least two, so the last one stays.
  const { lines, add, addButton } = useRows(rows, onChange)
  return (
    <fieldset className={styles.rows}>
      <legend>{t('wzChannels')}</legend>
      {lines.map(({ row, isNew, change, remove }) => (
        <div key={row._id} className={styles.row}>
          <TextInput
            id={`${row._id}wzChannel`}
            classNames={{ input: 'wzChannel' }}
            label={t('wzChannelPhone')}
            title={t('internationalNumber')}
            placeholder="994501234567"
            inputMode="tel"
            autoComplete="off"
            autoFocus={isNew}
            required
            value={row.from}
            error={isDouble(rows, row) ? t('whatsapp.double') : !row.from && error}
            onChange={({ currentTarget }) => change({ ...row, from: currentTarget.value.replace(/[^\d.]/g, '') })}
          />
          <SeveralField
            id={`${row._id}selectAssignee`}
            classNames={{ input: 'selectUsers' }}
            label={t('contact.responsibleUser')}
            choices={people()}
            value={row.users}
            onChange={users => change({ ...row, users })}
          />
          {rows.length > 1 && (
            <ActionIcon
              className={`removeChannel ${styles.remove}`}
              aria-label={`${t('delete')}: ${row.from}`}
              title={t('delete')}
              onClick={remove}
            >
              <IconX />
            </ActionIcon>
          )}
        </div>
      ))}
      <AddRowButton ref={addButton} id="addMoreChannel" what={t('wzChannels')} onClick={() => add(newChannel())} />
    </fieldset>
  )
})
