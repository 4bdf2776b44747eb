/** For what stands around a field and its open layer: Escape closes that layer, and not the dialog that both are in. */
export const takesEscape = (isOpen: boolean) => ({ 'data-mantine-escape-popover': isOpen || undefined })
