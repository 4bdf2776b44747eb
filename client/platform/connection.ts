import { Connection, type Kept, type Subscription } from 'live/client/Connection'
import type { Document } from 'live/selector'
import { makeAutoObservable, runInAction, when } from 'mobx'
import type { Methods, Publications } from 'model/api'
import type { AnswerOf, ArgsOf, ListsOf, Publication } from 'model/platform/contract'
import { useEffect, useState } from 'react'
import { collectionNamed } from './collections'
import { mayRowsMove } from './hand'
import { resumeLogin } from './login'

declare global {
  interface Window {
    /** index.html opens it while the scripts arrive. */
    firstSocket?: WebSocket
  }
}
const { protocol, host } = window.location

export const connection = new Connection({
  url: `${protocol === 'https:' ? 'wss' : 'ws'}://${host}/live`,
  socket: window.firstSocket,
  collection: collectionNamed,
  resume: resumeLogin,
  // Another tab may have signed in anew since. A connection that is lost meanwhile tries again by itself.
  signedOut: reason => void resumeLogin(connection, reason).catch(() => {}),
  mayMove: mayRowsMove,
})

/** Asks the back-end for something; a refusal is thrown as a CallError. */
export function call<Name extends keyof Methods>(name: Name, ...args: ArgsOf<Methods[Name]>) {
  return connection.call(name, args) as Promise<AnswerOf<Methods[Name]>>
}

/** Where the connection is lost, tries once more and not only when its time comes. */
export async function reachNow() {
  if (!connection.isLost) return
  connection.reconnect()
  await when(() => connection.status !== 'connecting')
}

type DocumentOf<Entry> = Entry extends Publication ? ListsOf<Entry>[keyof ListsOf<Entry>][number] : never

/**
 * Holds a subscription for as long as the screen stands. Other arguments make a new one; until that is ready, the old
 * documents stay. `false` in place of the name asks for nothing. Read the result inside an `observer`.
 */
export function useSubscription<Name extends keyof Publications>(
  name: Name | false,
  ...args: ArgsOf<Publications[Name]>
) {
  const [feed] = useState(() => new Feed<DocumentOf<Publications[Name]>>())
  const wanted = JSON.stringify([name, args])
  useEffect(() => feed.turnTo(name, args), [wanted])
  useEffect(() => () => feed.turnTo(false), [])
  return feed
}

/**
 * For a list whose rows people press: while somebody works among them they keep their places, and change only in what they
 * say. `keepStill` comes from its subscription.
 */
export function useStillRows(keepStill: (kept: Kept) => void, kept: Kept = 'places') {
  useEffect(() => {
    keepStill(kept)
    return () => keepStill(false)
  }, [keepStill, kept])
}

class Feed<Doc> {
  #next?: Subscription
  #kept: Kept = false
  private shown?: Subscription
  /** The documents of earlier arguments still stand while the new ones are on their way. */
  isChanging = false

  constructor() {
    makeAutoObservable<this, 'shown'>(this, { shown: true }, { autoBind: true })
  }

  get ready() {
    return this.shown?.ready ?? false
  }

  get error() {
    return this.shown?.error
  }

  /** Changes when documents come or go by themselves, so that there may be more or fewer in all. */
  get moves() {
    return this.shown?.moves ?? 0
  }

  /** What this subscription brought to its main collection, in its order. */
  get docs(): Doc[] {
    return (this.shown?.documents() ?? []) as Doc[]
  }

  /** What the publication has put into another collection. */
  documents<Other extends Document>(collection: string): Other[] {
    return (this.shown?.documents(collection) ?? []) as Other[]
  }

  keepStill(kept: Kept) {
    this.#kept = kept
    this.shown?.keep(this, kept)
  }

  turnTo(name: string | false, args: unknown[] = []) {
    this.#next?.stop()
    this.#next = undefined
    if (name === false) return this.#show(undefined)
    const next = connection.subscribe(name, args)
    if (!this.shown) return this.#show(next)
    this.#next = next
    this.isChanging = true
    when(
      () => next.ready,
      () => {
        if (this.#next !== next) return
        this.#next = undefined
        runInAction(() => this.#show(next))
      },
    )
  }

  #show(subscription: Subscription | undefined) {
    this.shown?.keep(this, false)
    this.shown?.stop()
    this.shown = subscription
    subscription?.keep(this, this.#kept)
    this.isChanging = false
  }
}
