import { publication } from 'model/platform/contract'
import { Id, ManyIds, record } from 'model/platform/schema'
import { z } from 'zod'

/** What can be written to: the cards and lists of these kinds have all the ways of writing. */
export const Receiving = z.enum(['contact', 'company', 'deal', 'project'])

const ReachRow = record({ _id: Id, phones: z.array(z.string()), emails: z.array(z.string()) })

/**
 * How many mails have come from the people behind a record, how many SMS went to them, whose calls were missed, and what
 * they have written over WhatsApp that nobody has read.
 */
const MessageCounts = record({
  _id: Id,
  emails: z.number(),
  sms: z.number(),
  missedCalls: z.number(),
  newChats: z.number(),
})
export type MessageCounts = z.infer<typeof MessageCounts>

export const messagingPublications = {
  /** The numbers and addresses of these records, as far as one may see them; a deal has those of its customer. */
  reach: publication([Receiving, ManyIds], { reach: ReachRow }),
  messageCounts: publication([Receiving, Id], { message_counts: MessageCounts }),
}
