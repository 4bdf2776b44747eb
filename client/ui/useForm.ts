import { type UseFormInput, type UseFormReturnType, useForm as useLibraryForm } from '@mantine/form'
import { useRef } from 'react'

/** The library's form, but what ties a field to it is the same function for good: `SteadyFields` goes by that. */
export function useForm<Typed extends object>(options: UseFormInput<Typed>): UseFormReturnType<Typed> {
  const form = useLibraryForm<Typed>(options)
  const ties = useRef(new Map<unknown, object>())
  return {
    ...form,
    getInputProps(name, more) {
      const props = form.getInputProps(name, more)
      if (!ties.current.has(name))
        ties.current.set(
          name,
          Object.fromEntries(Object.entries(props).filter(([, prop]) => typeof prop === 'function')),
        )
      return { ...props, ...ties.current.get(name) }
    },
  }
}
