import type { UseFormReturnType } from '@mantine/form'
import { now } from 'client/platform/clock'
import { dateText } from 'client/ui/dateText'
import { isSame } from 'live/merge'
import { computed } from 'mobx'
import { useEffect, useRef } from 'react'

/**
 * Colleagues may change a record while its form is open: fields that nobody has touched show what is `stored` then. What
 * somebody has typed stays. `onFollow` hears which fields changed.
 */
export function useFollowing<Typed extends object>(
  form: UseFormReturnType<Typed>,
  stored: Typed,
  onFollow: ((names: readonly (keyof Typed)[]) => void) | undefined,
) {
  const shown = useRef(stored)
  useEffect(() => {
    if (!onFollow) return
    const isUntouched = (name: keyof Typed & string) =>
      !form.isDirty(name) || isSame(form.getValues()[name], stored[name])
    const changed = (Object.keys(stored) as (keyof Typed & string)[]).filter(
      name => !isSame(shown.current[name], stored[name]) && isUntouched(name),
    )
    if (changed.length === 0) return
    const fresh = Object.fromEntries(changed.map(name => [name, stored[name]])) as Partial<Typed>
    shown.current = { ...shown.current, ...fresh }
    form.setInitialValues({ ...form.getInitialValues(), ...fresh })
    for (const name of changed) form.setFieldValue(name, stored[name] as never)
    onFollow(changed)
  })
}

const today = computed(() => dateText(new Date(now())))

/**
 * People leave forms open overnight: a date that starts with today, and that nobody has touched, is that of the new day. One
 * that was typed stays; once it is given up, the new day takes its place. What is being sent, or waits to be sent again,
 * stays as it is until then.
 */
export function useToday<Typed extends object>(form: UseFormReturnType<Typed>, start: Typed, isSending: () => boolean) {
  const day = today.get()
  const last = useRef(day)
  useEffect(() => {
    if (last.current === day || isSending()) return
    const dates = (Object.keys(start) as (keyof Typed & string)[]).filter(
      name => start[name] === day && form.getInitialValues()[name] === last.current,
    )
    const untouched = dates.filter(name => !form.isDirty(name))
    last.current = day
    form.setInitialValues({ ...form.getInitialValues(), ...Object.fromEntries(dates.map(name => [name, day])) })
    for (const name of untouched) form.setFieldValue(name, day as never)
  })
}
