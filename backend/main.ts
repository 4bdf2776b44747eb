import { settingsFrom } from './settings'
import { startBackend } from './start'

const { url, demoPassword, stop } = await startBackend(settingsFrom(process.env))

console.log(`\n  Tolvan is open at ${url}`)
if (demoPassword)
  console.log(`  Sign in as demo, manager or seller with the password ${demoPassword} (it is shown only now)`)
console.log()

for (const signal of ['SIGINT', 'SIGTERM'] as const)
  process.once(signal, async () => {
    await stop()
    process.exit(0)
  })
