const files = ['button_tiny', 'phoneRing', 'water_droplet_3'] as const

const sounds = new Map(
  files.map(name => {
    const sound = new Audio(`/sounds/${name}.wav`)
    sound.preload = 'auto'
    return [name as string, sound]
  }),
)

function play(name: (typeof files)[number]) {
  const sound = sounds.get(name)
  if (!sound) return
  sound.currentTime = 0
  // A browser stays silent until the person has clicked somewhere.
  sound.play().catch(() => {})
}

export const playEmailSound = () => play('button_tiny')
export const playNotificationSound = () => play('water_droplet_3')
