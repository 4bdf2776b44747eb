import { observable, runInAction, when } from 'mobx'
import { observer } from 'mobx-react-lite'
import { type ComponentType, type ReactNode, useEffect, useState } from 'react'
import { connection } from './connection'

/**
 * A component whose code is fetched when it is first drawn, or before with `load`: `lazy(() => import('./Chart'), 'Chart')`.
 * React's own `lazy` holds back what has arrived until the sign of waiting has been seen for 300 ms, even when the code was
 * there all along.
 */
export function lazy<Name extends string, Props extends object>(
  fetch: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
) {
  const code = observable.box<ComponentType<Props>>(undefined, { deep: false })

  async function load() {
    // A browser asks only once for a module: one that could not be fetched would be missing until the next reload.
    await when(() => !connection.isLost)
    const { [name]: arrived } = await fetch()
    runInAction(() => code.set(arrived))
  }

  const Lazy = observer(({ waiting, ...props }: Props & { waiting?: ReactNode }) => {
    const [failed, setFailed] = useState<{ error: unknown }>()
    useEffect(() => void load().catch(error => setFailed({ error })), [])
    if (failed) throw failed.error
    const Loaded = code.get()
    return Loaded ? <Loaded {...(props as unknown as Props)} /> : waiting
  })
  return Object.assign(Lazy, { load })
}
