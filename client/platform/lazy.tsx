import { observable, runInAction, when } from 'mobx'
import { observer } from 'mobx-react-lite'
import { type ComponentType, type ReactNode, useEffect, useState } from 'react'
import { connection } from './connection'
import { PartBoundary } from './PartBoundary'

type Fetch<Name extends string, Props> = () => Promise<Record<Name, ComponentType<Props>>>
type Waiting = { waiting?: ReactNode }

/**
 * A part of a page whose code is fetched when it is first drawn, or before with `load`: `lazy(() => import('./Chart'),
 * 'Chart')`. Where that fails, the page around it stays.
 */
export function lazy<Name extends string, Props extends object>(fetch: Fetch<Name, Props>, name: Name) {
  const Code = lazyPage(fetch, name)
  return Object.assign(
    (props: Props & Waiting) => (
      <PartBoundary {...(props as object)}>
        <Code {...props} />
      </PartBoundary>
    ),
    { load: Code.load },
  )
}

/**
 * The same for what fills the page: whoever draws it catches what fails. React's own `lazy` holds back what has arrived
 * until the sign of waiting has been seen for 300 ms, even when the code was there all along.
 */
export function lazyPage<Name extends string, Props extends object>(fetch: Fetch<Name, Props>, name: Name) {
  const code = observable.box<ComponentType<Props>>(undefined, { deep: false })

  async function load() {
    // Some browsers ask only once for a module: one that could not be fetched would be missing until the next reload.
    const isReachable = () => when(() => !connection.isLost)
    await isReachable()
    const { [name]: arrived } = await fetch().catch(async () => {
      await new Promise(resolve => setTimeout(resolve, 1000))
      await isReachable()
      return fetch()
    })
    runInAction(() => code.set(arrived))
  }

  const Lazy = observer(({ waiting, ...props }: Props & Waiting) => {
    const [failed, setFailed] = useState<{ error: unknown }>()
    useEffect(() => void load().catch(error => setFailed({ error })), [])
    if (failed) throw failed.error
    const Loaded = code.get()
    return Loaded ? <Loaded {...(props as unknown as Props)} /> : waiting
  })
  return Object.assign(Lazy, { load })
}
