import { z } from 'zod'
import { CustomFieldValues } from './customFields'

/** What a form holds: a number, its text, or nothing that counts as one. */
const Bound = z.union([z.number(), z.nan(), z.string()]).nullable()
const DateRange = z.object({ $gte: z.date().optional(), $lte: z.date().optional() })

/** What the value of a criterion may be. */
export const searchValues = {
  text: z.string(),
  choice: z.string().nullable(),
  ids: z.array(z.string()),
  flag: z.boolean(),
  number: z.number(),
  /** A flag or a number that stands for a choice. */
  code: z.union([z.boolean(), z.number(), z.nan()]),
  bound: Bound,
  range: z.object({ start: Bound, end: Bound }),
  date: z.date(),
  dates: DateRange,
  deadlines: z.array(z.object({ originalDeadline: DateRange })).max(10),
  ownFields: CustomFieldValues,
  taskCount: z.object({ $gt: z.number().optional(), $in: z.array(z.number().nullable()).optional() }),
  /** Pipelines, each perhaps with one of its stages. */
  stages: z.array(z.object({ pipe: z.string(), line: z.string().optional() })).max(100),
}
export type SearchValue = keyof typeof searchValues
