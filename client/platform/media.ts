/**
 * Conditions of the window that several screens share, for styles as `@media (--narrow)`. A phone held sideways is low, a
 * notebook is low too, but wide.
 */
export const media = {
  narrow: '(max-width: 500px), ((max-height: 590px) and (max-width: 960px))',
}
