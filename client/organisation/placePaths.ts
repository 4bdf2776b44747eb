/** The page of a place is this and its id. */
export const placePaths = {
  branch: '/branch/',
  legalEntity: '/legalentity/',
  store: '/store/',
  supplier: '/supplier/',
} as const
