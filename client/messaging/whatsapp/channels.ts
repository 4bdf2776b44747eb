import { WzSettings } from 'client/platform/collections'

/** The numbers that the person writes from. Besides them he may read the chats of numbers that are disconnected. */
export const openChannels = () => WzSettings.findOne()?.channels.filter(({ isClosed }) => !isClosed) ?? []
