import { createChallenge, randomInt, verifySolution } from 'altcha-lib'
import { deriveKey } from 'altcha-lib/algorithms/pbkdf2'
import { isSameSecret, type Vault } from 'backend/platform/secrets'
import { Turns } from 'backend/platform/turns'

const secretsOf = (vault: Vault) => ({
  hmacSignatureSecret: vault.sign('captcha'),
  hmacKeySignatureSecret: vault.sign('captcha keys'),
})

const minutesToSolve = 10
/** Where the browser offers no cryptography (plain http beyond this machine), waiting proves some patience. */
const secondsToWait = 15
/** No ticket takes longer: thousands that somebody fetches must not keep his whole office out. */
const mostSecondsToWait = 120

/** Challenges that were used already, until they are too old anyway. */
const spent = new Map<string, number>()

/** The moment from which on the latest ticket of an address counts. */
const lines = new Map<string, number>()

/** To make one is slow on purpose too: whoever fetches them without end waits for them, and nobody else does. */
const turns = new Turns(1, 1_000)

export const newChallenge = (vault: Vault, address: string) =>
  turns.take(address, () =>
    createChallenge({
      algorithm: 'PBKDF2/SHA-256',
      cost: 5_000,
      counter: randomInt(1_000, 3_000),
      deriveKey,
      expiresAt: new Date(Date.now() + minutesToSolve * 60_000),
      ...secretsOf(vault),
    }),
  )

/** The tickets of one address count one after the other. No ticket: ask again after that time. */
export function newWait(vault: Vault, address: string): { seconds: number; ticket?: string } {
  const now = Date.now()
  for (const [other, from] of lines) if (from < now) lines.delete(other)
  const from = Math.max(now, lines.get(address) ?? 0) + secondsToWait * 1000
  const seconds = Math.ceil((from - now) / 1000)
  if (seconds > mostSecondsToWait) return { seconds: secondsToWait }
  lines.set(address, from)
  const ticket = `${from}.${Math.random().toString(36).slice(2)}`
  return { seconds, ticket: `wait.${ticket}.${vault.sign(`wait ${ticket}`)}` }
}

/** Each challenge counts once. */
export async function isSolved(vault: Vault, solution: string): Promise<boolean> {
  const challenge = solution.startsWith('wait.') ? waitedFor(vault, solution) : await workedOut(vault, solution)
  for (const [old, time] of spent) if (time < Date.now() - minutesToSolve * 60_000) spent.delete(old)
  if (!challenge || spent.has(challenge)) return false
  spent.set(challenge, Date.now())
  return true
}

function waitedFor(vault: Vault, solution: string): string | undefined {
  const [, from = '', chance = '', signature] = solution.split('.')
  const age = Date.now() - Number(from)
  const isOurs = isSameSecret(signature, vault.sign(`wait ${from}.${chance}`))
  return isOurs && age >= 0 && age < minutesToSolve * 60_000 ? signature : undefined
}

async function workedOut(vault: Vault, payload: string): Promise<string | undefined> {
  try {
    const { challenge, solution } = JSON.parse(Buffer.from(payload, 'base64').toString('utf8'))
    const { verified } = await verifySolution({ challenge, solution, deriveKey, ...secretsOf(vault) })
    return verified ? String(challenge.signature) : undefined
  } catch {
    return undefined
  }
}
