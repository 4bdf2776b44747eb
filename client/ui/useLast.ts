import { useState } from 'react'

/** While there is no value, the last one that was there. */
export function useLast<Value>(value: Value | undefined): Value | undefined {
  const [last, setLast] = useState(value)
  if (value !== undefined && value !== last) setLast(value)
  return value ?? last
}

/** Whether it is so, or has been before. */
export const useEver = (isSo: boolean) => !!useLast(isSo || undefined)
