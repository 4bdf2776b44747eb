// Where nobody counts all entries, a page is asked for with one more than it has: that one tells whether another follows.

/** Where the page begins, counted from 1, and how many entries to ask for. */
export const askedPage = (page: number, limit: number) => [(page - 1) * limit, limit + 1] as const

export const shownPage = <Row>(found: readonly Row[], limit: number) => ({
  rows: found.slice(0, limit),
  hasNext: found.length > limit,
})
