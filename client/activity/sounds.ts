type Sound = 'button_tiny' | 'phoneRing' | 'water_droplet_3'

const sounds = new Map<Sound, HTMLAudioElement>()

/** A sound is fetched when it is first played. */
function play(name: Sound) {
  const sound = sounds.get(name) ?? new Audio(`/sounds/${name}.mp3`)
  sounds.set(name, sound)
  sound.currentTime = 0
  // A browser stays silent until the person has clicked somewhere.
  sound.play().catch(() => {})
}

export const playEmailSound = () => play('button_tiny')
export const playNotificationSound = () => play('water_droplet_3')
