import { z } from 'zod'

/**
 * What may be asked of the back-end, said once: the client's calls are type-checked against it, the back-end checks
 * every argument with it.
 */
export interface Method<Args extends z.ZodType = z.ZodType, Answer extends z.ZodType = z.ZodType> {
  args: Args
  answer: Answer
  /** Answered without a login too. */
  open?: boolean
}

export interface Publication<
  Args extends z.ZodType = z.ZodType,
  Lists extends Record<string, z.ZodType> = Record<string, z.ZodType>,
> {
  args: Args
  /** The local collections that it fills, the main one first. */
  lists: Lists
  /** Also for people whose account is not active yet or any more: they see a page that says so. */
  anyState?: boolean
}

const tuple = <Args extends z.ZodType[]>(args: [...Args]) => z.tuple(args as never) as unknown as z.ZodTuple<Args, null>

/** Arguments that several methods or publications take. */
export const sharedArgs = <Args extends z.ZodType[]>(...args: Args) => args

export const method = <Args extends z.ZodType[], Answer extends z.ZodType>(args: [...Args], answer: Answer) => ({
  args: tuple(args),
  answer,
})

/** A method that a visitor may call before he has signed in. */
export const openMethod = <Args extends z.ZodType[], Answer extends z.ZodType>(args: [...Args], answer: Answer) => ({
  ...method(args, answer),
  open: true as const,
})

/** The answer of a method that has nothing to tell. */
export const done = z.literal(true)

export const publication = <Args extends z.ZodType[], Lists extends Record<string, z.ZodType>>(
  args: [...Args],
  lists: Lists,
) => ({ args: tuple(args), lists })

export type ArgsOf<Entry extends { args: z.ZodType }> = Extract<z.input<Entry['args']>, unknown[]>
export type AnswerOf<Entry extends Method> = z.output<Entry['answer']>
export type ListsOf<Entry extends Publication> = { [Name in keyof Entry['lists']]: z.output<Entry['lists'][Name]>[] }
