const isMarked = ({ value, selectionStart, selectionEnd }: HTMLInputElement) =>
  selectionStart === 0 && selectionEnd === value.length

/**
 * For the press into a number: as in the address line of a browser, the first one, or double click, marks the whole of it, so
 * that the next number takes its place, and the next press places the cursor.
 */
export function markWhole({ currentTarget, button, detail }: Pick<MouseEvent, 'currentTarget' | 'button' | 'detail'>) {
  if (detail > 1) return
  const field = currentTarget as HTMLInputElement
  const isFirst = field !== document.activeElement
  // Whoever draws over a part of a marked text would drag all of it elsewhere.
  if (button === 0 && isMarked(field)) field.setSelectionRange(0, 0)
  // Many paste with the menu of the right button.
  field.onclick = field.oncontextmenu = ({ detail }) => {
    if (isFirst && (detail > 1 || field.selectionStart === field.selectionEnd)) field.select()
  }
}

/** What a key of the dial pad makes of a number: where all of it is marked, the next one begins. */
export const withKey = (field: HTMLInputElement, key: string) => (isMarked(field) ? '' : field.value) + key
