import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'
import type { CodeSplittingGroup } from 'rolldown'
import type { Plugin } from 'vite'

/**
 * Few, large files, since each costs a way to the server: what the login page needs, what three or more pages share, and the
 * rest with its page. Texts and libraries change at other times than the code: a browser keeps the one while it fetches the
 * other.
 */
export const fileGroups: CodeSplittingGroup[] = [
  { name: 'libraries', test: /node_modules/, tags: ['$initial'], priority: 8 },
  { name: 'start', tags: ['$initial'], priority: 7 },
  { name: 'moreLibraries', test: /node_modules/, minShareCount: 3, priority: 6 },
  { name: 'work', minShareCount: 3, priority: 5 },
]

/** What `client/shell/frame.ts` loads. */
const frame = /\/client\/shell\/Layout\.tsx$|\/texts\/english\.ts$/

/** index.html names the files of the working frame, so that they come together with the first script. */
export const frameFiles: Plugin = {
  name: 'frame-files',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(page, { bundle = {} }) {
      const files = new Set<string>()
      function add(name: string) {
        const file = bundle[name]
        if (file?.type !== 'chunk' || files.has(name)) return
        for (const each of [name, ...(file.viteMetadata?.importedCss ?? [])]) files.add(each)
        file.imports.forEach(add)
      }
      for (const [name, file] of Object.entries(bundle))
        if (file.type === 'chunk' && frame.test(file.facadeModuleId ?? '')) add(name)
      const news = [...files].filter(name => !page.includes(name)).map(name => `/${name}`)
      return page.replace('frameFiles = []', `frameFiles = ${JSON.stringify(news)}`)
    },
  },
}

const packings = {
  gz: promisify(gzip),
  // Browsers take it over https. The next quality makes 1 % less of it in twice the time.
  br: (text: Buffer) => promisify(brotliCompress)(text, { params: { [constants.BROTLI_PARAM_QUALITY]: 10 } }),
}

/** Scripts and styles are compressed here, once, for the back-end to send as they are. */
export const compressed: Plugin = {
  name: 'compressed',
  apply: 'build',
  async writeBundle({ dir = '' }, bundle) {
    const files = Object.entries(bundle).filter(([name]) => /\.(js|css)$/.test(name))
    // One after the other: a small server has no memory for all at once.
    for (const [name, file] of files) {
      const text = Buffer.from(file.type === 'chunk' ? file.code : file.source)
      for (const [ending, pack] of Object.entries(packings))
        await writeFile(join(dir, `${name}.${ending}`), await pack(text))
    }
  },
}

const mostVersions = 5

/** Nothing where there is no list, or where a build was cut off while it wrote one. */
function versionsIn(list: string): string[][] | undefined {
  try {
    return JSON.parse(readFileSync(list, 'utf8'))
  } catch {
    return undefined
  }
}

/**
 * A tab that stays open over an update goes on with the version that it began with, and fetches the rest of that. So the
 * files of the last versions stay beside the new ones, whose names are others.
 */
export const earlierFiles: Plugin = {
  name: 'earlier-files',
  apply: 'build',
  writeBundle({ dir = '' }, bundle) {
    const folder = join(dir, 'assets')
    const list = join(folder, 'versions.json')
    const files = readdirSync(folder).filter(name => name !== 'versions.json')
    const plain = (name: string) => name.replace(/\.(gz|br)$/, '')
    const earlier = versionsIn(list) ?? [files.filter(name => name === plain(name))]
    const current = Object.keys(bundle).map(name => basename(name))
    // Whoever builds the same again makes no new version.
    const others = earlier.filter(version => version.some(name => !current.includes(name)))
    const versions = [current, ...others].slice(0, mostVersions)
    writeFileSync(list, JSON.stringify(versions))
    const needed = new Set(versions.flat())
    // The few who ask for an earlier file get it as it is.
    for (const name of files) if (!needed.has(name) && !current.includes(plain(name))) rmSync(join(folder, name))
  },
}

const partStyles = 'node_modules/@mantine/core/styles'

/** A part of Mantine that nobody has used before would stand without its looks. */
export const allStyles: Plugin = {
  name: 'all-styles',
  apply: 'build',
  generateBundle(_, bundle) {
    const classesIn = (text: string) => new Set(text.match(/\bm_[0-9a-f]+\b/g))
    const files = Object.values(bundle)
    const used = classesIn(files.map(file => (file.type === 'chunk' ? file.code : '')).join())
    const styled = classesIn(
      files.map(file => (/\.css$/.test(file.fileName) ? `${'source' in file && file.source}` : '')).join(),
    )
    const missing = readdirSync(partStyles)
      .filter(name => /^[^.]+\.css$/.test(name))
      .filter(name =>
        [...classesIn(readFileSync(join(partStyles, name), 'utf8'))].some(part => used.has(part) && !styled.has(part)),
      )
    const lines = missing.map(name => `@import "@mantine/core/styles/${name}" layer(mantine);`)
    if (lines.length > 0) this.error(`client/ui/frameStyles.css lacks\n${lines.join('\n')}`)
  },
}
