import type { Channel } from './outgoing/outgoing'

/** Every way for messages to leave the house, each from its own room. */
export const channels: Channel[] = []
