/*
 * Exports an empty page table, so no page is registered here.
 */
import type { Pages } from 'client/platform/pages'

export const channelPages: Pages = {}
