// Everything that must hold before a change lands, side by side: types, style, unit tests and browser tests. With words,
// only the tests whose file has one of them in its path: `npm test -- lists`.
import { spawn } from 'node:child_process'
import { ensureChromium } from './chromium'

const words = process.argv.slice(2)
/** Told last, so that nobody has to look for them. */
const failures: string[] = []

function run(name: string, ...command: string[]): Promise<boolean> {
  return new Promise(resolve => {
    const started = Date.now()
    const child = spawn('npx', command, {
      env: { ...process.env, FORCE_COLOR: '0' },
      shell: process.platform === 'win32',
    })
    let output = ''
    const collect = (data: Buffer) => {
      output += data
    }
    child.stdout.on('data', collect)
    child.stderr.on('data', collect)
    child.on('close', code => {
      const seconds = ((Date.now() - started) / 1000).toFixed(1)
      if (code === 0) console.log(`\n── ${name}: ok (${seconds} s)\n${output.trim()}`)
      else failures.push(`\n── ${name}: FAILED (${seconds} s)\n${output.trim()}`)
      resolve(code === 0)
    })
  })
}

async function browserTests() {
  try {
    await ensureChromium()
  } catch (error) {
    failures.push(`\n── Chromium: FAILED\n${error}`)
    return false
  }
  const tests = ['playwright', 'test', ...words, ...(words.length > 0 ? ['--pass-with-no-tests'] : [])]
  return (await run('build', 'tsx', 'scripts/build.js')) && (await run('browser tests', ...tests))
}

const results = await Promise.all([
  run('types', 'tsc'),
  run('style', 'biome', 'check', '--error-on-warnings'),
  run('unit tests', 'vitest', 'run', ...words, ...(words.length > 0 ? ['--passWithNoTests'] : [])),
  browserTests(),
])
for (const failure of failures) console.log(failure)
process.exitCode = results.every(Boolean) ? 0 : 1
