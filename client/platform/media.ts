const heldSideways = '((max-height: 590px) and (max-width: 960px) and (pointer: coarse))'

/**
 * Conditions of the window that several screens share, for styles as `@media (--narrow)`. A phone held sideways is low, a
 * notebook is low too, but wide; so is an enlarged page, which has a mouse.
 */
export const media = {
  narrow: `(max-width: 500px), ${heldSideways}`,
  /** There is no room for two columns with panels. */
  single: `(max-width: 768px), ${heldSideways}`,
  /** There is room for them. */
  double: `(min-width: 769px) and (not ${heldSideways})`,
}
