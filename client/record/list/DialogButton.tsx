import { type ReactNode, useState } from 'react'
import { ToolButton, type ToolButtonProps } from './ToolButton'

interface DialogButtonProps extends Omit<ToolButtonProps, 'isOpen' | 'isMenu'> {
  /** Usually a lazy one: it is drawn from the first press on, and stays to keep what was chosen in it. */
  dialog(opened: boolean, close: () => void): ReactNode
}

/** A tool over a list that opens a dialog. */
export function DialogButton({ dialog, ...button }: DialogButtonProps) {
  const [isOpen, setOpen] = useState(false)
  const [wasOpened, setOpened] = useState(false)
  return (
    <>
      <ToolButton
        {...button}
        isOpen={isOpen}
        onClick={() => {
          setOpened(true)
          setOpen(true)
        }}
      />
      {wasOpened && dialog(isOpen, () => setOpen(false))}
    </>
  )
}
