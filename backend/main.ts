import { settingsFrom } from './settings'
import { startBackend } from './start'

const settings = settingsFrom(process.env)

const { url, demoPassword, stop } = await startBackend(settings).catch(error => {
  if (error.code !== 'EADDRINUSE') throw error
  console.error(`Port ${settings.port} is taken. Choose another one, e.g. PORT=${settings.port + 1} npm start`)
  process.exit(1)
})

console.log(`\n  Tolvan is open at ${url}`)
if (demoPassword)
  console.log(`  Sign in as demo, manager or seller with the password ${demoPassword} (it is shown only now)`)
console.log()

for (const signal of ['SIGINT', 'SIGTERM'] as const)
  process.once(signal, async () => {
    await stop()
    process.exit(0)
  })
