import type { KeyboardEvent } from 'react'

/** For what stands around a field and its open layer: Escape closes that layer, and not the dialog that both are in. */
export const takesEscape = (isOpen: boolean) => ({ 'data-mantine-escape-popover': isOpen || undefined })

/** Escape was pressed, and no open layer or list in there takes it for itself. */
export const isFreeEscape = ({ key, target }: KeyboardEvent) =>
  key === 'Escape' && !(target as Element).closest('[data-mantine-escape-popover], [data-mantine-stop-propagation]')
