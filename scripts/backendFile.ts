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

/** Makes one file of the back-end: its two hundred take half a second longer to load. */
export async function writeBackendFile() {
  const backend = await rolldown({
    input: inProject('backend/main.ts'),
    platform: 'node',
    tsconfig: true,
    external: /^(?!(backend|live|model)\/)[@a-z]/,
    plugins: [places],
  })
  await backend.write({ file: inProject('dist/backend.js') })
}
