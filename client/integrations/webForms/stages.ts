import { openStages } from 'client/record/pipelines'

/** The stages of one pipeline where deals can begin. */
export const firstStages = (pipeline: string, current?: string) =>
  openStages('deal', current)
    .filter(({ ofGroup }) => ofGroup?.id === pipeline)
    .map(({ value, label }) => ({ value, label }))
