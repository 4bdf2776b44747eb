/*
 * Shows what came of a callback request and lets it be changed in place. The pencil swaps the pill
 * for a select field, a choice there is sent to the server at once, and closing brings back the
 * pill and the focus. Whether the field is open is local state; the outcome itself comes from the
 * row.
 */
import { ActionIcon } from '@mantine/core'
import { IconPencil } from '@tabler/icons-react'
import { connection } from 'client/platform/connection'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { SelectField } from 'client/ui/SelectField'
import { StatePill } from 'client/ui/StatePill'
import { observer } from 'mobx-react-lite'
import { callbackResolutions } from 'model/platform/codes'
import { shownNumber } from 'model/platform/phones'
import type { CallbackRow } from 'model/telephony/callbackMethods'
import { useRef, useState } from 'react'
import styles from './Resolution.module.css'

const states = { answered: 'good', failed: 'bad' } as const
/**
 * "answered" gives "good", "failed" gives "bad", and any other outcome falls back to "quiet".
 */
const stateOf = (resolution: string) => states[resolution as keyof typeof states] ?? 'quiet'

/** What came of a request. */
export const OutcomePill = ({ resolution }: Pick<CallbackRow, 'resolution'>) =>
  resolution && <StatePill state={stateOf(resolution)} text={t(resolution)} />

/** The same, for whoever notes it: the pencil turns it into a choice that saves by itself. */
export const Resolution = observer(function Resolution({ _id, number, resolution }: CallbackRow) {
  const [isEditing, setEditing] = useState(false)
  const { busy, save } = useSave()
  const pencil = useRef<HTMLButtonElement>(null)
  const label = `${t('callStatus')}: ${shownNumber(number)}`

  if (!isEditing)
    return (
      <span className={styles.resolution}>
        <OutcomePill resolution={resolution} />
        <ActionIcon
          ref={pencil}
          className={`editResolution ${styles.pencil}`}
          aria-label={label}
          title={t('users.edit')}
          onClick={() => setEditing(true)}
        >
          <IconPencil />
        </ActionIcon>
      </span>
    )
  const close = () => {
    // The state change is not drawn yet at this point, so the ref is still empty; it stays empty
    // if the row has gone by then, hence the question mark.
    setEditing(false)
    // The pencil is back a moment later.
    requestAnimationFrame(() => pencil.current?.focus())
  }
  // Leaving the field closes it, except during a save: onBlur sets the editing state to busy, so
  // the disabled field stays until the save has ended and close runs.
  return (
    <SelectField
      name="callbackResolution"
      className={styles.choice}
      aria-label={label}
      autoFocus
      disabled={busy}
      prompt={{ value: '', label: t('chooseOne') }}
      choices={callbackResolutions.map(value => ({ value, label: t(value) }))}
      value={resolution ?? ''}
      onChange={async value => {
        // The prompt has the empty value; choosing it saves nothing and just closes the field.
        if (value)
          await save('callback.status', [_id, value], {
            done: 'editedSuccessfully',
            // Puts the new outcome into the row held by the client, so that the pill can show it.
            after: () => connection.correct(_id, { resolution: value }),
          })
        close()
      }}
      onBlur={() => setEditing(busy)}
      onKeyDown={({ key }) => key === 'Escape' && close()}
    />
  )
})
