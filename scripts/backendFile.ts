import { dirname } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { type Plugin, rolldown } from 'rolldown'

const inProject = (path: string) => fileURLToPath(new URL(`../${path}`, import.meta.url))

/** Each file goes on looking for others where it lies itself. */
const places: Plugin = {
  name: 'places',
  transform: (code, id) =>
    code
      .replaceAll('import.meta.url', JSON.stringify(pathToFileURL(id).href))
      .replaceAll('import.meta.dirname', JSON.stringify(dirname(id))),
}

/** What is machine code, or loaded only when it is needed, stays where it is. */
const outside: Plugin = {
  name: 'outside',
  resolveId: (id, _importer, { kind }) =>
    id === 'libsql' || (kind === 'dynamic-import' && !id.startsWith('.')) ? { id, external: true } : undefined,
}

/** Makes one file of the back-end and its libraries: a start reads it faster than a thousand. */
export async function writeBackendFile() {
  const backend = await rolldown({
    input: inProject('backend/main.ts'),
    platform: 'node',
    tsconfig: true,
    plugins: [places, outside],
  })
  await backend.write({ file: inProject('dist/backend.cjs'), format: 'cjs', dynamicImportInCjs: false })
}
