interface Place {
  /** Missing where there is none. */
  list: Element | null
  time: number
}
const nowhere: Place = { list: null, time: Number.NEGATIVE_INFINITY }

/** In milliseconds: whoever has pressed something goes on there, and whoever moves the pointer is about to press. */
const lasts = { press: 2_000, move: 1_000 }
/** So long people take to see that something has moved. */
const reaction = 400

/** Under the pointer, with the focus, or where a finger has come down last. */
let hand = { ...nowhere, x: 0, y: 0 }
let press = nowhere
/** Where rows stood before they last came, went or moved with the hand among them. */
let before = { ...nowhere, places: [] as { row: Element; was: DOMRect }[] }

/** The list that something stands in. What looks like one in its rows, such as their tags, belongs to it. */
function listAround(target: EventTarget | null): Element | null {
  const list = target instanceof Element ? target.closest('tbody, ul, ol, nav') : null
  return list && (listAround(list.parentElement) ?? list)
}

export function watchHand() {
  const listen = <Type extends 'pointermove' | 'pointerdown' | 'wheel' | 'keydown'>(
    type: Type,
    hear: (event: WindowEventMap[Type]) => void,
  ) => window.addEventListener(type, hear, { capture: true, passive: true })

  const follow = ({ target, timeStamp: time, clientX: x, clientY: y }: MouseEvent) => {
    hand = { list: listAround(target), time, x, y }
  }
  listen('pointermove', event => {
    // Browsers tell of one, too, when something else has come under a pointer that rests.
    if (event.clientX !== hand.x || event.clientY !== hand.y) follow(event)
  })
  listen('wheel', follow)
  listen('pointerdown', event => {
    follow(event)
    press = hand
  })
  listen('keydown', ({ target, timeStamp: time }) => {
    hand = { ...hand, list: listAround(target), time }
    press = hand
  })
}

/**
 * Whether rows may come, go and move: not while somebody presses one after the other, or is about to. What he has pressed
 * elsewhere, such as "Delete" in a dialog, he wants to see done.
 */
export function mayRowsMove(): boolean {
  const { list } = hand
  if (!list?.isConnected) return true
  const time = performance.now()
  if (time - press.time < lasts.press ? list === press.list : time - hand.time < lasts.move) return false
  // What moves twice in one moment was aimed at where it stood first.
  if (list !== before.list || time - before.time > reaction)
    before = { list, time, places: [...list.children].map(row => ({ row, was: row.getBoundingClientRect() })) }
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
export function aimedAt({ target, clientX: x, clientY: y }: MouseEvent): Element | null {
  const pressed = target as Element
  const { list, places, time } = before
  if (!list || performance.now() - time > reaction) return pressed
  // Where the list has become shorter, there may be nothing under the hand but what it stands in.
  if (!list.contains(pressed) && !pressed.contains(list)) return pressed
  const aim = places.find(({ was }) => x >= was.left && x < was.right && y >= was.top && y < was.bottom)
  if (!aim || aim.row.contains(pressed)) return pressed
  const { row, was } = aim
  const { left, top } = row.getBoundingClientRect()
  const there = document.elementFromPoint(x + left - was.left, y + top - was.top)
  return row.contains(there) ? there : null
}
