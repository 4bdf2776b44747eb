import { Id, list, missing, OptionalId, OwnId, optionalText, record, text } from 'model/platform/schema'
import { z } from 'zod'

/** A figure that somebody put on the dashboard. */
export const WidgetRecord = record({
  _id: OwnId,
  name: text(),
  type: z.literal('lead').default('lead'),
  subTitle: optionalText(),
  /** Empty for all deals, else the text of their status. */
  leadStatus: z.enum(['', 'null', 'true', 'false']).default(''),
  analyticType: z.enum(['lead', 'leadSource', 'leadOffer', 'project']),
  conditions: list(record({ pipe: Id, line: OptionalId })).min(1),
  /** It ignores the period of the dashboard. */
  allInterval: z.boolean().default(false),
}).superRefine(({ analyticType, conditions }, { addIssue }) => {
  // It counts the deals that ever were in a stage, so it has to know which.
  if (analyticType !== 'leadOffer') return
  for (const [row, { line }] of conditions.entries()) if (!line) addIssue(missing('conditions', row, 'line'))
})
export type WidgetRecord = z.infer<typeof WidgetRecord>

/** Cards of deals with a very short line under the figures show their number alone. */
export const hidesSum = ({ analyticType, subTitle = '' }: { analyticType: string; subTitle?: string }) =>
  (analyticType === 'lead' || analyticType === 'leadOffer') && /^.{1,3}$/.test(subTitle.trim())
