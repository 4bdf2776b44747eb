import { Max_Email_File_Size } from 'model/platform/codes'
import { addCommaAfter3Number } from 'model/platform/prices'
import type { LanguageCode } from 'model/platform/reference'

/**
 * Which files may be uploaded where. The device asks before it sends a byte, the back-end asks again with the real
 * bytes.
 */
interface UploadRule {
  mostBytes: number
  accepts(extension: string): boolean
  /** The first bytes must be those of a picture too: browsers look at them and not at the name. */
  pictures?: true
  /** Text keys of a refusal. */
  tooBig: string
  wrongType?: string
}

const megabyte = 1024 * 1024
const mostImportMegabytes = 10

const pictures = {
  mostBytes: 25 * megabyte,
  accepts: (extension: string) => ['png', 'jpg', 'jpeg'].includes(extension),
  pictures: true,
  tooBig: 'invalidPhotoSize',
  wrongType: 'invalidPhotoType',
} as const
const ownPictures = { ...pictures, tooBig: 'invalidProfilePhotoSize' } as const
const anyFile = { mostBytes: 25_742_875, accepts: () => true, tooBig: 'invalidSize' }

/** What runs when it is opened; also as a part of the extension, so "json" is refused like "js". */
const programs =
  'ade adp bat chm cmd com cpl dll dmg exe hta ins isp jar js jse lib lnk mde msc msi msp mst nsh pif scr sct shb sys vb vbe vbs vxd wsc wsf wsh cab'.split(
    ' ',
  )

export const uploadRules = {
  notes_images: pictures,
  notes_file: anyFile,
  task_images: pictures,
  task_file: anyFile,
  product_images: pictures,
  profile_images: ownPictures,
  expense_images: ownPictures,
  income_images: ownPictures,
  email_attachments: {
    mostBytes: Max_Email_File_Size * megabyte,
    accepts: extension => !programs.some(program => extension.includes(program)),
    tooBig: 'invalidSize',
    wrongType: 'invalidType',
  },
  import_files: {
    mostBytes: mostImportMegabytes * megabyte,
    accepts: extension => extension === 'csv',
    tooBig: 'invalidSizeNumber',
    wrongType: 'invalidType',
  },
} satisfies Record<string, UploadRule>
export type UploadCollection = keyof typeof uploadRules
export const uploadCollections = Object.keys(uploadRules) as UploadCollection[]

/** Of a picture there are smaller copies, that fit into a square of so many pixels. */
export const smallerVersions = { preview: 400, thumbnail100: 100 }
export type FileVersion = 'original' | keyof typeof smallerVersions

/** "a.PDF" gives "pdf". Windows opens "a.exe. " as a program, so dots and blanks at the end do not count. */
export const extensionOf = (name: string) =>
  /\.([^./\\]+)$/.exec(name.replace(/(?<![. ])[. ]+$/, ''))?.[1]?.toLowerCase() ?? ''

/** Leaves out what turns "gnp.exe" into "exe.png" on screen, and half characters, which no address can carry. */
export const readableName = (name: string) => name.replace(/[\p{Bidi_Control}\p{Surrogate}]/gu, '')

const pictureStarts = [
  [0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a],
  [0xff, 0xd8, 0xff],
]

/** Whether a file that starts with these bytes is a PNG or a JPEG picture. */
export const isPicture = (start: Uint8Array) =>
  pictureStarts.some(bytes => bytes.every((byte, index) => start[index] === byte))

/** A text key and the values for its places. */
export interface Refusal {
  key: string
  values?: { num: number }
}

/** Why a file may not be uploaded there, or nothing when it may. `start` is its first bytes, as soon as they are known. */
export function uploadRefusal(
  collection: UploadCollection,
  file: { name: string; size: number; start?: Uint8Array },
  signedIn: boolean,
): Refusal | undefined {
  const rule: UploadRule = uploadRules[collection]
  if (!signedIn) return { key: 'icaze_yoxdur' }
  if (file.size > rule.mostBytes)
    return { key: rule.tooBig, ...(collection === 'import_files' && { values: { num: mostImportMegabytes } }) }
  const isRight = rule.accepts(extensionOf(file.name)) && !(rule.pictures && file.start && !isPicture(file.start))
  return isRight ? undefined : { key: rule.wrongType ?? 'invalidType' }
}

const units: Record<LanguageCode, string[]> = {
  en: ['Bytes', 'KB', 'MB', 'GB', 'TB', 'PB', 'EB', 'ZB', 'YB'],
  az: ['bayt', 'KB', 'MB', 'GB', 'TB', 'PB', 'EB', 'ZB', 'YB'],
  ru: ['Б', 'КБ', 'МБ', 'ГБ', 'ТБ', 'ПБ', 'ЭБ', 'ЗБ', 'ЙБ'],
}

/** "0 Bytes", "1.5 KB", "25 MB", or as the language writes it. */
export function formatBytes(size: number, decimals?: number, language: LanguageCode = 'en'): string {
  const unit = size > 0 ? Math.floor(Math.log(size) / Math.log(1024)) : 0
  const rounded = Number((size / 1024 ** unit).toFixed(decimals || 2))
  return `${addCommaAfter3Number(rounded, language)} ${units[language][unit]}`
}
