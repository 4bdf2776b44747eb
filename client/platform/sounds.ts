/**
 * A sound that plays at any time, whatever happens then. Safari plays only what a press has loaded, so the next one does it
 * for all of them, also in the page around the softphone's.
 */
export function sound(name: 'button_tiny' | 'phoneRing' | 'water_droplet_3') {
  const audio = Object.assign(new Audio(), { preload: 'none', src: `/sounds/${name}.mp3` })
  const wake = () => {
    if (!audio.paused) return
    audio.preload = 'auto'
    audio.load()
  }
  for (const page of new Set([window, window.parent]))
    for (const press of ['click', 'keydown']) page.addEventListener(press, wake, { capture: true, once: true })
  return audio
}

export async function play(audio: HTMLAudioElement) {
  audio.currentTime = 0
  // A browser stays silent until the person has clicked somewhere.
  await audio.play().catch(() => {})
}
