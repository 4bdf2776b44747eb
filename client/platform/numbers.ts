import { formatBytes } from 'model/files/files'
import {
  addCommaAfter3Number,
  plainAmount,
  plainCents,
  readAmount as readAmountIn,
  showAmount,
  showCents,
} from 'model/platform/prices'
import { language } from './texts'

/** Numbers as the interface language writes them. */
export const numberText = (number: number) => addCommaAfter3Number(number, language.current)

/** Money, with two decimals wherever it has cents. */
export const amountText = (amount: number | undefined) => showAmount(amount, language.current)

/** The same for columns and sums, always with its cents. */
export const centsText = (amount: number | undefined) => showCents(amount, language.current)

/** The amount that somebody typed, as the interface language writes it. */
export const readAmount = (text: string) => readAmountIn(text, language.current)

/** Money for a field where somebody may change it; `readAmount` reads it again. */
export const typedAmount = (amount?: number) => plainAmount(amount, language.current)

/** The same for fields below each other, always with its cents. */
export const typedCents = (amount?: number) => plainCents(amount, language.current)

/** The size of a file. */
export const sizeText = (bytes: number, decimals?: number) => formatBytes(bytes, decimals, language.current)
