interface Span {
  from: number
  to: number
}

/** Puts what overlaps side by side: in which lane each one stands, and how many lanes there are beside it. */
export function lanesOf(spans: readonly Span[]): { lane: number; lanes: number }[] {
  const places = spans.map(() => ({ lane: 0, lanes: 1 }))
  const inOrder = spans.map((span, index) => ({ ...span, index })).sort((a, b) => a.from - b.from || b.to - a.to)
  let group: number[] = []
  let ends: number[] = []
  for (const { from, to, index } of inOrder) {
    if (ends.every(end => end <= from)) {
      group = []
      ends = []
    }
    const free = ends.findIndex(end => end <= from)
    const lane = free < 0 ? ends.length : free
    ends[lane] = to
    group.push(index)
    places[index]!.lane = lane
    for (const each of group) places[each]!.lanes = ends.length
  }
  return places
}
