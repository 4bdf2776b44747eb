import { Button } from '@mantine/core'
import type { Icon } from '@tabler/icons-react'
import { type ReactNode, Suspense, useState } from 'react'

interface DialogButtonProps {
  id: string
  icon: Icon
  label: string
  /** Usually a lazy one: it is drawn from the first press on, and stays to keep what was chosen in it. */
  dialog(opened: boolean, close: () => void): ReactNode
}

/** A tool over a list that opens a dialog. */
export function DialogButton({ id, icon: Icon, label, dialog }: DialogButtonProps) {
  const [isOpen, setOpen] = useState(false)
  const [wasOpened, setOpened] = useState(false)
  return (
    <>
      <Button
        id={id}
        variant="subtle"
        color="gray"
        leftSection={<Icon size={16} stroke={1.75} />}
        title={label}
        aria-haspopup="dialog"
        onClick={() => {
          setOpened(true)
          setOpen(true)
        }}
      >
        {label}
      </Button>
      {wasOpened && <Suspense>{dialog(isOpen, () => setOpen(false))}</Suspense>}
    </>
  )
}
