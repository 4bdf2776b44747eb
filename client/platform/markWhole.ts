/** The number into which somebody has pressed or typed since it got the focus. */
let used: EventTarget | null = null
window.addEventListener('input', ({ target }) => (used = target), true)
window.addEventListener('blur', ({ target }) => target === used && leave(used as HTMLInputElement), true)

/** Whoever looks into another window while he types goes on where he was. */
function leave(field: HTMLInputElement) {
  if (field !== document.activeElement || isMarked(field)) used = null
}

const isMarked = ({ value, selectionStart, selectionEnd }: HTMLInputElement) =>
  selectionStart === 0 && selectionEnd === value.length

type Press = Pick<MouseEvent, 'currentTarget' | 'button' | 'detail' | 'clientX'>

/**
 * For the press into a number: the first one since it got the focus, or double click, marks the whole of it, so that the next
 * number takes its place, and the next press places the cursor.
 */
export function markWhole({ currentTarget, button, detail, clientX }: Press) {
  if (detail > 1) return
  const field = currentTarget as HTMLInputElement
  const isFirst = field !== document.activeElement || field !== used
  used = field
  // Whoever draws over a part of a marked text would drag all of it elsewhere.
  if (button === 0 && isMarked(field)) field.setSelectionRange(0, 0)
  // Some mark themselves as they get the focus. For Safari this is a press into marked text, which places the cursor later.
  field.onmouseup = release => {
    if (isFirst && field.value && isMarked(field)) release.preventDefault()
  }
  // Many paste with the menu of the right button.
  field.onclick = field.oncontextmenu = click => {
    // Whoever slips by some points draws over nothing.
    const isDrawn = field.selectionStart !== field.selectionEnd && Math.abs(click.clientX - clientX) >= 5
    if (isFirst && (click.detail > 1 || !isDrawn)) field.select()
  }
}

/** What a key of the dial pad makes of a number: where all of it is marked, the next one begins. */
export function withKey(field: HTMLInputElement, key: string) {
  used = field
  return (isMarked(field) ? '' : field.value) + key
}
