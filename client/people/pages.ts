import type { Pages } from 'client/platform/pages'

export const peoplePages: Pages = {}
