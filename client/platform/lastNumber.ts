const isMarked = ({ value, selectionStart, selectionEnd }: HTMLInputElement) =>
  selectionStart === 0 && selectionEnd === value.length

/**
 * The last number stays in its field, to be called again or corrected. It is marked as addresses are in browsers: the first
 * press, or double click, shows that, so what is typed takes its place; the next one places the cursor.
 */
export function markAsAddress(field: HTMLInputElement) {
  let isFirst = false
  field.setSelectionRange(0, field.value.length)
  field.onmousedown = ({ button, detail }) => {
    if (detail > 1) return
    isFirst = isMarked(field) && field !== document.activeElement
    // Browsers hold on to a marked text, to drag it, in place of setting the cursor or marking a part.
    if (button === 0 && isMarked(field)) field.setSelectionRange(0, 0)
  }
  // Many paste with the menu of the right button.
  field.onclick = field.oncontextmenu = ({ detail }) => {
    if (isFirst && (detail > 1 || field.selectionStart === field.selectionEnd)) field.select()
  }
}

/** What a key of the pad makes of the number: where all of it is marked, the next one begins. */
export const withKey = (field: HTMLInputElement, key: string) => (isMarked(field) ? '' : field.value) + key
