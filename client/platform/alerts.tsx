import { notifications, notificationsStore } from '@mantine/notifications'
import { IconAlertCircle, IconAlertTriangle, IconCircleCheck } from '@tabler/icons-react'
import { observer } from 'mobx-react-lite'
import { t } from './texts'

const icons = { success: IconCircleCheck, warning: IconAlertTriangle, danger: IconAlertCircle }

/**
 * Says what happened, as plain text, for 3.5 seconds. It outlives the screen that it came from; given as a function, the
 * text follows a switch of the language meanwhile.
 */
export function showAlert(kind: keyof typeof icons, text: string | (() => string)) {
  const Icon = icons[kind]
  // Said again, it takes the place of the one before: a pile would cover the form that it is about.
  withdrawAlert(text)
  notifications.show({
    message: typeof text === 'string' ? text : <LiveText text={text} />,
    icon: <Icon size={18} aria-hidden />,
    className: `toast toast--${kind}`,
    closeButtonProps: { 'aria-label': t('close') },
    autoClose: 3500,
  })
}

/** What it says is no longer so. */
export const withdrawAlert = (text: string | (() => string)) =>
  notifications.updateState(notificationsStore, alerts => alerts.filter(({ message }) => message !== text))

export const isAlertShown = () => notificationsStore.getState().notifications.length > 0

/** Says why a form is not sent. Once it is right, that goes at once: it would stand beside "Saved". */
export function maySend(isRight: boolean, reason: string): boolean {
  if (isRight) withdrawAlert(reason)
  else showAlert('danger', reason)
  return isRight
}

const LiveText = observer(({ text }: { text(): string }) => text())
