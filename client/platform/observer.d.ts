import type { ReactNode } from 'react'

declare module 'mobx-react-lite/dist/observer.js' {
  /** The library's own type forgets the type parameters of a component. */
  export function observer<Props extends object>(component: (props: Props) => ReactNode): (props: Props) => ReactNode
}
