/** What goes over the socket, as text frames written by `encode`: one message, or a list of those that are sent together. */
export type ClientMessage =
  | {
      call: number
      name: string
      args: unknown[]
      /** The page runs an earlier version than the back-end, as it knows. */
      isEarlier?: boolean
    }
  | { subscribe: number; name: string; args: unknown[] }
  | { unsubscribe: number }
  | { ping: number }

/** So many bytes at most; files go another way. */
export const longestMessage = 1_000_000
/** The largest forms have some thousands. To read a message takes as long as it has values, be it short or long. */
export const mostValues = 50_000

export interface ErrorMessage {
  error: unknown
  reason?: string
}

export type ServerMessage =
  | { answer: number; result?: unknown; failed?: ErrorMessage }
  | { lists: number; changes: ListChanges[] }
  | { refused: number; failed: ErrorMessage }
  | { failed: ErrorMessage }
  | { signedOut: string }
  | { pong: number }

/** What a subscription brought to one collection: documents that are new or changed, and the ids in their order. */
export interface ListChanges {
  collection: string
  documents: { _id: string }[]
  /** Left out while the order stays. */
  order?: string[]
}
