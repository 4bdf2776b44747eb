/*
 * Builds a style sheet that carries the Inter font within itself, as data URLs, so that a page
 * without access to the network can use it.
 */
import cyrillic from '@fontsource-variable/inter/files/inter-cyrillic-wght-normal.woff2'
import latinExtended from '@fontsource-variable/inter/files/inter-latin-ext-wght-normal.woff2'
import latin from '@fontsource-variable/inter/files/inter-latin-wght-normal.woff2'

/**
 * The keys become the names of the font families, and the browser looks for a letter in them in
 * this order.
 */
const files = { latin, latinExtended, cyrillic }

/** The letters of our own pages for a page that may fetch nothing. The browser has these files already. */
export async function fontStyles(): Promise<string> {
  const faces = Object.entries(files).map(
    async ([name, file]) => `@font-face{font-family:${name};font-weight:100 900;src:url(${await asData(file)})}`,
  )
  const names = Object.keys(files).join()
  return `${(await Promise.all(faces)).join('')}body{font-family:${names},system-ui,sans-serif}`
}

async function asData(file: string): Promise<unknown> {
  const content = await (await fetch(file)).blob()
  const reader = new FileReader()
  return new Promise((resolve, reject) => {
    // The reader reports by events; a failed read rejects here, and fontStyles with it.
    reader.onload = () => resolve(reader.result)
    reader.onerror = reject
    reader.readAsDataURL(content)
  })
}
