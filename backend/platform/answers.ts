import { CallError } from 'live/CallError'
import type { Lists } from 'live/server/LiveServer'
import type { Method, Publication } from 'model/platform/contract'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import type { z } from 'zod'
import type { Me } from './me'
import type { Visitor } from './visitor'

type Asker<Entry extends Method> = Entry['open'] extends true ? Visitor : Me
type Checked<Entry extends { args: z.ZodType }> = Extract<z.output<Entry['args']>, unknown[]>
type Rule<Entry extends Method> = (asker: Asker<Entry>, ...args: Checked<Entry>) => z.input<Entry['answer']>
type SlowRule<Entry extends Method> = (
  asker: Asker<Entry>,
  ...args: Checked<Entry>
) => Promise<z.input<Entry['answer']>>

export type Answers<Methods extends Record<string, Method>> = {
  [Name in keyof Methods]: Rule<Methods[Name]> | Slow<SlowRule<Methods[Name]>>
}

type Slow<Action> = { slow: Action }

/**
 * A rule that waits for something (a password hash, a mail). It is no transaction by itself: what it changes stands in
 * `me.transaction(…)`, and what it read before waiting may have changed since.
 */
export const slow = <Action>(action: Action): Slow<Action> => ({ slow: action })

/** One rule for each method that the contract names: a missing one does not compile. */
export const answers = <Methods extends Record<string, Method>>(_contract: Methods, rules: Answers<Methods>) => rules

export type Feeds<Publications extends Record<string, Publication>> = {
  [Name in keyof Publications]: (
    me: Me,
    ...args: Checked<Publications[Name]>
  ) => { [List in keyof Publications[Name]['lists']]: z.input<Publications[Name]['lists'][List]>[] }
}

/** One rule for each publication: the lists that a subscriber should see now. It is asked again when they change. */
export const feeds = <Publications extends Record<string, Publication>>(
  _contract: Publications,
  rules: Feeds<Publications>,
) => rules

/** The list of a publication that brings a single document, or none. */
export const atMostOne = <Doc>(document: Doc | undefined): Doc[] => (document === undefined ? [] : [document])

export type AnyRule =
  ((asker: unknown, ...args: unknown[]) => unknown) | Slow<(asker: unknown, ...args: unknown[]) => unknown>
export type AnyFeed = (me: Me, ...args: unknown[]) => Lists

/** Zod goes on to the end of a list of nonsense unless it is told; its types keep that to themselves. */
const untilFirstFault = { reportInput: false, abortEarly: true }

/** The arguments as the contract wants them, or a refusal that names the first wrong one. */
export function checkArgs(entry: Method | Publication, args: unknown[]): unknown[] {
  const { success, data, error } = entry.args.safeParse(args, untilFirstFault)
  if (success && !hasStrangeDate(data)) return data as unknown[]
  if (success) throw new CallError(TolvanErrorReasons.invalidObject, 'Years go from 1 to 9999')
  const issue = error.issues[0]!
  const isLongText = issue.code === 'too_big' && issue.origin === 'string'
  const refusal = isLongText ? TolvanErrorReasons.longText(Number(issue.maximum)) : TolvanErrorReasons.invalidObject
  throw new CallError(refusal, `${issue.path.join('.') || 'arguments'}: ${issue.message}`)
}

/**
 * Fields that a method does not know are dropped. A form of an earlier version may have one that is called otherwise now:
 * whoever has filled it in would read that it was saved.
 */
export function refuseLoss(sent: unknown, kept: unknown) {
  if (typeof sent !== 'object' || typeof kept !== 'object' || !sent || !kept) return
  for (const [name, value] of Object.entries(sent)) {
    if (Array.isArray(sent) || name in kept) refuseLoss(value, kept[name as keyof typeof kept])
    else if (value !== undefined && value !== null && value !== '')
      throw new CallError(TolvanErrorReasons.invalidObject, `${name}: unknown`)
  }
}

/** Fields and lists have place for years up to 9999. */
function hasStrangeDate(value: unknown): boolean {
  if (value instanceof Date) return value < firstYear || value >= lateYear
  return typeof value === 'object' && value !== null && Object.values(value).some(hasStrangeDate)
}
const firstYear = new Date('0001-01-01')
const lateYear = new Date('+010000-01-01')
