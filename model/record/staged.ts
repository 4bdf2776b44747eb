/** What tells where a deal or a project stands. */
export const progress = { _id: true, budget: true, currency: true, pipe: true, line: true, status: true } as const
