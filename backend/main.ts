/*
 * Starts the backend with the settings of the environment, then tells on the console where it is
 * open and, at a first start, how to sign in. SIGINT or SIGTERM stops it in order before the
 * process ends.
 */
import { networkInterfaces } from 'node:os'
import { endWith } from './obstacles'
import { watchMemory } from './platform/memory'
import { settingsFrom } from './platform/settings'
import { startBackend } from './start'

async function main() {
  watchMemory()
  const settings = settingsFrom(process.env)
  const { url, isFirst, demoPassword, stop } = await startBackend(settings).catch(error => endWith(error, settings))

  console.log(`\n  Tolvan is open at ${url}`)
  if (settings.host === '0.0.0.0' && !settings.publicUrl) {
    const addresses = Object.values(networkInterfaces()).flatMap((found = []) => found)
    // The first IPv4 address that is not internal; without one, the line about the network is left
    // out.
    const own = addresses.find(({ family, internal }) => family === 'IPv4' && !internal)?.address
    if (own) console.log(`  Others in your network reach it at ${url.replace('localhost', own)}`)
    console.log('  Links in mails lead to this machine alone until you set PUBLIC_URL')
  }
  if (isFirst) {
    const password = demoPassword ? `${demoPassword} (it is shown only now)` : 'in DEMO_PASSWORD'
    console.log(`  Sign in as demo, manager or seller with the password ${password}`)
    console.log('  This is a demo company. To found one of your own: npm run company')
  }
  console.log()

  // A second signal of the same kind finds no listener any more and ends the process at once, even
  // if stop() hangs.
  for (const signal of ['SIGINT', 'SIGTERM'] as const)
    process.once(signal, async () => {
      await stop()
      process.exit(0)
    })
}

void main()
