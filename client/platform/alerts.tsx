import { notifications } from '@mantine/notifications'
import { IconAlertCircle, IconAlertTriangle, IconCircleCheck } from '@tabler/icons-react'

const icons = { success: IconCircleCheck, warning: IconAlertTriangle, danger: IconAlertCircle }

export type AlertKind = keyof typeof icons

/** Says what happened, as plain text, for 3.5 seconds. It outlives the screen that it came from. */
export function showAlert(kind: AlertKind, text: string) {
  const Icon = icons[kind]
  notifications.show({
    message: text,
    icon: <Icon size={18} stroke={1.75} aria-hidden />,
    className: `toast toast--${kind}`,
    autoClose: 3500,
  })
}
