import { useSubscription } from 'client/platform/connection'
import { colorArray } from 'client/ui/charts'
import type { Publications } from 'model/api'
import type { ArgsOf } from 'model/platform/contract'
import { axisOf } from 'model/platform/dates'
import { sumOf } from 'model/platform/prices'
import type { StatisticsQuery, StatisticsResult } from 'model/statistics/statistics'
import { useState } from 'react'

/** The publications that answer with figures. */
export type FigureFeed = {
  [Name in keyof Publications]: 'statistics' extends keyof Publications[Name]['lists'] ? Name : never
}[keyof Publications]

/** Records that are counted together. */
export interface FigureGroup {
  /** The id, text or number that they share; empty where they say nothing. */
  id: string | number
  colour: string
  count: number
  /** Nothing where sums are hidden, or in no single currency. */
  amount?: number
  /** One for each step of the period. */
  counts: number[]
  amounts: number[]
}

/** An answer and what it answers: that may still be the question before. */
export interface FigureAnswer {
  query: StatisticsQuery
  axis: ReturnType<typeof axisOf>
  /** The largest first; what says nothing comes last. */
  groups: FigureGroup[]
  count: number
  amount?: number
  /** What it came to in as many days before, where that is compared. */
  before?: number
}

/** Figures that follow every change. Other arguments leave the last ones there until the new ones have come. */
export function useFigures<Name extends FigureFeed>(name: Name | false, ...args: ArgsOf<Publications[Name]>) {
  const feed = useSubscription(name, ...args)
  const [colours] = useState(() => new Map<string, Colours>())
  const [result] = feed.docs as StatisticsResult[]
  const { ready, isChanging, error } = feed
  return { ready, isChanging, error, answer: result && readAnswer(result, colours) }
}

/** What says nothing comes last; as large ones keep one order. */
export const largestFirst = <Group extends Omit<FigureGroup, 'colour'>>(
  groups: readonly Group[],
  by: 'count' | 'amount',
): Group[] =>
  groups.toSorted(
    (a, b) => Number(a.id === '') - Number(b.id === '') || (b[by] ?? 0) - (a[by] ?? 0) || (a.id < b.id ? -1 : 1),
  )

export type FoundFigures = ReturnType<typeof useFigures>

type Colours = Map<string | number, string>

/** Whoever has a colour keeps it, also when a change puts him in another place: `known` has those of each way to group. */
function readAnswer({ query, result, before }: StatisticsResult, known: Map<string, Colours>): FigureAnswer {
  const axis = axisOf(query.dateInterval)
  const colours: Colours = known.get(query.groupOption ?? '') ?? new Map()
  known.set(query.groupOption ?? '', colours)
  const groups = new Map<string | number, Omit<FigureGroup, 'colour'>>()
  for (const { at, group: id, count, amount } of result) {
    const none = () => axis.steps.map(() => 0)
    const group = groups.get(id) ?? { id, count: 0, counts: none(), amounts: none() }
    groups.set(id, group)
    group.count += count
    group.counts[at] = count
    if (amount === undefined) continue
    group.amount = sumOf([group.amount ?? 0, amount])
    group.amounts[at] = amount
  }
  const ordered = largestFirst([...groups.values()], 'count')
  for (const { id } of ordered) if (!colours.has(id)) colours.set(id, colorArray[colours.size % colorArray.length]!)
  const amounts = ordered.flatMap(({ amount }) => amount ?? [])
  return {
    query,
    axis,
    before,
    groups: ordered.map(group => ({ ...group, colour: colours.get(group.id)! })),
    count: ordered.reduce((sum, { count }) => sum + count, 0),
    amount: amounts.length > 0 ? sumOf(amounts) : undefined,
  }
}
