interface Moment {
  /** Missing where there is none. */
  list: Element | null
  time: number
}
const nowhere: Moment = { list: null, time: Number.NEGATIVE_INFINITY }

interface Place {
  list: Element
  row: Element
  was: DOMRect
}

/** In milliseconds: whoever has pressed something goes on there, and whoever moves the pointer is about to press. */
const lasts = { press: 2_000, move: 1_000 }
/** So long people take to see that something has moved. */
const reaction = 400
/** A slow hand holds a button for so long at most. */
const longestPress = 400

/** Under the pointer, with the focus, or where a finger has come down last. */
let hand = { ...nowhere, x: 0, y: 0 }
let press = nowhere
/** When somebody has last scrolled. */
let scrolled = Number.NEGATIVE_INFINITY
/** Where the rows of all lists stood each time before some came, went or moved, the oldest first. */
let notes: { time: number; places: Place[] }[] = []

const lists = 'tbody, ul, ol, nav, [role=listbox]'

/** The list that something stands in. What looks like one in its rows, such as their tags, belongs to it. */
function listAround(target: EventTarget | null): Element | null {
  const list = target instanceof Element ? target.closest(lists) : null
  return list && (listAround(list.parentElement) ?? list)
}

export function watchHand() {
  const listen = <Type extends keyof WindowEventMap>(type: Type, hear: (event: WindowEventMap[Type]) => void) =>
    window.addEventListener(type, hear, { capture: true, passive: true })

  const follow = ({ target, timeStamp: time, clientX: x, clientY: y }: MouseEvent) => {
    hand = { list: listAround(target), time, x, y }
  }
  listen('pointermove', event => {
    // Browsers tell of one, too, when something else has come under a pointer that rests.
    if (event.clientX !== hand.x || event.clientY !== hand.y) follow(event)
  })
  listen('wheel', event => {
    follow(event)
    scrolled = event.timeStamp
  })
  listen('touchmove', ({ timeStamp }) => {
    scrolled = timeStamp
  })
  let isTold = false
  listen('pointerdown', event => {
    isTold = true
    follow(event)
    press = hand
  })
  // After a drag or a menu of the system, Safari tells of the next press by this alone. So all who wait for one hear of it.
  listen('mousedown', ({ target, buttons, clientX, clientY }) => {
    const mouse = { pointerId: 1, pointerType: 'mouse', buttons, clientX, clientY }
    if (!isTold && buttons === 1) target!.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, ...mouse }))
    isTold = false
  })
  listen('keydown', ({ target, timeStamp: time }) => {
    hand = { ...hand, list: listAround(target), time }
    press = hand
  })
  // Rows that come or go may scroll the page, too.
  listen('scroll', ({ timeStamp }) => {
    if (timeStamp - scrolled < lasts.move) notes = []
  })
}

function noteRows() {
  const time = performance.now()
  notes = notes.filter(note => time - note.time < reaction + longestPress)
  // Several lists may change at once.
  if (time - (notes.at(-1)?.time ?? Number.NEGATIVE_INFINITY) < 20) return
  const places: Place[] = []
  for (const list of document.querySelectorAll(lists)) {
    if (list.parentElement?.closest(lists)) continue
    for (const row of list.children) {
      const was = row.getBoundingClientRect()
      // A board has a thousand cards, and those that follow lie further down.
      if (was.top > window.innerHeight) break
      if (was.bottom > 0) places.push({ list, row, was })
    }
  }
  notes.push({ time, places })
}

/**
 * Whether rows may come, go and move: not while somebody presses one after the other, or is about to. What he has pressed
 * elsewhere, such as "Delete" in a dialog, he wants to see done.
 */
export function mayRowsMove(): boolean {
  const { list } = hand
  const time = performance.now()
  const isAmongThem =
    list?.isConnected && (time - press.time < lasts.press ? list === press.list : time - hand.time < lasts.move)
  if (isAmongThem) return false
  noteRows()
  return true
}

/** Whoever deletes a row by keyboard goes on with the next one at once. */
export function letRowsMove() {
  press = nowhere
  hand = { ...hand, ...nowhere }
}

/**
 * What somebody means who presses here. Where another row stood a moment ago, he has aimed at that one: the same spot of it,
 * wherever it stands now, or nothing once it is gone.
 */
export function aimedAt({
  target,
  clientX: x,
  clientY: y,
}: Pick<MouseEvent, 'target' | 'clientX' | 'clientY'>): Element | null {
  const pressed = target as Element
  // What moves twice in one moment was aimed at where it stood first.
  const seen = notes.find(({ time }) => press.time - time < reaction)
  const aim = seen?.places.find(
    ({ list, was }) =>
      x >= was.left &&
      x < was.right &&
      y >= was.top &&
      y < was.bottom &&
      // Where the list has become shorter, there may be nothing under the hand but what it stands in.
      (list.contains(pressed) || pressed.contains(list)),
  )
  if (!aim || aim.row.contains(pressed)) return pressed
  const { row, was } = aim
  const { left, top } = row.getBoundingClientRect()
  const there = document.elementFromPoint(x + left - was.left, y + top - was.top)
  return row.contains(there) ? there : null
}
