/*
 * Puts sample files into the demo company as if somebody had uploaded them. The table names each
 * sample and says to which collection it belongs. `addFile` copies one from the `files/` folder
 * beside this module to where the backend keeps its files, stores the record and returns it, so
 * that callers can refer to its id.
 */
import { copyFileSync, mkdirSync, statSync } from 'node:fs'
import { folderOf, pathOnDisk } from 'backend/files/files'
import { Files } from 'backend/files/kinds'
import type { Backend } from 'backend/platform/backend'
import { FileRecord } from 'model/files/fileRecords'
import { saved } from './chance'
import { demoTenant } from './people'

/** What lies in `files/`, as somebody has uploaded it. */
export const attachments = {
  offer: { place: 'notes_file', name: 'Kommersiya təklifi.pdf', from: 'offer.pdf', type: 'application/octet-stream' },
  mailedOffer: { place: 'email_attachments', name: 'Təklif.pdf', from: 'offer.pdf', type: 'application/pdf' },
  shopPlan: { place: 'notes_images', name: 'Mağazanın planı.png', from: 'shop-plan.png', type: 'image/png' },
  label: { place: 'notes_images', name: 'Etiket, 1-ci variant.png', from: 'label.png', type: 'image/png' },
  teaPack: { place: 'product_images', name: 'Qara çay.png', from: 'tea-pack.png', type: 'image/png' },
  teaGlass: { place: 'product_images', name: 'Armudu stəkanda.png', from: 'tea-glass.png', type: 'image/png' },
  teaLeaves: { place: 'product_images', name: 'Yarpaqlar.png', from: 'tea-leaves.png', type: 'image/png' },
  glassSet: { place: 'product_images', name: 'Stəkan dəsti.png', from: 'glass-set.png', type: 'image/png' },
  receipt: { place: 'expense_images', name: 'Qəbz.png', from: 'receipt.png', type: 'image/png' },
  sellerPhoto: { place: 'profile_images', name: 'Sevinc.png', from: 'sevinc.png', type: 'image/png' },
  muradPhoto: { place: 'profile_images', name: 'Murad.png', from: 'murad.png', type: 'image/png' },
  logo: { place: 'profile_images', name: 'Loqo.png', from: 'logo.png', type: 'image/png' },
} as const

/**
 * One sample may be added many times: each call makes a record and a copy of its own.
 */
export function addFile(
  backend: Backend,
  attached: keyof typeof attachments,
  by: { _id?: string; user_id?: string; createdAt: Date },
): FileRecord {
  const { place, name, from, type } = attachments[attached]
  // Resolved against this module, so it does not matter from which directory the process was
  // started.
  const source = new URL(`files/${from}`, import.meta.url)
  // The size is read from the disk, so a sample can be exchanged without touching the table.
  const { size } = statSync(source)
  // `by` is spread last, so an `_id` given there is the one the record gets.
  const file = saved(FileRecord, {
    collection: place,
    name,
    size,
    versions: { original: { size, type } },
    temp: false,
    company_id: demoTenant,
    ...by,
  })
  // Folder and path follow from the record, so that must exist first. With `recursive`, a folder
  // that is already there is no error.
  mkdirSync(folderOf(backend, file), { recursive: true })
  copyFileSync(source, pathOnDisk(backend, file))
  // Stored only after the copy: if copying throws, no record is left pointing to a file that is
  // not there.
  backend.store.database.put(backend.store.table(Files, demoTenant), file)
  return file
}
