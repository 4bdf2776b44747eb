import {
  createCipheriv,
  createDecipheriv,
  createHash,
  createHmac,
  randomBytes,
  scrypt,
  timingSafeEqual,
} from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { promisify } from 'node:util'
import { Turns } from './turns'

const derive = promisify<string, Buffer, number, Buffer>(scrypt)

/**
 * Whoever checks or sets a password for somebody waits for his turn here. Both are slow on purpose, and the threads that
 * are left free pack and unpack everybody's messages. The line has place for more than strangers guess from: somebody who
 * knows his password waits for some seconds, and is not sent away.
 */
export const passwordTurns = new Turns(2, 3_000)

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16)
  return `${salt.toString('base64url')}.${(await derive(password, salt, 32)).toString('base64url')}`
}

/** Takes as long for an account without a password, so that the time does not tell which accounts exist. */
export async function isPassword(password: string, hash = 'AAAAAAAAAAAAAAAAAAAAAA.'): Promise<boolean> {
  const [salt = '', expected = ''] = hash.split('.')
  const found = await derive(password, Buffer.from(salt, 'base64url'), 32)
  const wanted = Buffer.from(expected, 'base64url')
  return wanted.length === found.length && timingSafeEqual(found, wanted)
}

export const newToken = () => randomBytes(32).toString('base64url')

/** Tokens are long and random: a plain hash is enough to make a stolen database useless. */
export const hashToken = (token: string) => createHash('sha256').update(token).digest('base64url')

/** Takes as long wherever two differ, so that nobody finds out a secret letter by letter. */
export const isSameSecret = (a = '', b = '') => timingSafeEqual(Buffer.from(hashToken(a)), Buffer.from(hashToken(b)))

/** Keeps secrets readable for us only: what lies in the database is of no use without the key. */
export interface Vault {
  lock(secret: string): string
  unlock(stored: string): string
  /** A mark that only this back-end can make. */
  sign(text: string): string
}

/** Tells a locked text from one that was stored before its field became a secret: the next change locks that too. */
const lockedMark = 'locked:'

export function openVault(key: Buffer): Vault {
  return {
    lock(secret) {
      const start = randomBytes(12)
      const cipher = createCipheriv('aes-256-gcm', key, start)
      const body = Buffer.concat([cipher.update(secret, 'utf8'), cipher.final()])
      return lockedMark + Buffer.concat([start, cipher.getAuthTag(), body]).toString('base64url')
    },
    unlock(stored) {
      if (!stored.startsWith(lockedMark)) return stored
      const bytes = Buffer.from(stored.slice(lockedMark.length), 'base64url')
      try {
        const decipher = createDecipheriv('aes-256-gcm', key, bytes.subarray(0, 12))
        decipher.setAuthTag(bytes.subarray(12, 28))
        return Buffer.concat([decipher.update(bytes.subarray(28)), decipher.final()]).toString('utf8')
      } catch (cause) {
        throw Object.assign(new Error('Locked with another key', { cause }), { code: 'OTHER_KEY' })
      }
    },
    sign: text => createHmac('sha256', key).update(text).digest('base64url'),
  }
}

/** The key comes from the environment, else from a file that only its owner reads. */
export function vaultKey(secretKey?: string, file?: string): Buffer {
  if (secretKey) return createHash('sha256').update(secretKey).digest()
  if (!file) return randomBytes(32)
  if (!existsSync(file)) {
    mkdirSync(dirname(file), { recursive: true, mode: 0o700 })
    try {
      writeFileSync(file, randomBytes(32).toString('base64url'), { mode: 0o600, flag: 'wx' })
    } catch (error) {
      // Somebody else has begun in the same folder at the same moment.
      if ((error as { code: string }).code !== 'EEXIST') throw error
    }
  }
  return Buffer.from(readFileSync(file, 'utf8').trim(), 'base64url')
}
