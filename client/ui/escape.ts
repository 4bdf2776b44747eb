import type { KeyboardEvent } from 'react'

/** For what stands around a field and its open layer: Escape closes that layer, and not the dialog that both are in. */
export const takesEscape = (isOpen: boolean) => ({ 'data-mantine-escape-popover': isOpen || undefined })

/**
 * For a form in the page: Escape leaves it, unless something would be lost with it, or an open layer, list or dialog of its
 * own takes the key for itself.
 */
export const leavesByEscape =
  (wouldLose: () => boolean, leave: () => void) =>
  ({ key, target, currentTarget }: KeyboardEvent) => {
    const isTaken =
      !currentTarget.contains(target as Element) ||
      (target as Element).closest('[data-mantine-escape-popover], [data-mantine-stop-propagation]')
    if (key === 'Escape' && !isTaken && !wouldLose()) leave()
  }
