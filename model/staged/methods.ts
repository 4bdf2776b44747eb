import { done, method } from 'model/platform/contract'
import { anyText, ChosenId, Id, longest, ManyIds, OptionalId, record } from 'model/platform/schema'
import { z } from 'zod'

// How deals and projects are asked to go on; each kind has names of its own for it.

/** A stage and its pipeline, the record, and the stage where it was seen. */
export const toStage = method([record({ pipe: Id, line: Id }), Id, OptionalId], done)
/** The record, and a stage of the pipeline where it stands. */
export const toNextStage = method([Id, Id], done)
/** The same from a board: the ids of the stage's cards as they should lie, the moved one among them. */
export const toPlace = method([Id, Id, ManyIds], done)
/** The record, the reason and more about it; `true` when it has failed before, and only the reason changes. */
export const fail = method([Id, ChosenId, anyText({ max: longest.note }), z.boolean().optional()], done)
/** The record, and the status that is taken back. */
export const reopen = method([Id, z.boolean()], done)
