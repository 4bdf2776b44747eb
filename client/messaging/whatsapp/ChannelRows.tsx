import { ActionIcon, TextInput } from '@mantine/core'
import { IconX } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { people } from 'client/record/fields/choices'
import { AddRowButton } from 'client/ui/AddRowButton'
import { SeveralField } from 'client/ui/SeveralField'
import { observer } from 'mobx-react-lite'
import type { WhatsappAccount } from 'model/messaging/whatsappMethods'
import { newId } from 'model/platform/ids'
import type { ReactNode } from 'react'
import styles from './ChannelRows.module.css'

type Channel = WhatsappAccount['channels'][number]

export const newChannel = (): Channel => ({ _id: newId(), from: '', users: [] })

interface ChannelRowsProps {
  rows: Channel[]
  onChange(rows: Channel[]): void
  /** Said of those without a number. */
  error?: ReactNode
}

/** The company's numbers, each with the people who write and read there. */
export const ChannelRows = observer(function ChannelRows({ rows, onChange, error }: ChannelRowsProps) {
  const change = (id: string, changes: Partial<Channel>) =>
    onChange(rows.map(row => (row._id === id ? { ...row, ...changes } : row)))
  return (
    <fieldset className={styles.rows}>
      <legend>{t('wzChannels')}</legend>
      {rows.map(({ _id, from, users }) => (
        <div key={_id} className={styles.row}>
          <TextInput
            id={`${_id}wzChannel`}
            classNames={{ input: 'wzChannel' }}
            label={t('wzChannelPhone')}
            title={t('internationalNumber')}
            placeholder="994501234567"
            inputMode="tel"
            autoComplete="off"
            required
            value={from}
            error={!from && error}
            onChange={({ currentTarget }) => change(_id, { from: currentTarget.value.replace(/[^\d.]/g, '') })}
          />
          <SeveralField
            id={`${_id}selectAssignee`}
            classNames={{ input: 'selectUsers' }}
            label={t('contact.responsibleUser')}
            choices={people()}
            value={users}
            onChange={users => change(_id, { users })}
          />
          {rows.length > 1 && (
            <ActionIcon
              className={`removeChannel ${styles.remove}`}
              aria-label={`${t('delete')}: ${from}`}
              title={t('delete')}
              onClick={() => onChange(rows.filter(row => row._id !== _id))}
            >
              <IconX />
            </ActionIcon>
          )}
        </div>
      ))}
      <AddRowButton id="addMoreChannel" what={t('wzChannels')} onClick={() => onChange([...rows, newChannel()])} />
    </fieldset>
  )
})
