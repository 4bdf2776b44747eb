/*
 * Packs an announced file, its sender and an end one hour ahead into a ticket made with the vault,
 * and reads it back. Uploads carry it in their metadata, where it stands in for a login.
 */
import type { Me } from 'backend/platform/me'
import type { Vault } from 'backend/platform/secrets'
import { newTicket, readTicket } from 'backend/platform/tickets'
import type { AnnouncedFile } from 'model/files/fileMethods'

const validFor = 60 * 60_000

/** What somebody may send: the upload itself knows no login. */
interface UploadTicket extends AnnouncedFile {
  userId: string
  until: number
}

export const newUploadTicket = (me: Me, file: AnnouncedFile): string =>
  newTicket(me.backend.vault, 'upload', { ...file, userId: me.id, until: Date.now() + validFor } satisfies UploadTicket)

export const readUploadTicket = (vault: Vault, shown: string | null | undefined) =>
  readTicket<UploadTicket>(vault, 'upload', shown)
