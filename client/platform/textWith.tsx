import { Fragment, type ReactNode } from 'react'
import { textOf } from './texts'

/** No text has it. */
const mark = '\uE000'

/** A text with links or other elements at its places: `textWith('actions.lead.add', { object: <Link … /> })`. */
export function textWith(
  key: string,
  places: Record<string, ReactNode>,
  values: { gender?: 'male' | 'female'; count?: number } = {},
): ReactNode[] {
  const nodes = Object.values(places)
  const marked = Object.fromEntries(Object.keys(places).map((name, index) => [name, mark + index + mark]))
  return textOf(key, { ...values, ...marked })
    .split(mark)
    .map((part, index) => <Fragment key={index}>{index % 2 === 0 ? part : nodes[Number(part)]}</Fragment>)
}
