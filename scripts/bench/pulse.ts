// Another browser that asks for a sign of life all the time: `pulse.ts URL…`. For each line that it is sent, it tells how
// long the slowest answer of each back-end has taken since the line before, in milliseconds.
import { createInterface } from 'node:readline'
import { setTimeout } from 'node:timers/promises'
import { encode } from 'live/wire'
import { WebSocket } from 'ws'
import { password } from './signIn'

const pause = 2

const heard = (socket: WebSocket, event: string) => new Promise(resolve => socket.once(event, resolve))

const pulses = await Promise.all(
  process.argv.slice(2).map(async url => {
    const socket = new WebSocket(`${url.replace('http', 'ws')}/live`)
    socket.on('close', () => process.exit(1))
    await heard(socket, 'open')
    // Of many visitors from one address, the back-end would end the oldest.
    socket.send(encode({ call: 1, name: 'login', args: ['newcomer', password] }))
    await heard(socket, 'message')
    return { socket, slowest: 0, latest: Promise.resolve() }
  }),
)

for (const pulse of pulses) void beat(pulse)
async function beat(pulse: (typeof pulses)[number]) {
  for (;;) {
    pulse.latest = ask(pulse)
    await pulse.latest
    await setTimeout(pause)
  }
}

async function ask(pulse: { socket: WebSocket; slowest: number }) {
  const asked = performance.now()
  pulse.socket.send('{"ping":1}')
  await heard(pulse.socket, 'message')
  pulse.slowest = Math.max(pulse.slowest, performance.now() - asked)
}

console.log('open')
for await (const _ of createInterface(process.stdin)) {
  // Whoever is waiting right now counts, too.
  await Promise.all(pulses.map(({ latest }) => latest))
  console.log(`slowest ${pulses.map(({ slowest }) => slowest.toFixed(1)).join(' ')}`)
  for (const pulse of pulses) pulse.slowest = 0
}
