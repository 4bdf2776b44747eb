import { ActionIcon } from '@mantine/core'
import { useFullscreenElement } from '@mantine/hooks'
import { IconMaximize } from '@tabler/icons-react'
import { isIphoneIpadIpod, useMedia } from 'client/platform/device'
import { t } from 'client/platform/texts'
import { useEffect } from 'react'

/** Lets something fill the whole screen, e.g. one on the wall: give `place` to its element, and people the button. */
export function useFullScreen(id = 'fullscreenContainer') {
  const { ref, toggle, fullscreen } = useFullscreenElement<HTMLDivElement>()
  // A narrower window has no room for more than what one needs.
  const isWide = useMedia('(min-width: 1021px)')
  useEffect(() => (fullscreen ? stayAwake() : undefined), [fullscreen])

  return {
    isFull: fullscreen,
    place: { ref, id, className: fullscreen ? 'fullscreenContainerColor' : '' },
    button: isWide && document.fullscreenEnabled && !isIphoneIpadIpod() && (
      <ActionIcon
        id="request"
        variant="default"
        size={32}
        className="buttonFullscreen"
        title={t('addon.tam_ekran')}
        aria-label={t('addon.tam_ekran')}
        onClick={toggle}
      >
        <IconMaximize />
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
