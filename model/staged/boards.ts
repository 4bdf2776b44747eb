import { done, method, publication } from 'model/platform/contract'
import { Id, Ids } from 'model/platform/schema'
import { searchOf } from 'model/record/criteria'
import { z } from 'zod'
import { boardCard } from './rows'

/** So many cards of a stage are on a board; the others count in its sums. */
export const mostCards = 250

/** What all records of a stage add up to, those without a card included. */
export const BoardStage = z.object({
  _id: Id,
  count: z.number(),
  budget: z.number().optional(),
  /** What is still owed. */
  debt: z.number().optional(),
  /** How many stand there in each other currency. */
  elsewhere: z.record(Id, z.number()).optional(),
})
export type BoardStage = z.infer<typeof BoardStage>

/** One pipeline, what one person or anybody ("none") is responsible for, in one currency. */
export const boardOf = <Kind extends 'deal' | 'project', Card extends z.ZodRawShape>(kind: Kind, card: Card) =>
  publication([Id, Id, searchOf(kind), Id], boardLists(card))

/** What a board shows. */
export const boardLists = <Card extends z.ZodRawShape>(card: Card) => ({
  board_cards: z.object({ ...boardCard, ...card }),
  board_stages: BoardStage,
})

/** The stages of a pipeline in their new order. */
export const orderStages = method([Id, Ids], done)
