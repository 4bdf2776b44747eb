/*
 * Builds the card's file tab, whose content is made only when `draw` is called.
 */
import type { CardTab, OpenCard } from './cardSpec'
import { FilesTab } from './FilesTab'

export const filesTab = ({ facts, record }: OpenCard): CardTab => ({
  paneId: 'tab-10',
  text: 'contact.file',
  draw: () => <FilesTab kind={facts.kind} id={record._id} />,
})
