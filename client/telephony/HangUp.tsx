/*
 * Two buttons for ending a call. HangUp does the saving and chooses between the wide button and
 * the icon, while HangUpIcon only draws and leaves the ending to whoever passes onClick.
 */
import { IconPhoneX } from '@tabler/icons-react'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { BusyIcon, SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import type { OwnCall } from 'model/telephony/phoneMethods'
import { callerName } from './callLook'

interface HangUpIconProps {
  call: OwnCall
  busy?: boolean
  onClick(): void
}

export const HangUpIcon = observer(function HangUpIcon({ call, busy = false, onClick }: HangUpIconProps) {
  // Alone it is the tooltip; the label adds the caller, since several such icons can stand below
  // each other.
  const name = t('telephony.hangUp')
  return (
    <BusyIcon
      variant="filled"
      color="red"
      radius="xl"
      busy={busy}
      aria-label={`${name}: ${callerName(call)}`}
      title={name}
      onClick={onClick}
    >
      <IconPhoneX />
    </BusyIcon>
  )
})

interface HangUpProps {
  call: OwnCall
  isIconOnly?: boolean
}

export const HangUp = observer(function HangUp({ call, isIconOnly = false }: HangUpProps) {
  const { busy, save } = useSave()
  // Goes by the id of the call, so a change in the order of the calls cannot end the wrong one.
  const end = () => void save('phone.hangUp', [call._id])
  return isIconOnly ? (
    <HangUpIcon call={call} busy={busy} onClick={end} />
  ) : (
    <SaveButton id="hangUp" color="red" size="md" busy={busy} leftSection={<IconPhoneX />} onClick={end}>
      {t('telephony.hangUp')}
    </SaveButton>
  )
})
