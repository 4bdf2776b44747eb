import { showAlert } from 'client/platform/alerts'
import { call } from 'client/platform/connection'
import { reasonOf } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { CallError } from 'live/CallError'
import { observable, runInAction } from 'mobx'
import { endpointsAt } from 'model/platform/endpoints'

type State = 'loading' | 'playing' | 'paused'

/** One recording sounds at a time, wherever it was started. */
const heard = observable({ id: '', state: undefined as State | undefined })
const show = (id = '', state?: State) => runInAction(() => Object.assign(heard, { id, state }))

const audio = new Audio()
/** The call whose recording is in it, at its beginning or wherever it was paused. */
let opened = ''
/** How far somebody had come with others before he started this one. */
const pausedAt = new Map<string, number>()
audio.onended = () => show()
// Headphones have a button for it, too.
audio.onpause = () => {
  if (heard.state === 'playing' && !audio.ended) show(heard.id, 'paused')
}

export const playerState = (id: string) => (id === heard.id ? heard.state : undefined)

export async function play(id: string) {
  const isMeant = () => heard.id === id
  show(id, 'loading')
  audio.pause()
  try {
    if (opened !== id) {
      const address = await addressOf(id)
      if (!isMeant()) return
      pausedAt.set(opened, audio.ended ? 0 : audio.currentTime)
      audio.src = address
      audio.currentTime = pausedAt.get(id) ?? 0
      opened = id
    }
    await audio.play()
    if (isMeant()) show(id, 'playing')
  } catch (error) {
    // Another one was started meanwhile, or the list was left.
    if (!isMeant()) return
    opened = ''
    show()
    showAlert('danger', problemIn(error))
  }
}

export const pause = () => audio.pause()

/** The next time it begins anew. */
export function stop(id: string) {
  if (heard.id !== id) return
  show()
  audio.pause()
  audio.currentTime = 0
}

/** Puts it among the downloads; the page stays. */
export async function download(id: string) {
  try {
    const link = document.createElement('a')
    link.href = `${await addressOf(id)}&download`
    link.click()
  } catch (error) {
    showAlert('danger', problemIn(error))
  }
}

const addressOf = async (id: string) =>
  endpointsAt('').Telephony_Service.HTTPFileEndpoint + (await call('get.recordHttpLink', id))

function problemIn(error: unknown): string {
  if (error instanceof CallError) return reasonOf(error)
  if (!(error instanceof DOMException)) throw error
  return t(error.name === 'NotSupportedError' ? 'noAudioSupportOnBrowser' : 'error')
}
