import { record } from 'model/platform/schema'
import { z } from 'zod'

/** Figures for one question; a page finds them by an `_id` that it builds from its own question. */
export const StatisticsResult = record({
  _id: z.string(),
  result: z.array(
    record({
      /** What is counted together, such as a month, a person or a stage. */
      _id: z.record(z.string(), z.union([z.string(), z.number(), z.boolean(), z.null()])),
      count: z.number(),
      budget: z.number().optional(),
    }),
  ),
})
export type StatisticsResult = z.infer<typeof StatisticsResult>
