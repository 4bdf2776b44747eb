/*
 * Prepares two sounds once at module load and plays them on demand.
 */
import { play, sound } from 'client/platform/sounds'

const email = sound('button_tiny')
const notification = sound('water_droplet_3')

export const playEmailSound = () => void play(email)
export const playNotificationSound = () => void play(notification)
