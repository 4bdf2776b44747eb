import { aimedAt } from 'client/platform/hand'

const controls = 'a, button, input, select, textarea, label, summary, [role=button], [role=menuitem], [role=option]'

/** What a click is for; a label and its field are one. */
function controlAt(target: Element): Element {
  const control = target.closest(controls) ?? target
  return (control instanceof HTMLLabelElement && control.control) || control
}

const nameOf = (control: Element) => `${control.ariaLabel} ${control.textContent}`

/** Phones count no clicks: two taps of one finger are a double one when they are as close as this. */
const oneMove = { time: 500, distance: 30 }

let isHeard = true
/** To be said during a click that does nothing, as it was not meant: whoever goes on pressing does mean it. */
export function leaveUnheard() {
  isHeard = false
}

/**
 * Many people double-click everything. Their second click is for what the first one has hit, and for nothing that has come
 * there instead: the next row, the page behind a dialog, "Restore" in place of "Archive". A control with `data-once` takes
 * no second click at all. A click on a row that has just come to where another one was is for that one.
 */
export function ignoreSecondClicks() {
  let first = { control: document.documentElement as Element, name: '', time: 0, x: 0, y: 0 }
  let isTouch = false
  const isSecond = ({ detail, timeStamp, clientX, clientY }: MouseEvent) => {
    const isTap = isTouch && timeStamp - first.time < oneMove.time
    return isHeard && (detail > 1 || (isTap && Math.hypot(clientX - first.x, clientY - first.y) < oneMove.distance))
  }

  window.addEventListener(
    'pointerdown',
    event => {
      isTouch = event.pointerType === 'touch'
    },
    true,
  )
  window.addEventListener(
    'click',
    event => {
      // From a keyboard or a script.
      if (event.detail === 0) return
      const target = aimedAt(event)
      const control = target && controlAt(target)
      const isSame = control === first.control && nameOf(control) === first.name
      const isMeant = control && !(isSecond(event) && (!isSame || control.closest('[data-once]')))
      if (!isMeant || target !== event.target) {
        event.preventDefault()
        event.stopPropagation()
      }
      // A third one belongs to the second.
      if (!isMeant) {
        if (isHeard) first.time = event.timeStamp
      } else {
        isHeard = true
        first = { control, name: nameOf(control), time: event.timeStamp, x: event.clientX, y: event.clientY }
        if (target !== event.target) control.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }))
      }
    },
    true,
  )
}
