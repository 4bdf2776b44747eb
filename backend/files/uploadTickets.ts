import type { Me } from 'backend/platform/me'
import { isSameSecret, type Vault } from 'backend/platform/secrets'
import type { AnnouncedFile } from 'model/files/fileMethods'

const validFor = 60 * 60_000

/** What somebody may send, in the back-end's own hand: the upload itself knows no login. */
export interface UploadTicket extends AnnouncedFile {
  userId: string
  until: number
}

const mark = (vault: Vault, text: string) => vault.sign(`upload ${text}`)

export function newTicket(me: Me, file: AnnouncedFile): string {
  const ticket: UploadTicket = { ...file, userId: me.id, until: Date.now() + validFor }
  const text = Buffer.from(JSON.stringify(ticket)).toString('base64url')
  return `${text}.${mark(me.backend.vault, text)}`
}

export function readTicket(vault: Vault, shown: string | null | undefined): UploadTicket | undefined {
  const [text = '', signature] = shown?.split('.') ?? []
  return isSameSecret(signature, mark(vault, text)) ? JSON.parse(Buffer.from(text, 'base64url').toString()) : undefined
}
