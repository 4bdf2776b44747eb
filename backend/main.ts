import { endWith } from './obstacles'
import { watchMemory } from './platform/memory'
import { settingsFrom } from './platform/settings'
import { startBackend } from './start'

async function main() {
  watchMemory()
  const settings = settingsFrom(process.env)
  const { url, isFirst, demoPassword, stop } = await startBackend(settings).catch(error => endWith(error, settings))

  console.log(`\n  Tolvan is open at ${url}`)
  if (isFirst) {
    const password = demoPassword ? `${demoPassword} (it is shown only now)` : 'in DEMO_PASSWORD'
    console.log(`  Sign in as demo, manager or seller with the password ${password}`)
    console.log('  This is a demo company. To found one of your own: npm run company')
  }
  console.log()

  for (const signal of ['SIGINT', 'SIGTERM'] as const)
    process.once(signal, async () => {
      await stop()
      process.exit(0)
    })
}

void main()
