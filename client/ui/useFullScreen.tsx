import { ActionIcon } from '@mantine/core'
import { IconMaximize } from '@tabler/icons-react'
import { isIphoneIpadIpod, useMedia } from 'client/platform/device'
import { t } from 'client/platform/texts'
import { useEffect, useRef, useState } from 'react'

/** Lets something fill the whole screen, e.g. one on the wall: give `place` to its element, and people the button. */
export function useFullScreen() {
  const element = useRef<HTMLDivElement>(null)
  const [isFull, setFull] = useState(false)
  useEffect(() => {
    const follow = () => setFull(!!element.current && document.fullscreenElement === element.current)
    document.addEventListener('fullscreenchange', follow)
    return () => document.removeEventListener('fullscreenchange', follow)
  }, [])
  const isWide = useMedia('(min-width: 1021px)')
  useEffect(() => (isFull ? stayAwake() : undefined), [isFull])

  return {
    isFull,
    place: { ref: element, id: 'fullscreenContainer', className: isFull ? 'fullscreenContainerColor' : '' },
    // A narrower window has no room for more than what one needs.
    button: isWide && document.fullscreenEnabled && !isIphoneIpadIpod() && (
      <ActionIcon
        id="request"
        variant="default"
        size={32}
        className="buttonFullscreen"
        title={t('addon.tam_ekran')}
        aria-label={t('addon.tam_ekran')}
        onClick={() => void element.current!.requestFullscreen()}
      >
        <IconMaximize size={16} stroke={1.75} />
      </ActionIcon>
    ),
  }
}

/** Nobody touches a screen on the wall, and it would go dark. The browser lets go whenever the page is out of sight. */
function stayAwake() {
  let lock: WakeLockSentinel | undefined
  const hold = async () => {
    if (document.visibilityState === 'visible')
      lock = await navigator.wakeLock?.request('screen').catch(() => undefined)
  }
  void hold()
  document.addEventListener('visibilitychange', hold)
  return () => {
    document.removeEventListener('visibilitychange', hold)
    void lock?.release()
  }
}
