import { useMedia, useWidth, type Width } from 'client/platform/device'
import { useEffect, useState } from 'react'

/** `full` has words, `icons` stands at the edge of the window, `bottom` runs along it on a phone. */
export type MenuForm = 'full' | 'icons' | 'bottom'

/**
 * The form that the window has room for. Where there is room for both, the person may choose (`toggle`); the choice
 * holds until the window asks for another form.
 */
export function useMenuForm(): { form: MenuForm; toggle?: () => void } {
  const width = useWidth()
  const isSmall = useMedia('(max-width: 768px)')
  const [choice, setChoice] = useState<{ width: Width; form: MenuForm }>()

  const fitting = width === 'wide' ? 'full' : width === 'medium' ? 'icons' : 'bottom'
  const isChoice = width !== 'narrow' && !isSmall
  const form = isChoice && choice?.width === width ? choice.form : fitting

  useEffect(() => {
    document.body.classList.toggle('mini-navbar', form === 'icons')
    return () => document.body.classList.remove('mini-navbar')
  }, [form])

  return isChoice ? { form, toggle: () => setChoice({ width, form: form === 'full' ? 'icons' : 'full' }) } : { form }
}
