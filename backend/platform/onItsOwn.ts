import { interruptible } from 'live/server/steps'

/**
 * For what nobody has asked for and nobody waits for, such as news of an exchange: where it fails, perhaps on a full disk,
 * the log has it, and everybody else works on.
 */
export function onItsOwn(work: () => void) {
  try {
    // Nobody would ask again.
    interruptible(false, work)
  } catch (error) {
    console.error(error)
  }
}
