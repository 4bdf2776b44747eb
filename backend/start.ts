import type { AddressInfo } from 'node:net'
import { Backend } from './backend'
import { foundDemoCompany } from './demo/company'
import { startHttp } from './http'
import type { Settings } from './settings'

export interface Running {
  backend: Backend
  url: string
  /** The demo people's password, when this start made them. */
  demoPassword?: string
  stop(): Promise<void>
}

export async function startBackend(settings: Settings): Promise<Running> {
  const backend = new Backend(settings)
  const demoPassword = backend.store.isEmpty ? await foundDemoCompany(backend) : undefined
  const http = await startHttp(backend)
  const { port } = http.server.address() as AddressInfo
  const url = `http://${settings.host === '0.0.0.0' ? 'localhost' : settings.host}:${port}`
  backend.publicUrl = settings.publicUrl ?? url
  return {
    backend,
    url,
    demoPassword,
    async stop() {
      await http.close()
      backend.store.close()
    },
  }
}
