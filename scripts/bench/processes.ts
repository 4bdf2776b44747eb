import { type ChildProcessByStdio, spawn } from 'node:child_process'
import type { Readable, Writable } from 'node:stream'
import { env } from './surroundings'

export type Started = ChildProcessByStdio<Writable, Readable, null>

// None stays behind when a measure fails.
const running = new Set<Started>()
process.once('exit', () => {
  for (const child of running) child.kill()
})

/** The back-end as `npm start` runs it. */
export const backendFile = 'scripts/start.js'

/** Starts another process of this system, and waits for the line that says it is ready. */
export async function start(file: string, args: string[], ready: RegExp, dataDir = env.DATA_DIR) {
  const child = spawn(process.execPath, [...(file === backendFile ? [] : ['--import', 'tsx']), file, ...args], {
    env: { ...env, DATA_DIR: dataDir },
    stdio: ['pipe', 'pipe', 'inherit'],
  })
  running.add(child)
  return { child, line: await nextLine(child, ready) }
}

/** What the pattern finds in the next output that has it. */
export function nextLine(child: Started, wanted: RegExp): Promise<string> {
  return new Promise((resolve, reject) => {
    const ended = () => reject(new Error('A measured process has ended'))
    child.once('exit', ended)
    child.stdout.on('data', function listen(data) {
      const [found] = wanted.exec(String(data)) ?? []
      if (found === undefined) return
      child.stdout.off('data', listen)
      child.off('exit', ended)
      resolve(found)
    })
  })
}

/** Ends it as somebody does at the keyboard, and waits until its folder is free. */
export async function end(child: Started) {
  const ended = new Promise(resolve => child.once('exit', resolve))
  child.kill()
  await ended
  running.delete(child)
}
