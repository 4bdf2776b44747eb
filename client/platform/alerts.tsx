import { notifications } from '@mantine/notifications'
import { IconAlertCircle, IconAlertTriangle, IconCircleCheck } from '@tabler/icons-react'
import { observer } from 'mobx-react-lite'

const icons = { success: IconCircleCheck, warning: IconAlertTriangle, danger: IconAlertCircle }

export type AlertKind = keyof typeof icons

/** Which alert says a text. */
const latest = new Map<string, string>()

/**
 * Says what happened, as plain text, for 3.5 seconds. It outlives the screen that it came from; given as a function, the
 * text follows a switch of the language meanwhile.
 */
export function showAlert(kind: AlertKind, text: string | (() => string)) {
  const Icon = icons[kind]
  const said = typeof text === 'string' ? text : text()
  // Said again, it takes the place of the one before: a pile would cover the form that it is about.
  notifications.hide(latest.get(said) ?? '')
  const id = notifications.show({
    message: typeof text === 'string' ? text : <LiveText text={text} />,
    icon: <Icon size={18} stroke={1.75} aria-hidden />,
    className: `toast toast--${kind}`,
    autoClose: 3500,
  })
  latest.set(said, id)
}

const LiveText = observer(({ text }: { text(): string }) => text())
