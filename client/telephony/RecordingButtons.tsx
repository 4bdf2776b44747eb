/*
 * Draws the play or pause, stop and download buttons for one call's recording. What is playing is
 * not kept here: each row asks the shared player by call id, and as an observer it draws itself
 * anew when the player goes on to another call. The wait for a download is the row's own state.
 */
import { Loader } from '@mantine/core'
import { type Icon, IconDownload, IconPlayerPause, IconPlayerPlay, IconPlayerStop } from '@tabler/icons-react'
import { type TextKey, t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import styles from './RecordingButtons.module.css'
import * as player from './recordingPlayer'

interface RecordingButtonsProps {
  callId: string
  partner: string
  hasRecording: boolean
}

/**
 * Plays what was said. It stops when its row goes: with another page, another search, or the list. Its buttons are plain
 * ones, since a list has dozens of them.
 */
export const RecordingButtons = observer(function RecordingButtons({
  callId,
  partner,
  hasRecording,
}: RecordingButtonsProps) {
  const [isFetching, setFetching] = useState(false)
  const state = player.playerState(callId)
  // The cleanup also runs when callId changes, with the old id. The player ignores a stop for a
  // call it is not on, so a row that goes leaves another row's sound alone.
  useEffect(() => () => player.stop(callId), [callId])

  async function download() {
    setFetching(true)
    await player.download(callId)
    setFetching(false)
  }
  // A busy button loses its handler but is not disabled, so it keeps the focus while a second
  // click does nothing.
  const button = (known: string, text: TextKey, Picture: Icon, act: () => unknown, isBusy = false) => (
    <button
      type="button"
      id={known + callId}
      className={known}
      title={t(text)}
      aria-label={`${t(text)}: ${partner}`}
      disabled={!hasRecording}
      aria-busy={isBusy}
      onClick={isBusy ? undefined : act}
    >
      {isBusy ? <Loader size={16} color="gray" /> : <Picture />}
    </button>
  )
  return (
    <span className={styles.buttons} data-playing={state === 'playing' || undefined}>
      {state === 'playing'
        ? button('pauseSound', 'telephony.pause', IconPlayerPause, player.pause)
        : button('getRecording', 'telephony.play', IconPlayerPlay, () => player.play(callId), state === 'loading')}
      {(state === 'playing' || state === 'paused') &&
        button('stopSound', 'telephony.stop', IconPlayerStop, () => player.stop(callId))}
      {button('downloadAudio', 'telephony.download', IconDownload, download, isFetching)}
    </span>
  )
})
